/*
 * Plays a planned spin frame by frame: it adds the planned travel to the starting angle, turns the
 * object and moves the flipper to match. The travel is signed, and the same number, counted in
 * notches, decides when a peg hits. The stage is held by reference, so it has to outlive the spin.
 */
#include "games/bonus/wheel/basic_wheel_spinner.h"

#include "engine/scene/scene.h"
#include "games/bonus/wheel/basic_wheel_model.h"
#include "games/bonus/wheel/wheel_spin.h"

#include <cmath>

namespace velkor::bonus {

void BasicWheelSpinner::SetAngle(float angle) {
  angle_ = Modulo(angle, 360);
  Object().SetLocalRotation({0, 0, angle_});
}

Task<> BasicWheelSpinner::CoSpin(const WheelStage& stage, Random& random) {
  if (std::exchange(isSpinning_, true)) co_return;
  const Ref<BasicWheelSpinner> self(*this);
  const BasicWheelConfig::LevelConfig& level = stage.level;
  const TargetAngleCalculator angles(level, static_cast<int>(stage.wheelSlices.size()));
  const float start = angle_, target = angles.GetAngleForIndex(stage.resultIndex, angles.DrawStopType(random), random);
  const SpinMotion motion = PlanWheelSpin(level.spin, start, target, angles.GetRestAngle(stage.resultIndex, target));

  const float notch = level.wheel.GetDegreesBetweenNotches();
  // The flipper rests halfway between two notches. With 12 pegs and a start of 20 degrees, the
  // offset is the remainder of 20 - 15 by 30, which is 5.
  const float offset = notch > 0 ? std::remainder(start - notch / 2, notch) : 0;
  for (float time = 0, travel = 0; time <= motion.Duration();) {
    co_await NextFrame();
    // The component may be destroyed while waiting for the frame, so this comes before any member
    // is touched.
    if (!self) co_return;
    time += GetScene().Clock().DeltaTime();
    const float before = std::exchange(travel, level.spin.Sign() * motion.DistanceAt(time));
    SetAngle(start + travel);
    if (flipper_ && notch > 0)
      UpdateFlipper((offset + before) / notch, (offset + travel) / notch, level.wheel.flipper.maxAngle);
  }
  isSpinning_ = false;
}

void BasicWheelSpinner::UpdateFlipper(float before, float now, float maxAngle) {
  // Truncating towards zero makes the flipper lean further with the travel in both directions and
  // snap back at a whole notch. With an angle of 40, going from 2.9 to 3.1 notches takes it from
  // -36 to -4 and reports a hit.
  flipper_->SetLocalRotation({0, 0, (std::trunc(now) - now) * maxAngle});
  if (std::trunc(now) != std::trunc(before)) pegHit_.Dispatch();
}

}  // namespace velkor::bonus
