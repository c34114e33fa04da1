/*
 * Turns a slot's state into the tiers a player can bet and the cost that their multipliers scale.
 * The accepted multipliers are checked first, then matched with the global table, whose column
 * depends on the win rule. Both methods throw instead of returning an unusable value.
 */
#include "games/slots/model/bets/valid_betting_tiers_factory.h"

#include "base/containers/collections.h"
#include "base/containers/stable_sort.h"
#include "base/exceptions.h"
#include "games/slots/model/config/basic_slots_config.h"
#include "games/slots/model/replies/slots_replies.h"
#include "player/unlockables_manager.h"

#include <fmt/core.h>

#include <cstdint>

namespace velkor::slots {

std::vector<games::ValidBettingTier> ValidBettingTiersFactory::GetValidBettingTiers(
    const BasicSlotsState& state) const {
  const std::vector<Decimal>& accepted =
      state.validBetMultipliers ? *state.validBetMultipliers : state.validPaylineWagers;
  if (accepted.empty()) throw ServerResponseParseException("The state has no valid bet.");
  for (const Decimal& multiplier : accepted) {
    // One bad entry rejects the whole state, even if no tier of the table would match it.
    if (multiplier <= 0 || multiplier > INT64_MAX) {
      throw ServerResponseParseException(fmt::format("{} is not a valid bet multiplier.", multiplier));
    }
  }

  std::vector<games::ValidBettingTier> tiers;
  for (const player::BettingTierConfig& tier : unlockables_.GetBettingTiers()) {
    const Decimal& multiplier = rule_ == WinRule::Paylines ? tier.lineBetCredits : tier.waysBetMultiplier;
    // If 5, 10 and 20 are accepted and the table has 5, 10 and 15, the tiers for 5 and 10 remain.
    if (Contains(accepted, multiplier)) tiers.push_back({tier.bettingTier, multiplier});
  }
  StableSortBy(tiers, &games::ValidBettingTier::bettingTier);
  if (tiers.empty()) {
    // The size before each insertion is the tier number, so 5 and 10 become tiers 0 and 1.
    for (const Decimal& multiplier : accepted) tiers.push_back({static_cast<int>(tiers.size()), multiplier});
  }
  return tiers;
}

int ValidBettingTiersFactory::GetCostToPlay(const BasicSlotsState& state) const {
  const std::optional<PaylinesConfig>& payline = config_.Get().payline;
  // A cost in the state wins even when it is 0, which is then refused and not replaced by the line
  // count.
  const int cost = state.costToPlay.value_or(payline ? payline->LineCount() : 0);
  if (cost <= 0) throw ServerResponseParseException(fmt::format("{} is not a valid cost to play.", cost));
  return cost;
}

}  // namespace velkor::slots
