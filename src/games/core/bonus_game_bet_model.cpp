/*
 * Holds a bonus game's bet and mirrors its tier number into the shared tier state, whose listeners
 * hear of it in `StateUpdate`.
 */
#include "games/core/bonus_game_bet_model.h"

#include "base/containers/collections.h"
#include "games/core/basic_slots_bet_tier_state.h"
#include "player/unlockables_manager.h"

namespace velkor::games {

void BonusGameBetModel::SetBet(int bettingTierIndex, Decimal wagerPerLine) {
  bettingTierIndex_ = bettingTierIndex;
  wagerPerLine_ = wagerPerLine;
  // Comes after both assignments, since `BettingTier` searches for the new wager and falls back to
  // the new index.
  tierState_.currentBetTier = BettingTier();
}

void BonusGameBetModel::StateUpdate() { tierState_.stateUpdatedSignal.Dispatch(); }

int BonusGameBetModel::BettingTier() const {
  const auto* tier = FindBy(unlockables_.GetBettingTiers(), wagerPerLine_, &player::BettingTierConfig::lineBetCredits);
  return tier ? tier->bettingTier : bettingTierIndex_;
}

}  // namespace velkor::games
