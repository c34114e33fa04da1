#pragma once

#include "games/bonus/engine/spin_motion.h"
#include "games/bonus/wheel/basic_wheel_config.h"
#include "games/forward.h"

/// A wheel's mechanics. Angles grow counterclockwise. With slices w wide, the angles from i·w to (i + 1)·w show slice i
/// at the flipper. Pegs stand at the multiples of the notch width; the flipper rests halfway between two.
namespace velkor::bonus {

enum class StopType {
  Normal,      // well inside the slice
  ReturnFrom,  // in the next slice, from which the flipper pushes it back
  JustOver,    // right after the peg at which the slice begins
};

class TargetAngleCalculator {
 public:
  TargetAngleCalculator(const BasicWheelConfig::LevelConfig& level, int sliceCount);

  /// Between two pegs of the first slice.
  float GetStartAngle() const;
  StopType DrawStopType(Random& random) const;
  /// Where the wheel stops turning forwards.
  float GetAngleForIndex(int index, StopType type, Random& random) const;
  /// Where it rests after the flipper has pushed it back: always within the slice.
  float GetRestAngle(int index, float targetAngle) const;

 private:
  BasicWheelConfig::StopTypeConfig chances_;
  float sign_, sliceWidth_, notchWidth_;
  int pegsPerSlice_;
};

/// Wind-up, acceleration, full speed, deceleration, the coast to `targetAngle`, and the spring-back to `restAngle`.
/// Distances count in the direction of the spin.
SpinMotion PlanWheelSpin(const BasicWheelConfig::SpinConfig& spin, float startAngle, float targetAngle,
                         float restAngle);

}  // namespace velkor::bonus
