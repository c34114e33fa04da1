#pragma once

#include "base/reflect/inject.h"
#include "framework/source.h"
#include "games/forward.h"

#include <string>

namespace velkor::games {

/// Names the tier by which a win is celebrated. The tiers are those of the game's document.
class WinCelebrationResolver {
 public:
  INJECT(WinCelebrationResolver(const Source<GameConfig>& config)) : config_(config) {}

  /// The highest tier whose threshold is below `multiplier`, the win divided by the bet; empty when there is none.
  std::string GetTier(float multiplier) const;
  /// Empty for a game without tiers.
  std::string GetMinimumTier() const;
  /// Above 0, a free or automatic spin shows each of its wins once before the next one starts.
  int GetMinimumFreeSpinWinCycles() const;

 private:
  const Source<GameConfig>& config_;
};

}  // namespace velkor::games
