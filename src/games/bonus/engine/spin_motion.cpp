/*
 * Adds up phases of travel, then finds the position at a given time by running through them. Each
 * phase's ease maps its share of time to its share of distance.
 */
#include "games/bonus/engine/spin_motion.h"

#include <cmath>
#include <numbers>

namespace velkor::bonus {

// For -90 and 360 the inner fmod gives -90, and adding 360 gives 270. The outer fmod is for
// positive operands: 450 becomes 90, then 450, then 90.
float Modulo(float operand, float modulus) { return std::fmod(std::fmod(operand, modulus) + modulus, modulus); }

void SpinMotion::Move(float distance, float seconds, EaseCurve ease) {
  phases_.push_back({distance, std::max(seconds, 0.f), std::move(ease)});
  distance_ += distance;
  duration_ += phases_.back().seconds;
}

void SpinMotion::MoveAtSpeed(float distance, float speed) {
  Move(distance, speed > 0 ? distance / speed : 0, Ease::Linear);
}

void SpinMotion::ChangeSpeed(float from, float to, float seconds, Ease ease) {
  if (from + to <= 0) return;
  Move(GetDistanceOfSpeedChange(from, to, seconds), seconds, [=](float t) {
    constexpr float kPi = std::numbers::pi_v<float>;
    // The distance is the integral of the speed, scaled so that t = 1 gives 1. From 0 to 10 with a
    // linear ease, t = 0.5 gives 10 * 0.125 * 2 / 10 = 0.25, a quarter of the way.
    const float integralOfEase = ease == Ease::SineInOut ? (t - std::sin(kPi * t) / kPi) / 2 : t * t / 2;
    return (from * t + (to - from) * integralOfEase) * 2 / (from + to);
  });
}

float SpinMotion::DistanceAt(float time) const {
  float distance = 0;
  for (const Phase& phase : phases_) {
    if (time < phase.seconds) return distance + phase.distance * phase.ease(time / phase.seconds);
    distance += phase.distance;
    time -= phase.seconds;
  }
  return distance;
}

}  // namespace velkor::bonus
