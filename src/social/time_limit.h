#pragma once

#include "base/async/task_loop.h"

namespace velkor::social {

// How long the game waits for a provider's library, in seconds.
inline constexpr double kSdkCallSeconds = 35;
inline constexpr double kSdkDialogSeconds = 180;  // the player may be typing

/// A span of real time that begins with the object.
class TimeLimit {
 public:
  TimeLimit(const CoroutineRunner& runner, double seconds)
      : clock_(runner.Loop().Clock()), end_(clock_.RealTime() + seconds) {}
  bool HasPassed() const { return clock_.RealTime() >= end_; }

 private:
  const FrameClock& clock_;
  double end_;
};

}  // namespace velkor::social
