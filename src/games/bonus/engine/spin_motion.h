#pragma once

#include "engine/animation/ease.h"

#include <algorithm>
#include <vector>

namespace velkor::bonus {

/// The remainder with the sign of the modulus.
float Modulo(float operand, float modulus);

/// The travel of a wheel or reel as a function of time, in phases that follow one another. Where it ends doesn't depend
/// on the frame rate. A phase without time or speed is a jump to its end.
class SpinMotion {
 public:
  void Move(float distance, float seconds, EaseCurve ease);
  void MoveAtSpeed(float distance, float speed);
  /// `ease` leads from one speed to the other; `Linear` or `SineInOut`.
  void ChangeSpeed(float from, float to, float seconds, Ease ease);
  static float GetDistanceOfSpeedChange(float from, float to, float seconds) {
    return std::max(seconds, 0.f) * (from + to) / 2;
  }

  float Distance() const { return distance_; }
  float Duration() const { return duration_; }
  float DistanceAt(float time) const;

 private:
  struct Phase {
    float distance, seconds;
    EaseCurve ease;
  };

  std::vector<Phase> phases_;
  float distance_ = 0, duration_ = 0;
};

}  // namespace velkor::bonus
