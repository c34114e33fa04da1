/*
 * Chooses celebration tiers from the game's configuration by scanning the whole list, so the
 * document may list them in any order.
 */
#include "games/core/win_celebration_resolver.h"

#include "games/core/game_config.h"

namespace velkor::games {

std::string WinCelebrationResolver::GetTier(float multiplier) const {
  const TierConfig* highest = nullptr;
  for (const TierConfig& tier : config_.Get().winCelebrationTiers.tiers) {
    // Strict on both sides: with thresholds 5 and 10, a multiplier of 10 gets the tier of 5. Of
    // equal thresholds, the first listed stays.
    if (tier.minMultiplier < multiplier && (!highest || tier.minMultiplier > highest->minMultiplier)) highest = &tier;
  }
  return highest ? highest->winCelebrationTier : "";
}

std::string WinCelebrationResolver::GetMinimumTier() const {
  const TierConfig* lowest = nullptr;
  for (const TierConfig& tier : config_.Get().winCelebrationTiers.tiers) {
    // Of equal thresholds, the last listed wins here.
    if (!lowest || tier.minMultiplier <= lowest->minMultiplier) lowest = &tier;
  }
  return lowest ? lowest->winCelebrationTier : "";
}

int WinCelebrationResolver::GetMinimumFreeSpinWinCycles() const {
  return config_.Get().winCelebrationTiers.minimumFreeSpinWinCycles;
}

}  // namespace velkor::games
