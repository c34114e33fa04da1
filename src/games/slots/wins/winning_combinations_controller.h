#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "games/forward.h"
#include "games/slots/wins/winning_combinations_celebration_controller.h"

namespace velkor::slots {

class IPopsicleMessage;

/// What the rest of the slot calls to show the latest spin's wins. It tells the bet bar what each line pays.
class WinningCombinationsController {
 public:
  INJECT(WinningCombinationsController(CoroutineRunner& runner, const LatestSpinSource& latestSpin,
                                       WinningCombinationsCelebrationController& celebration));

  /// Without a bet bar there are no messages.
  void Init(IPopsicleMessage* message) { message_ = message; }

  TaskHandle ShowAllWinningCombinations(const SlotsWin& win);
  TaskHandle CycleWinningCombinationsForLastSpin(
      int numberOfCycles = WinningCombinationsCelebrationController::kUntilStopped);
  /// After the present pass.
  void StopCyclingWinningCombinations() { celebration_.CycleCelebrationEnd(); }
  void HideCyclingWinningCombinations() { celebration_.Hide(); }
  void UnhideCyclingWinningCombinations() { celebration_.UnHide(); }
  /// Removes what is shown, until the cycling shows the next one.
  void ClearShownCombination() { celebration_.ClearAll(false); }
  /// Stops the cycling, and removes all that is shown.
  void Clear() { celebration_.ClearAll(true); }

 private:
  void ShowMessage(const WinningCombination& combination) const;

  const LatestSpinSource& latestSpin_;
  WinningCombinationsCelebrationController& celebration_;
  IPopsicleMessage* message_ = nullptr;
  TaskScope tasks_;
};

}  // namespace velkor::slots
