#include "games/core/bonus_game_bet_model.h"

#include "games/core/basic_slots_bet_tier_state.h"

namespace velkor::games {

void BonusGameBetModel::SetBet(int bettingTierIndex, Decimal wagerPerLine) {
  bettingTierIndex_ = bettingTierIndex;
  wagerPerLine_ = wagerPerLine;
}

void BonusGameBetModel::StateUpdate() {
  tierState_.currentBetTier = bettingTierIndex_;
  tierState_.stateUpdatedSignal.Dispatch();
}

}  // namespace velkor::games
