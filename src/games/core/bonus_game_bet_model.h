#pragma once

#include "base/reflect/inject.h"
#include "games/core/i_bet_model.h"
#include "games/forward.h"

namespace velkor::games {

/// The bet inside a bonus game: that of the spin which won it.
class BonusGameBetModel final : public IBetModel {
 public:
  INJECT(BonusGameBetModel(BasicSlotsBetTierState& tierState, const player::UnlockablesManager& unlockables))
      : tierState_(tierState), unlockables_(unlockables) {}

  /// From the bonus game's state, before `StateUpdate`.
  void SetBet(int bettingTierIndex, Decimal wagerPerLine);
  void StateUpdate() override;
  /// The number of the tier with this wager in the table of all bets.
  int BettingTier() const;

  int PreviousBetIndex() const override { return bettingTierIndex_; }
  int CurrentBetIndex() const override { return bettingTierIndex_; }
  Decimal TotalBet() const override { return 1; }
  Decimal CostToPlay() const override { return 1; }
  Decimal BetMultiplier() const override { return wagerPerLine_; }
  Decimal GetSpinCost() const override { return 1; }

 private:
  BasicSlotsBetTierState& tierState_;
  const player::UnlockablesManager& unlockables_;
  int bettingTierIndex_ = 0;
  Decimal wagerPerLine_;
};

}  // namespace velkor::games
