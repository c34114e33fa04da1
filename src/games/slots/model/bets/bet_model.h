/*
 * Holds the betting tiers of one slot together with an index into them, and derives every amount
 * from the two: a total bet is the cost to play times the multiplier of the tier at that index.
 * Callers may quote an amount for some number of chips or move the index to it, and both paths
 * look up the tier through the same search. Reading is const throughout, so quoting a bet leaves
 * the current one as it was.
 */
#pragma once

#include "base/reflect/inject.h"
#include "framework/source.h"
#include "games/core/i_bet_model.h"
#include "games/forward.h"

#include <span>
#include <vector>

namespace velkor::slots {

/// The bet of a slot: one of the tiers that the server accepts, within those that the player's level has unlocked.
/// Until `Init` there are no tiers and every amount is 0.
class BetModel final : public games::IBetModel {
 public:
  INJECT(BetModel(const Source<BasicSlotsState>& state, const ValidBettingTiersFactory& tiers,
                  const player::UnlockablesManager& unlockables, const player::PlayerProgressManager& player,
                  const ui::ClientConfigLoader& configs, const FreeSpinsModel& freeSpins,
                  games::BasicSlotsBetTierState& tierState, SharedSlotSignals& signals));

  void Init() override;
  void StateUpdate() override;

  int PreviousBetIndex() const override { return previous_; }
  int CurrentBetIndex() const override { return current_; }
  // With a cost to play of 25 and a multiplier of 4 at `current_`, this is 100.
  Decimal TotalBet() const override { return GetTotalBet(current_); }
  Decimal CostToPlay() const override { return costToPlay_; }
  // The index is 0 even while there are no tiers, so the vector must be tested before it is read.
  Decimal BetMultiplier() const override { return tiers_.empty() ? 0 : tiers_[current_].betMultiplier; }
  Decimal GetSpinCost() const override;
  // The span views `tiers_` itself, so a caller shouldn't keep it across a change of the tiers.
  std::span<const games::ValidBettingTier> GetValidBetTiers() const override { return tiers_; }

  bool CanReduceBet() const override;
  // An index above the level's highest also counts as the maximum.
  bool IsMaxBet() const override { return current_ >= GetMaxBetIndexByLevel(false); }
  bool CanRaiseBet() const override;
  int GetMaxBetIndex() const override;
  int GetMinBetIndexByLevel(bool willLevelUp) const override;
  int GetMaxBetIndexByLevel(bool willLevelUp) const override;
  // This and the next one differ only in the sign given to `Step`. They return an index and don't
  // move the bet.
  int GetAddBetIndexByLevel() const override { return Step(1); }
  int GetMinusBetIndexByLevel() const override { return Step(-1); }
  int GetNextBetIncreaseLevel() const override;
  int GetBetTierIndexForCurrentLevel() const override;
  bool IsAvailableBetTier(int bettingTier) const override;

  void SetBetlineIndex(int index) override;
  bool SetClosestBetTier(const Decimal& wagerPerLine) override;
  Decimal GetClosestBet(const Decimal& numChips) const override { return GetTotalBet(FindClosestBet(numChips)); }
  // Uses the same search as `GetClosestBet`, but hands the index to `SetBetlineIndex` instead of
  // pricing it.
  void SetBetToChipAmount(const Decimal& numChips) override { SetBetlineIndex(FindClosestBet(numChips)); }
  void SetBetToChipMax() override;

 private:
  void PublishTier() const;
  // Apart from the empty case the index isn't checked, so it must lie within the tiers.
  Decimal GetTotalBet(int index) const { return tiers_.empty() ? 0 : costToPlay_ * tiers_[index].betMultiplier; }
  int GetLevel(bool willLevelUp) const;
  bool UnlocksAllTiers() const;
  /// Null for an index outside the tiers, and for a tier that no level unlocks.
  const player::UnlockableItemInfo* FindUnlock(int index) const;
  int CountReachableTiers(int level) const;
  int FindClosestBet(const Decimal& numChips) const;
  int Step(int direction) const;

  // The model owns none of these references; what they refer to must outlive it.
  const Source<BasicSlotsState>& state_;
  const ValidBettingTiersFactory& tiersFactory_;
  const player::UnlockablesManager& unlockables_;
  const player::PlayerProgressManager& player_;
  const ui::ClientConfigLoader& configs_;
  const FreeSpinsModel& freeSpins_;
  games::BasicSlotsBetTierState& tierState_;
  SharedSlotSignals& signals_;
  // Each bet index in this class is a position in this vector, not a tier number.
  std::vector<games::ValidBettingTier> tiers_;
  Decimal costToPlay_;
  int previous_ = 0, current_ = 0;
};

}  // namespace velkor::slots
