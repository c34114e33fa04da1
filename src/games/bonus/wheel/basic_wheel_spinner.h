#pragma once

#include "base/async/signal.h"
#include "base/async/task.h"
#include "engine/scene/component.h"
#include "engine/scene/ref.h"
#include "games/bonus/wheel/basic_wheel_config.h"
#include "games/forward.h"

namespace velkor::bonus {

struct WheelStage;

/// Turns its object about the z axis, and deflects the flipper as the pegs pass.
class BasicWheelSpinner final : public Component {
 public:
  float Angle() const { return angle_; }
  /// Without moving the flipper.
  void SetAngle(float angle);
  void SetFlipper(GameObject& flipper) { flipper_ = flipper; }
  bool IsSpinning() const { return isSpinning_; }

  /// Until the wheel rests on the stage's result. Does nothing while it spins already.
  Task<> CoSpin(const WheelStage& stage, Random& random);

  /// At most once a frame.
  ReadOnlySignal<>& PegHitSignal() { return pegHit_; }

 private:
  /// `before` and `now` are the travel in notches, from a point at which the flipper rests.
  void UpdateFlipper(float before, float now, float maxAngle);

  float angle_ = 0;
  bool isSpinning_ = false;
  Ref<GameObject> flipper_;
  Signal<> pegHit_;
};

}  // namespace velkor::bonus
