/*
 * Picks the tier index for the opening bet. A tier remembered in the shared state wins at once;
 * otherwise the configured ratio turns the balance into a target, and the bet model's tiers are
 * searched for the dearest one below it. The bet model needs its tiers by then, since an empty
 * list leads to a warning and index 0.
 */
#include "games/slots/model/bets/initial_bet_calculator.h"

#include "config/configs_map.h"
#include "games/core/basic_slots_bet_tier_state.h"
#include "games/core/i_bet_model.h"
#include "player/player_progress_manager.h"

namespace velkor::slots {

void Describe(Fields& f, InitialBetSettingConfig& c) {
  f("BalanceGreaterThan", c.balanceGreaterThan)("BetAsRatioOfBalance", c.betAsRatioOfBalance);
}
void Describe(Fields& f, DefaultBetConfig& c) { f("InitialBetSettings", c.initialBetSettings); }

namespace {

/// From the setting with the highest threshold below the balance.
Decimal GetTargetBet(const DefaultBetConfig& config, const Decimal& chips) {
  const InitialBetSettingConfig* chosen = nullptr;
  for (const InitialBetSettingConfig& setting : config.initialBetSettings) {
    // A balance equal to the threshold doesn't qualify: with thresholds 0 and 1000, a balance of
    // 1000 takes the setting for 0.
    if (setting.balanceGreaterThan >= chips) continue;
    if (!chosen || setting.balanceGreaterThan > chosen->balanceGreaterThan) chosen = &setting;
  }
  // A ratio of 0.05 and 20000 chips give 1000. Without a matching setting the target is 0, which
  // no positive bet is below, so `ChooseTier` falls back to the lowest tier.
  return chosen ? chosen->betAsRatioOfBalance * chips : 0;
}

/// The highest available tier that costs less than the target, or else the lowest available one.
std::optional<int> ChooseTier(const games::IBetModel& bets, const Decimal& target) {
  const std::span<const games::ValidBettingTier> tiers = bets.GetValidBetTiers();
  std::optional<int> best, lowest;
  for (int index = 0; index < std::ssize(tiers); ++index) {
    if (!bets.IsAvailableBetTier(tiers[index].bettingTier)) continue;
    const Decimal& multiplier = tiers[index].betMultiplier;
    // The target itself is excluded: at a cost of 10 and a target of 500, multipliers 20, 50 and
    // 100 cost 200, 500 and 1000, so 20 is chosen.
    if (multiplier * bets.CostToPlay() < target && (!best || multiplier > tiers[*best].betMultiplier)) best = index;
    if (!lowest || multiplier < tiers[*lowest].betMultiplier) lowest = index;
  }
  return best ? best : lowest;
}

}  // namespace

Task<int> InitialBetCalculator::CoGetInitialBetIndex() {
  if (tierState_.lastBetTier) co_return *tierState_.lastBetTier;
  const Decimal chips = player_.CreditsBalance();
  const auto config = co_await configs_.GetYendraConfig<DefaultBetConfig>(config::ConfigKeys::InitialBet);
  const std::optional<int> index = ChooseTier(bets_, config ? GetTargetBet(*config, chips) : 0);
  if (!index) log_.Warn("Valid BetTier not found in InitialBetCalculator.");
  co_return index.value_or(0);
}

}  // namespace velkor::slots
