#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "games/forward.h"
#include "games/slots/wins/winning_combination_cycle.h"

namespace velkor::slots {

class IWinningCombinationCelebrator;
class ScatterWinDisplay;
class ScatterWinningCombinationCelebrator;

/// Shows a spin's winning combinations through the celebrators: all at once, or one after another.
class WinningCombinationsCelebrationController {
 public:
  static constexpr int kUntilStopped = -1;

  INJECT(WinningCombinationsCelebrationController(CoroutineRunner& runner, IWinningCombinationCelebrator& celebrator,
                                                  const IWinDisplay& display,
                                                  ScatterWinningCombinationCelebrator& scatterCelebrator,
                                                  const ScatterWinDisplay& scatterDisplay,
                                                  SymbolWinController& symbolWins, PaylinesEventsController& events));

  /// Once, when the reels and the configured views exist. A celebrator that fails is reported and doesn't end it.
  Task<> CoInit();
  Task<> CoShowAllWinningCombinations(WinningCombinations combinations);

  /// Replaces the cycling that runs. Lines or ways come before scatters. Any count but `kUntilStopped` shows each
  /// combination once.
  TaskHandle CycleAllWinningCombinations(WinningCombinations combinations, int numCycles, CombinationShown onShown);
  /// The cycling ends after its present pass.
  void CycleCelebrationEnd() { isCycling_ = false; }

  /// Clears what is shown; the cycling pauses after its present pass, until `UnHide`.
  void Hide();
  void UnHide();
  void ClearAll(bool stopCycling);
  /// When the slot closes: stops and clears without raising events.
  void CleanUp();

 private:
  struct Cycle;

  Task<> CoCycle(WinningCombinations combinations, int numCycles, CombinationShown onShown);
  Task<> CoShowPass(Cycle& cycle, const CombinationShown& onShown);
  void ClearShown(bool clearInstant);

  IWinningCombinationCelebrator& celebrator_;
  const IWinDisplay& display_;
  IWinningCombinationCelebrator& scatterCelebrator_;
  const IWinDisplay& scatterDisplay_;
  SymbolWinController& symbolWins_;
  PaylinesEventsController& events_;
  bool isCycling_ = false, isHidden_ = false;
  TaskHandle cycling_;
  TaskScope tasks_;
};

}  // namespace velkor::slots
