#pragma once

#include "base/async/task.h"
#include "games/slots/wins/winning_combination_cycle.h"

namespace velkor::slots {

/// Shows winning combinations of one kind: lines, ways or scatters.
class IWinningCombinationCelebrator {
 public:
  virtual ~IWinningCombinationCelebrator() = default;

  virtual Task<> CoInit() = 0;
  /// All of a spin at once.
  virtual Task<> CoCelebrateInitialWinningCombinations(WinningCombinations combinations) = 0;
  /// One of them, until `ClearAll`.
  virtual void CelebrateWinningCombination(const WinningCombination& combination, WinningCombinationCycle cycle) = 0;
  /// After its display time, when it has been cleared.
  virtual void EndWinningCombination(const WinningCombination&) {}
  /// `clearInstant` raises no events.
  virtual void ClearAll(bool clearInstant) = 0;

  // Suppresses the presentation, and allows it again. Neither clears what is shown.
  virtual void Hide() {}
  virtual void UnHide() {}
};

}  // namespace velkor::slots
