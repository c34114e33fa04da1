/*
 * Turns the screen in two steps, the second of them in a task that a newer change stops.
 */
#include "ui/viewport/orientation_controller.h"

#include "engine/device/device.h"

#include <utility>

namespace velkor::ui {

void OrientationController::ChangeOrientation(GameOrientation orientation) {
  if (std::exchange(orientation_, orientation) == orientation) return;
  // Otherwise the earlier turn's second step could still bring back the old orientation.
  turning_.Stop();
  turning_ = tasks_.Start(CoTurn(orientation));
}

Task<> OrientationController::CoTurn(GameOrientation orientation) {
  const bool isPortrait = orientation == GameOrientation::Portrait;
  device_.TurnScreen(isPortrait, false);
  co_await RealSeconds(1);
  device_.TurnScreen(isPortrait, true);
}

}  // namespace velkor::ui
