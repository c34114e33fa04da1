/*
 * Answers questions about sticky symbols straight from the latest reply, keeping no copy, so a new
 * reply or another bet shows at once. GetStickySymbols builds the list from the reply's state.
 * Find searches that list for one cell, and GetAt does so for the cells that the reply's events
 * name. Events therefore only pick cells; the spin counts come from the state.
 */
#include "games/slots/features/sticky/sticky_sub_symbols_model.h"

#include "base/containers/collections.h"
#include "base/log/static_logger.h"
#include "games/core/i_bet_model.h"
#include "games/core/spins/spin_event_data.h"
#include "games/slots/model/latest_slots_spin.h"

namespace velkor::slots {

// The reel comes first, then the symbol. StickySymbolsController also compares ids with this
// format to recognise its own sub-symbols.
std::string StickySubSymbol::SubSymbolId(SymbolCoordinate cell) {
  return fmt::format("Sticky_{}_{}", cell.reelIndex, cell.symbolIndex);
}

StickySubSymbolsModel::List StickySubSymbolsModel::GetStickySymbols() const {
  const LatestSlotsSpin& spin = latestSpin_.Get();
  List all;
  for (const std::vector<StickySymbolState>& reel : spin.stickySymbolState.values) {
    for (const StickySymbolState& state : reel) {
      // At another bet a state with 2 spins left is skipped, but one with 0 left stays in the
      // list, so that its removal can still be played.
      if (state.remainingSpins > 0 && !HasTheirBet()) continue;
      all.push_back({state.pos, state.totalSpins, state.remainingSpins, {}});
      if (state.nextSpinTransformTo) all.back().nextSpinTransformTo = spin.symbolMapping.at(*state.nextSpinTransformTo);
    }
  }
  return all;
}

StickySubSymbolsModel::List StickySubSymbolsModel::GetStickyUpdateSymbols() const {
  std::vector<SymbolCoordinate> cells;
  for (const auto* event : latestSpin_.Events().GetAll<games::StickySymbolUpdateSpinEventData>()) {
    for (const games::SymbolOverlay& symbol : event->symbolOverlays) cells.push_back(symbol.pos);
  }
  return GetAt(cells);
}

std::vector<SymbolCoordinate> StickySubSymbolsModel::GetUpdatedCells() const {
  std::vector<SymbolCoordinate> cells;
  for (const auto* event : latestSpin_.Events().GetAll<games::StickySymbolSpinEventData>()) {
    for (const games::SymbolOverlay& symbol : event->symbolOverlays) cells.push_back(symbol.pos);
  }
  return cells;
}

bool StickySubSymbolsModel::HasUpdatedStickySubSymbol(SymbolCoordinate cell) const {
  return Contains(GetUpdatedCells(), cell);
}

bool StickySubSymbolsModel::HasExistingStickySubSymbol(SymbolCoordinate cell) const {
  const std::optional<StickySubSymbol> sticky = Find(cell);
  // Equal counts mean that no spin has been used yet: 3 of 3 is new, 2 of 3 was there before.
  return sticky && sticky->totalSpins != sticky->remainingSpins;
}

std::optional<StickySubSymbol> StickySubSymbolsModel::Find(SymbolCoordinate cell) const {
  for (const StickySubSymbol& sticky : GetStickySymbols()) {
    if (sticky.coordinate == cell) return sticky;
  }
  return std::nullopt;
}

// Keeps the order of the cells, and a cell named twice gives two entries. A miss is logged only at
// the symbols' own bet, because at another one GetStickySymbols leaves symbols out on purpose.
StickySubSymbolsModel::List StickySubSymbolsModel::GetAt(const std::vector<SymbolCoordinate>& cells) const {
  List found;
  for (const SymbolCoordinate cell : cells) {
    if (std::optional<StickySubSymbol> sticky = Find(cell)) {
      found.push_back(*std::move(sticky));
    } else if (HasTheirBet()) {
      QvLog::LogError("Could not find sticky symbol at position ({}, {}).", cell.reelIndex, cell.symbolIndex);
    }
  }
  return found;
}

// A state without a bet multiplier holds at every bet.
bool StickySubSymbolsModel::HasTheirBet() const {
  const std::optional<Decimal>& bet = latestSpin_.Get().stickySymbolState.betMultiplier;
  return !bet || *bet == bets_.BetMultiplier();
}

}  // namespace velkor::slots
