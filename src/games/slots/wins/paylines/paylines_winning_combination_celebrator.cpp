/*
 * Presents line wins in two phases: first all of a spin together, then single ones as the caller
 * asks for them. The first phase waits for a group event and then shows the lines or raises events
 * for their symbols. The second shows one line and leaves the timed part to a coroutine in
 * `highlights_`, which `ClearAll` stops. `isHidden_` affects the second phase only. `CoInit` must
 * have finished before either, since both can look up lines.
 */
#include "games/slots/wins/paylines/paylines_winning_combination_celebrator.h"

#include "engine/draw/renderer.h"
#include "engine/templates/templates.h"
#include "games/slots/model/config/basic_slots_config.h"
#include "games/slots/model/tumbles/tumble_state_model.h"
#include "games/slots/reels/reels_view.h"
#include "games/slots/wins/paylines/payline_geometry.h"
#include "games/slots/wins/paylines/paylines_view.h"
#include "games/slots/wins/paylines_events_controller.h"
#include "games/slots/wins/symbol_win_controller.h"
#include "games/slots/wins/win_display.h"
#include "games/slots/wins/win_views.h"

namespace velkor::slots {

PaylinesWinningCombinationCelebrator::PaylinesWinningCombinationCelebrator(
    CoroutineRunner& runner, const Source<BasicSlotsConfig>& config, PaylinesView& paylines,
    PaylinesEventsController& events, SymbolWinController& symbolWins, ReelsView& reels,
    const TumbleStateModel& tumbles, WinViews& views)
    : config_(config),
      paylines_(paylines),
      events_(events),
      symbolWins_(symbolWins),
      reels_(reels),
      tumbles_(tumbles),
      views_(views),
      tasks_(runner),
      highlights_(runner) {}

const PaylinesConfig& PaylinesWinningCombinationCelebrator::Config() const { return PaylinesWinDisplay(config_).Get(); }

bool PaylinesWinningCombinationCelebrator::HighlightsOneByOne() const {
  return Config().paylineHighlightType == WinHighlightType::OneByOne;
}

Task<> PaylinesWinningCombinationCelebrator::CoInit() {
  // Runs on its own, so the lines needn't wait for the panel. Until it is done, `blockingPanel_`
  // is null and its users test for that.
  tasks_.Start(CoCreateBlockingPanel());
  co_await paylines_.CoInit();
}

Task<> PaylinesWinningCombinationCelebrator::CoCreateBlockingPanel() {
  const Shared<Template> prefab = co_await views_.CoLoad<Template>(Config().blockingPanel);
  GameObject& panel = prefab ? views_.CreateView(*prefab)
                             : views_.CreateEmptyView("PaylinesBlockingPanel", AnchorLocation::MiddleCenter);
  panel.SetLocalPosition({0, 0, -1});
  if (auto* renderer = panel.GetComponent<Renderer>()) {
    renderer->SetSortingLayer(SortingLayer::SymbolBlocker);
    renderer->SetSortingLayerName(Config().sortingLayerBlocker);
  }
  panel.SetActive(false);
  blockingPanel_ = panel;
}

Task<> PaylinesWinningCombinationCelebrator::CoCelebrateInitialWinningCombinations(WinningCombinations combinations) {
  co_await events_.OnSymbols(BasicSlotsEvent::SymbolGroupWinCelebration, DistinctWinningSymbols(combinations));

  for (int index = 0; const WinningCombination& combination : combinations) {
    // `ClearAll` resets the sorting layers that are changed here.
    if (tumbles_.IsTumbling() && HighlightsOneByOne()) {
      for (const Symbol& symbol : combination.winningSymbols)
        symbolWins_.SetSymbolSortingLayer(symbol.positions.front(), true);
    }
    if (Config().showAllPaylineFirst) {
      const ReelConfig& reel = config_.Get().reels.front();
      IPaylineView& payline = paylines_.GetPayline(combination.id);
      // A configured `showAllOffset` puts all lines at the same offset. Otherwise each gets one by
      // its place among the wins, scaled by the rows and symbol distance of the first reel.
      payline.Show(
          Config().showAllOffset.value_or(GetPaylineOffset(index++, Config(), reel.rows, Length(reel.symbolOffset))));
      events_.OnPaylineWinCelebrationSingle(payline);
    } else {
      for (const Symbol& symbol : combination.winningSymbols)
        events_.OnSymbolWin(kSymbolFirstCelebrate, symbol, {}, WinningType::Default);
    }
  }
}

void PaylinesWinningCombinationCelebrator::CelebrateWinningCombination(const WinningCombination& combination,
                                                                       WinningCombinationCycle cycle) {
  IPaylineView& payline = paylines_.GetPayline(combination.id);
  // Shown first: the sequences of its events can't animate an inactive object.
  if (!isHidden_) {
    if (blockingPanel_ && HighlightsOneByOne()) blockingPanel_->SetActive(true);
    payline.Show(Config().offset);
  }
  highlights_.Start(CoShowHighlights(combination, cycle));
}

// The combination is a copy, because the coroutine goes on after the call that started it has
// returned.
Task<> PaylinesWinningCombinationCelebrator::CoShowHighlights(WinningCombination combination,
                                                              WinningCombinationCycle cycle) {
  const std::vector<Symbol>& symbols = combination.winningSymbols;
  for (const Symbol& symbol : symbols) events_.OnSymbolWin(kSymbolWonStart, symbol, cycle, WinningType::Default);
  // While hidden, only the start events go out, without `kSymbolWonEnd`. The test for no symbols
  // also protects `back()` in `ShowAmount`.
  if (isHidden_ || symbols.empty()) co_return;
  events_.OnHighlightPayline(paylines_.GetPayline(combination.id), cycle);

  if (HighlightsOneByOne()) {
    for (size_t i = 0; i < symbols.size(); ++i) {
      // Each delay counts from the symbol before. With 200 and 100, the first symbol lights up
      // after 0.2 seconds, the second at 0.3, and a third gets no further delay.
      const std::vector<float>& delays = Config().symbolHighlightDelays;
      co_await Seconds(i < delays.size() ? delays[i] / 1000 : 0);
      // `Hide` may have been called during the wait. The remaining symbols and the amount are then
      // left out.
      if (isHidden_) co_return;
      symbolWins_.HighlightWinningSymbol(symbols[i], cycle);
    }
    ShowAmount(combination);
  }
  for (const Symbol& symbol : symbols) events_.OnSymbolWin(kSymbolWonEnd, symbol, cycle, WinningType::Default);
}

void PaylinesWinningCombinationCelebrator::ShowAmount(const WinningCombination& combination) {
  const std::optional<WinningAmountTextInfo>& text = Config().winningAmountText;
  if (!text || Config().hideAmountForPayline) return;
  // Needs at least one winning symbol. The label goes to the cell of the last one, found by the
  // same lookup that placed the line's cells.
  const SymbolCoordinate last = combination.winningSymbols.back().positions.front();
  paylines_.GetPayline(combination.id)
      .ShowWinAmount(*text, combination.win, reels_.GetReelStopLocation(last.reelIndex, last.symbolIndex));
}

void PaylinesWinningCombinationCelebrator::EndWinningCombination(const WinningCombination& combination) {
  events_.OnSymbols(BasicSlotsEvent::SymbolHighlightEnd, combination.winningSymbols);
}

void PaylinesWinningCombinationCelebrator::ClearAll(bool clearInstant) {
  // `tasks_` isn't stopped: the panel may still be loading, and it arrives inactive.
  highlights_.StopAll();
  paylines_.ClearAll(clearInstant);
  if (blockingPanel_) blockingPanel_->SetActive(false);
  symbolWins_.ResetSymbolSortingLayers();
}

}  // namespace velkor::slots
