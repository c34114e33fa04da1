#pragma once

#include "base/async/signal.h"
#include "base/decimal.h"

#include <optional>
#include <string>

namespace velkor::games {

/// What outlives a slot's context: one for the application, in memory only.
struct BasicSlotsBetTierState {
  std::optional<int> lastBetTier;  // the bet index with which the last slot was left
  /// The game that was left for a bonus game during auto play, which continues there.
  std::optional<std::string> autoSpinningGameId;
  int numSpins = 0;
  int currentBetTier = 0;  // a tier number of the table of all bets, not a position among those of the slot
  Decimal currentBetMultiplier;

  /// A game's state has been loaded and `currentBetTier` set from it: jackpot displays refresh.
  Signal<> stateUpdatedSignal;
  /// A bonus game asks the slot beneath it for the closest bet.
  Signal<Decimal /*wagerPerLine*/> updateBetTierSignal;
};

}  // namespace velkor::games
