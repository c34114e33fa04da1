/*
 * Plans a spin in full when it is built, then plays it by moving a clock along that plan. The
 * clock stands still at the point of braking until the spin is released, while the extra travel is
 * counted apart in whole and partial turns. Since a full turn changes nothing on a reel, the
 * planned landing stays right however long the wait is.
 */
#include "games/bonus/reel/reel_spin.h"

#include <cmath>

namespace velkor::bonus {

namespace {

constexpr float kSettleSeconds = 0.25f;
constexpr float kSettleDistance = 0.08f;  // how far the reel runs past its target

}  // namespace

ReelSpin::ReelSpin(const ReelSpinnerConfig& config, float segmentWidth, int segmentCount, int targetIndex)
    : count_(segmentCount), target_(targetIndex), speed_(Length(config.velocity) / segmentWidth) {
  // Speeds and distances are divided by the width to count in segments, so the width must not be
  // 0.
  const float coastSpeed = std::max(config.coastSpeed, 0.f) / segmentWidth;
  motion_.Move(-config.backDistance / segmentWidth, config.backTime, Ease::QuadInOut);
  motion_.ChangeSpeed(0, speed_, config.accelerateTime, Ease::Linear);

  // Whole segments pass at full speed, the rest while coasting.
  const float braking = SpinMotion::GetDistanceOfSpeedChange(speed_, coastSpeed, config.deccelerateTime);
  // With 8 segments, target 3, 1.5 travelled and 2.2 for braking, 3 - 1.5 - 2.2 = -0.7 wraps to
  // 7.3. So 7 segments pass at full speed and 0.3 while coasting: 11 in all, which is one turn and
  // 3.
  const float left = Modulo(static_cast<float>(target_) - motion_.Distance() - braking, static_cast<float>(count_));
  motion_.MoveAtSpeed(std::floor(left), speed_);
  brakeTime_ = motion_.Duration();
  motion_.ChangeSpeed(speed_, coastSpeed, config.deccelerateTime, Ease::Linear);
  motion_.MoveAtSpeed(left - std::floor(left), coastSpeed);
  landingTime_ = motion_.Duration();
  motion_.MoveAtSpeed(kSettleDistance, coastSpeed);
  motion_.Move(-kSettleDistance, kSettleSeconds, Ease::BackOut);
}

void ReelSpin::Advance(float seconds) {
  const auto turn = static_cast<float>(count_);
  time_ += seconds;
  if (time_ <= brakeTime_ || (isReleased_ && heldDistance_ == 0)) return;
  // Turns the time beyond the braking point into distance and sets the clock back to that point.
  heldDistance_ += (std::exchange(time_, brakeTime_) - brakeTime_) * speed_;
  if (isReleased_ && heldDistance_ >= turn) {
    // Braking may begin only after a whole turn, or the reel would land beside its target. With a
    // turn of 8, a speed of 10 and 8.5 held, the surplus 0.5 goes back to the clock as 0.05
    // seconds.
    time_ += (std::exchange(heldDistance_, 0.f) - turn) / speed_;
  } else {
    heldDistance_ = std::fmod(heldDistance_, turn);
  }
}

float ReelSpin::Position() const {
  return HasStopped() ? static_cast<float>(target_)
                      : Modulo(motion_.DistanceAt(time_) + heldDistance_, static_cast<float>(count_));
}

int ReelSpin::CurrentIndex() const {
  // While the reel settles, its position can dip just below the target, and truncating would then
  // name the segment before it.
  return isReleased_ && time_ >= landingTime_ && heldDistance_ == 0 ? target_ : static_cast<int>(Position());
}

float GetSegmentOffset(int index, float position, int count) {
  const auto turn = static_cast<float>(count);
  // With 8 segments at position 0, segment 7 gives 4 - Modulo(4 - 7, 8) = 4 - 5 = -1, the short
  // way round.
  return turn / 2 - Modulo(turn / 2 - (static_cast<float>(index) - position), turn);
}

}  // namespace velkor::bonus
