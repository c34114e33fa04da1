#pragma once

#include "games/bonus/engine/spin_motion.h"
#include "games/bonus/reel/basic_reel_config.h"

namespace velkor::bonus {

/// One spin of a single reel, from segment 0. Positions count in segments: at position k, segment k is at the origin.
/// The reel stays at full speed until it is released, so that it shows nothing that the server hasn't confirmed.
class ReelSpin {
 public:
  ReelSpin(const ReelSpinnerConfig& config, float segmentWidth, int segmentCount, int targetIndex);

  void Advance(float seconds);
  void Release() { isReleased_ = true; }

  /// From 0 up to the number of segments.
  float Position() const;
  /// The segment that reached the origin last.
  int CurrentIndex() const;
  bool HasStopped() const { return isReleased_ && time_ >= motion_.Duration(); }

 private:
  SpinMotion motion_;
  int count_, target_;
  float speed_;
  float brakeTime_, landingTime_;  // when full speed ends; when the target reaches the origin
  float time_ = 0;
  float heldDistance_ = 0;  // travelled at full speed beyond the point of braking, within one turn
  bool isReleased_ = false;
};

/// Where a segment is while the reel is at this position: above -count / 2, and up to count / 2.
float GetSegmentOffset(int index, float position, int count);

}  // namespace velkor::bonus
