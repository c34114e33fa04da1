/*
 * Keeps the chosen bet as an index into the slot's valid tiers and decides which indices the
 * player may use. Three numbers must be kept apart: the index in `tiers_`, the `bettingTier`
 * stored there, which finds the unlock entry, and the player's level, which is compared with that
 * entry. `Init` loads the tiers and must come before the lookups; later changes go through
 * `SetBetlineIndex`, which updates the shared tier state and then signals.
 */
#include "games/slots/model/bets/bet_model.h"

#include "base/text/text.h"
#include "games/core/basic_slots_bet_tier_state.h"
#include "games/slots/model/basic_slots_signals.h"
#include "games/slots/model/bets/valid_betting_tiers_factory.h"
#include "games/slots/model/free_spins_model.h"
#include "games/slots/model/replies/slots_replies.h"
#include "player/player_progress_manager.h"
#include "player/unlockables_manager.h"
#include "ui/client_config_loader.h"

#include <algorithm>

namespace velkor::slots {

BetModel::BetModel(const Source<BasicSlotsState>& state, const ValidBettingTiersFactory& tiers,
                   const player::UnlockablesManager& unlockables, const player::PlayerProgressManager& player,
                   const ui::ClientConfigLoader& configs, const FreeSpinsModel& freeSpins,
                   games::BasicSlotsBetTierState& tierState, SharedSlotSignals& signals)
    : state_(state),
      tiersFactory_(tiers),
      unlockables_(unlockables),
      player_(player),
      configs_(configs),
      freeSpins_(freeSpins),
      tierState_(tierState),
      signals_(signals) {}

// A resumed slot may have fewer tiers than before. An index of 7 with 5 tiers becomes 4; with no
// tiers it becomes 0.
void BetModel::Init() {
  tiers_ = tiersFactory_.GetValidBettingTiers(state_.Get());
  costToPlay_ = tiersFactory_.GetCostToPlay(state_.Get());
  current_ = std::min(current_, GetMaxBetIndex());
}

void BetModel::StateUpdate() {
  PublishTier();
  tierState_.stateUpdatedSignal.Dispatch();
}

void BetModel::PublishTier() const {
  tierState_.currentBetTier = tiers_.empty() ? current_ : tiers_[current_].bettingTier;
}

Decimal BetModel::GetSpinCost() const { return freeSpins_.CurrentState().NextSpinIsFree() ? 0 : TotalBet(); }

bool BetModel::CanReduceBet() const { return current_ > 0 && player_.CreditsBalance() >= GetTotalBet(0); }

// The balance has to cover 50 spins at the highest bet the level allows. If that bet is 200,
// raising needs 10,000 credits.
bool BetModel::CanRaiseBet() const {
  constexpr int kSpins = 50;
  return !IsMaxBet() && player_.CreditsBalance() >= kSpins * GetTotalBet(GetMaxBetIndexByLevel(false));
}

int BetModel::GetLevel(bool willLevelUp) const { return player_.CurrentLevel() + (willLevelUp ? 1 : 0); }

bool BetModel::UnlocksAllTiers() const {
  return configs_.ClientMetaConfig().unlockBetTiersForMonetizers && player_.IsMonetizer();
}

// Goes from index to tier number to unlock entry, and gives null when either list has no such
// element. The index must not be negative.
const player::UnlockableItemInfo* BetModel::FindUnlock(int index) const {
  if (index >= std::ssize(tiers_)) return nullptr;
  const std::vector<player::UnlockableItemInfo>& unlocks = unlockables_.GetUnlockables().betTiers;
  const int number = tiers_[index].bettingTier;
  return number >= 0 && number < std::ssize(unlocks) ? &unlocks[number] : nullptr;
}

// Counts from the lowest tier and stops at the first one that is missing or locked. With minimum
// levels 1, 5 and 10, a player at level 7 reaches 2 tiers, so the highest index is 1 and the next
// increase comes at level 10.
int BetModel::CountReachableTiers(int level) const {
  int count = 0;
  while (FindUnlock(count) && FindUnlock(count)->levelMin <= level) ++count;
  return count;
}

int BetModel::GetMaxBetIndex() const { return std::max(static_cast<int>(tiers_.size()) - 1, 0); }

int BetModel::GetMinBetIndexByLevel(bool willLevelUp) const {
  for (int index = 0; index < std::ssize(tiers_); ++index) {
    const player::UnlockableItemInfo* unlock = FindUnlock(index);
    if (unlock && unlock->levelMax >= GetLevel(willLevelUp)) return index;
  }
  return 0;
}

int BetModel::GetMaxBetIndexByLevel(bool willLevelUp) const {
  return UnlocksAllTiers() ? GetMaxBetIndex() : std::max(CountReachableTiers(GetLevel(willLevelUp)) - 1, 0);
}

// The count is also the index of the first tier out of reach, which is what
// `GetNextBetIncreaseLevel` looks up. Past the last tier there is no entry, and that method
// returns 0.
int BetModel::GetBetTierIndexForCurrentLevel() const { return CountReachableTiers(GetLevel(false)); }

int BetModel::GetNextBetIncreaseLevel() const {
  const player::UnlockableItemInfo* next = FindUnlock(GetBetTierIndexForCurrentLevel());
  return next ? next->levelMin : 0;
}

bool BetModel::IsAvailableBetTier(int bettingTier) const {
  return std::ranges::any_of(unlockables_.GetUnlockables().betTiers, [&](const player::UnlockableItemInfo& unlock) {
    return unlock.IsUnlockedAt(GetLevel(false)) && ParseInteger<int>(unlock.key) == bettingTier;
  });
}

// Finds the nearest usable tier in the given direction, 1 or -1, passing over unavailable ones,
// and stays at the current index if there is none. It changes nothing itself.
int BetModel::Step(int direction) const {
  const int highest = direction > 0 ? GetMaxBetIndexByLevel(false) : current_;
  for (int index = current_ + direction; index >= 0 && index <= highest; index += direction) {
    if (UnlocksAllTiers() || IsAvailableBetTier(tiers_[index].bettingTier)) return index;
  }
  return current_;
}

// The index is clamped to what the level allows. Tier and multiplier are updated before the
// signal, so listeners read the new bet. The signal also goes out when the index stays the same.
void BetModel::SetBetlineIndex(int index) {
  previous_ = std::exchange(current_, std::clamp(index, 0, GetMaxBetIndexByLevel(false)));
  PublishTier();
  tierState_.currentBetMultiplier = BetMultiplier();
  signals_.betChangedSignal.Dispatch(previous_, current_);
}

// Searches from the top, relying on multipliers that rise with the index. With 1, 5 and 10, a
// wager of 7 selects index 1. If even the lowest is above the wager, the bet is left alone.
bool BetModel::SetClosestBetTier(const Decimal& wagerPerLine) {
  for (int index = static_cast<int>(tiers_.size()) - 1; index >= 0; --index) {
    if (tiers_[index].betMultiplier > wagerPerLine) continue;
    SetBetlineIndex(index);
    return true;
  }
  return false;
}

// Ends at index 0 even when the chips don't cover that bet, so the result is no proof that it can
// be paid.
int BetModel::FindClosestBet(const Decimal& numChips) const {
  int index = GetMaxBetIndexByLevel(false);
  while (index > 0 && GetTotalBet(index) > numChips) --index;
  return index;
}

void BetModel::SetBetToChipMax() { SetBetToChipAmount(player_.CreditsBalance()); }

}  // namespace velkor::slots
