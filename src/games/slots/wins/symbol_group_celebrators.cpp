/*
 * Plays wins that consist of a group of symbols instead of a payline. The base class sets the
 * sequence: load the amount label's template once, raise one group event for the initial
 * celebration, then for each combination raise the start events, highlight the symbols, place the
 * label and raise the end events. The two subclasses supply the label's settings and the way a
 * symbol is highlighted. ClearAll takes the label down and resets the sorting layers.
 */
#include "games/slots/wins/symbol_group_celebrators.h"

#include "engine/templates/templates.h"
#include "games/slots/model/config/basic_slots_config.h"
#include "games/slots/reels/slot_symbol_lookup.h"
#include "games/slots/wins/paylines_events_controller.h"
#include "games/slots/wins/symbol_win_controller.h"
#include "games/slots/wins/win_display.h"
#include "games/slots/wins/win_views.h"

namespace velkor::slots {

SymbolGroupCelebrator::SymbolGroupCelebrator(const Source<BasicSlotsConfig>& config, SymbolWinController& symbolWins,
                                             PaylinesEventsController& events, SlotSymbolLookup& symbols,
                                             WinViews& views)
    : config_(config), symbolWins_(symbolWins), events_(events), symbols_(symbols), views_(views) {}

SymbolGroupCelebrator::~SymbolGroupCelebrator() = default;

// GetWinAmount is virtual and pure here, so the constructor could not ask for it; this has to run
// once the subclass exists. Without settings no template is loaded, and ShowAmount then shows
// nothing.
Task<> SymbolGroupCelebrator::CoInit() {
  if (const auto amount = GetWinAmount()) amountPrefab_ = co_await views_.CoLoad<Template>(amount->prefab);
}

Task<> SymbolGroupCelebrator::CoCelebrateInitialWinningCombinations(WinningCombinations combinations) {
  co_await events_.OnSymbols(BasicSlotsEvent::SymbolGroupWinCelebration, DistinctWinningSymbols(combinations));
}

// Nothing is awaited, so the end events follow the highlights at once. Only Highlight receives the
// real cycle; the start and end events carry a default one.
void SymbolGroupCelebrator::CelebrateWinningCombination(const WinningCombination& combination,
                                                        WinningCombinationCycle cycle) {
  const std::vector<Symbol>& symbols = combination.winningSymbols;
  for (const Symbol& symbol : symbols) events_.OnSymbolWin(kSymbolWonStart, symbol, {}, combination.type);
  for (const Symbol& symbol : symbols) Highlight(symbol, cycle);
  ShowAmount(combination);
  for (const Symbol& symbol : symbols) events_.OnSymbolWin(kSymbolWonEnd, symbol, {}, combination.type);
}

void SymbolGroupCelebrator::ShowAmount(const WinningCombination& combination) {
  // The old label goes before the checks below, so a combination that gets no label doesn't keep
  // the previous one's amount.
  RemoveAmount();
  const std::optional<WinAmountConfig> config = GetWinAmount();
  // The test for an empty list also guards the search below, since std::ranges::max has undefined
  // behaviour on an empty range.
  if (!config || !amountPrefab_ || combination.winningSymbols.empty()) return;
  // On the rightmost reel, and there in the lowest row.
  const auto cellOf = [](const Symbol& symbol) { return symbol.positions.front(); };
  // Symbols are compared by their first position only; further positions of a symbol don't count.
  const GameObject& symbol = symbols_.GetActiveSymbol(cellOf(std::ranges::max(combination.winningSymbols, {}, cellOf)));
  amount_ = views_.CreateView(*amountPrefab_);
  amount_->SetPosition(symbol.Position() + config->offset);
  views_.SetAmount(*amount_, combination.win);
}

void SymbolGroupCelebrator::RemoveAmount() {
  if (amount_) amount_->Destroy();
}

void SymbolGroupCelebrator::ClearAll(bool /*clearInstant*/) {
  RemoveAmount();
  symbolWins_.ResetSymbolSortingLayers();
}

std::optional<WinAmountConfig> WaysWinningCombinationCelebrator::GetWinAmount() const {
  return WinDisplay(config_).Get().winAmount;
}

void WaysWinningCombinationCelebrator::Highlight(const Symbol& symbol, WinningCombinationCycle cycle) {
  symbolWins_.HighlightWinningSymbol(symbol, cycle);
}

// The scatter section is optional, and without it scatter wins have no amount label.
std::optional<WinAmountConfig> ScatterWinningCombinationCelebrator::GetWinAmount() const {
  const auto& section = config_.Get().scatterWin;
  return section ? section->winAmount : std::nullopt;
}

void ScatterWinningCombinationCelebrator::Highlight(const Symbol& symbol, WinningCombinationCycle cycle) {
  constexpr WinningType kType = WinningType::Scatter;
  // Raised with a default cycle, and also when both flags below are off. Each ShowSymbolHighlight
  // call then raises it with the actual cycle.
  events_.OnSymbolWin(kSymbolHighlight, symbol, {}, kType);
  const SymbolConfig& config = config_.Get().GetSymbolConfig(symbol.symbolId);
  const ScatterWinDisplay display(config_);
  symbolWins_.SetSymbolSortingLayer(symbol.positions.front(), true);
  if (config.showHighlightBox) symbolWins_.ShowSymbolHighlight(symbol, display.Get().highlightBox, cycle, kType);
  if (config.showHighlightEffect)
    symbolWins_.ShowSymbolHighlight(symbol, display.GetHighlightEffect(config), cycle, kType);
}

}  // namespace velkor::slots
