#pragma once

#include "base/reflect/inject.h"
#include "games/core/i_bet_model.h"

namespace velkor::games {

struct BasicSlotsBetTierState;

/// The bet inside a bonus game: that of the spin which won it.
class BonusGameBetModel final : public IBetModel {
 public:
  INJECT(BonusGameBetModel(BasicSlotsBetTierState& tierState)) : tierState_(tierState) {}

  /// From the bonus game's state, before `StateUpdate`.
  void SetBet(int bettingTierIndex, Decimal wagerPerLine);
  void StateUpdate() override;

  int PreviousBetIndex() const override { return bettingTierIndex_; }
  int CurrentBetIndex() const override { return bettingTierIndex_; }
  Decimal TotalBet() const override { return 1; }
  Decimal CostToPlay() const override { return 1; }
  Decimal BetMultiplier() const override { return wagerPerLine_; }
  Decimal GetSpinCost() const override { return 1; }

 private:
  BasicSlotsBetTierState& tierState_;
  int bettingTierIndex_ = 0;
  Decimal wagerPerLine_;
};

}  // namespace velkor::games
