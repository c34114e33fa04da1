/*
 * Links the latest spin to the celebration controller and the bet bar. Showing all takes the
 * combinations of the win it is given, while cycling reads them from the latest spin and passes a
 * callback that announces each one as it appears.
 */
#include "games/slots/wins/winning_combinations_controller.h"

#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/model/machine_interfaces.h"

namespace velkor::slots {

WinningCombinationsController::WinningCombinationsController(CoroutineRunner& runner,
                                                             const LatestSpinSource& latestSpin,
                                                             WinningCombinationsCelebrationController& celebration)
    : latestSpin_(latestSpin), celebration_(celebration), tasks_(runner) {}

TaskHandle WinningCombinationsController::ShowAllWinningCombinations(const SlotsWin& win) {
  // Runs in this class's own task scope, whereas the cycling belongs to the celebration
  // controller's scope.
  return tasks_.Start(celebration_.CoShowAllWinningCombinations(win.winningCombinations));
}

TaskHandle WinningCombinationsController::CycleWinningCombinationsForLastSpin(int numberOfCycles) {
  const WinningCombinations& combinations = latestSpin_.Get().winningCombinations;
  // Returns an empty handle and leaves a cycling that already runs untouched, since only the call
  // below replaces it.
  if (combinations.empty()) return {};
  // The callback keeps `this`, so this controller must outlive the cycling.
  return celebration_.CycleAllWinningCombinations(combinations, numberOfCycles,
                                                  [this](const WinningCombination& shown) { ShowMessage(shown); });
}

void WinningCombinationsController::ShowMessage(const WinningCombination& combination) const {
  if (!message_ || combination.type == WinningType::Scatter) return;  // the bar has no message for scatters
  const Decimal& total = latestSpin_.Get().totalWinnings;
  // A multiplier of 1 gets the plain message; any other, such as 3, is passed on to be shown.
  if (combination.multiplier == 1) {
    message_->ShowLinePaysMessage(total, combination.id, combination.win);
  } else {
    message_->ShowMultipliedLinePaysMessage(total, combination.id, combination.win, combination.multiplier);
  }
}

}  // namespace velkor::slots
