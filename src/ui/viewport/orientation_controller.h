#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "sequencer/routing/game_manifest_model.h"
#include "ui/forward.h"

namespace velkor::ui {

using sequencer::GameOrientation;

/// Most screens are landscape; some games are portrait.
class OrientationController {
 public:
  INJECT(OrientationController(CoroutineRunner& runner, Device& device)) : device_(device), tasks_(runner) {}

  GameOrientation Orientation() const { return orientation_; }
  bool IsLandscape() const { return orientation_ == GameOrientation::Landscape; }
  /// Turns the screen at once. From a second later on it follows the player's hands, as far as it stays in this
  /// orientation.
  void ChangeOrientation(GameOrientation orientation);

 private:
  Task<> CoTurn(GameOrientation orientation);

  Device& device_;
  GameOrientation orientation_ = GameOrientation::Landscape;
  TaskHandle turning_;
  TaskScope tasks_;
};

}  // namespace velkor::ui
