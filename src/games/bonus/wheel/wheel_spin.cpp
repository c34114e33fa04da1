/*
 * Works out where a wheel stops and the motion that takes it there. A calculator draws the kind of
 * stop, turns it and the slice's index into a target angle, and derives from this the angle of
 * rest. PlanWheelSpin then joins start, target and rest into one motion, whose distances are
 * multiplied by the spin's sign.
 */
#include "games/bonus/wheel/wheel_spin.h"

#include "base/random.h"

namespace velkor::bonus {

namespace {

constexpr float kMinCoastDistance = 20;
constexpr float kStopOffset = 1;
constexpr float kRestMargin = 0.01f;

}  // namespace

TargetAngleCalculator::TargetAngleCalculator(const BasicWheelConfig::LevelConfig& level, int sliceCount)
    : chances_(level.spin.stopType),
      sign_(level.spin.Sign()),
      sliceWidth_(360.f / static_cast<float>(sliceCount)),
      notchWidth_(level.wheel.GetDegreesBetweenNotches()),
      pegsPerSlice_(level.wheel.pegs.count / sliceCount) {}

float TargetAngleCalculator::GetStartAngle() const {
  const int notch = pegsPerSlice_ / 2;
  return notchWidth_ * (static_cast<float>(notch) + 0.5f);
}

// One draw is split into three ranges, and JustOver gets what the other two leave. With 0.7 for
// normal and 0.2 for returning, 0.85 gives ReturnFrom and 0.95 gives JustOver.
StopType TargetAngleCalculator::DrawStopType(Random& random) const {
  const float drawn = random.Between(0.f, 1.f);
  if (drawn < chances_.probabilityNormal) return StopType::Normal;
  return drawn < chances_.probabilityNormal + chances_.probabilityReturnFrom ? StopType::ReturnFrom
                                                                             : StopType::JustOver;
}

// With slices of 30, notches of 10 and a positive sign, slice 0 has its centre at 15 and `inside`
// is 10. Normal then lies between 5 and 25, ReturnFrom is 34, and JustOver is 6.
float TargetAngleCalculator::GetAngleForIndex(int index, StopType type, Random& random) const {
  const float centre = (static_cast<float>(index) + 0.5f) * sliceWidth_;
  const float inside = (sliceWidth_ - notchWidth_) / 2;  // from the centre to the last rest point on either side
  if (type == StopType::ReturnFrom) return centre + sign_ * (inside + notchWidth_ - kStopOffset);
  if (type == StopType::JustOver) return centre - sign_ * (inside - kStopOffset);
  return centre + random.Between(-inside, inside);
}

// Goes back against the spin to the last rest point passed: with notches of 10 and a positive
// sign, 34 becomes 25.005. The half margin inside the modulo keeps a target that rounding puts
// just short of a rest point from falling back a whole notch.
float TargetAngleCalculator::GetRestAngle(int index, float targetAngle) const {
  float rest = targetAngle;
  if (notchWidth_ > 0)
    rest += sign_ * (kRestMargin - Modulo(sign_ * (targetAngle - notchWidth_ / 2) + kRestMargin / 2, notchWidth_));
  // Pegs that don't stand on the slices' borders must not change the result.
  const float low = static_cast<float>(index) * sliceWidth_, margin = std::min(kStopOffset, sliceWidth_ / 2);
  return std::clamp(rest, low + margin, low + sliceWidth_ - margin);
}

SpinMotion PlanWheelSpin(const BasicWheelConfig::SpinConfig& spin, float startAngle, float targetAngle,
                         float restAngle) {
  const float speed = std::max(spin.speed, 0.f), coastSpeed = std::max(spin.coastSpeed, 0.f);
  // Without a slower coast there is nothing to brake, so the change of speed takes no time.
  const float brakeTime = coastSpeed < speed ? spin.deccelerateTime : 0;
  // A negative additional distance may shorten the coast, but not below zero: -30 gives 0, not
  // -10.
  const float coast = std::max(kMinCoastDistance + spin.additionalCoastDistance, 0.f);

  SpinMotion motion;
  motion.Move(-spin.backDisplacement, spin.backTime, Ease::SineOut);
  motion.ChangeSpeed(0, speed, spin.accelerateTime, Ease::SineInOut);
  const float turns = std::max(spin.fullSpeedSpins, 0.f) * 360;
  const float planned =
      motion.Distance() + turns + SpinMotion::GetDistanceOfSpeedChange(speed, coastSpeed, brakeTime) + coast;
  // Full speed also absorbs the remainder that makes the whole way end on the target. From 15 to
  // 25 with 800 planned, -790 modulo 360 adds 290, and 1090 is three turns and 10 degrees. A phase
  // added before the spring-back must be counted in `planned`, too.
  motion.MoveAtSpeed(turns + Modulo(spin.Sign() * (targetAngle - startAngle) - planned, 360), speed);
  motion.ChangeSpeed(speed, coastSpeed, brakeTime, Ease::SineInOut);
  motion.MoveAtSpeed(coast, coastSpeed);
  motion.Move(spin.Sign() * (restAngle - targetAngle), spin.flipperBackTime, Ease::BounceOut);
  return motion;
}

}  // namespace velkor::bonus
