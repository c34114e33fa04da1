#pragma once

#include "base/async/task_loop.h"

#include <utility>

namespace velkor::network {

/// Exponential backoff for retries without a dialog: the pauses double from one second, and after 15 seconds the player
/// should be asked.
class RetryBackoff {
 public:
  explicit RetryBackoff(const FrameClock& clock) : clock_(&clock), start_(clock.RealTime()) {}

  auto Pause() { return RealSeconds(std::exchange(pause_, 2 * pause_)); }
  bool IsOver() const { return clock_->RealTime() - start_ >= kLongest; }

 private:
  static constexpr double kLongest = 14.5;  // seconds; the fifth attempt comes after 15

  const FrameClock* clock_;
  double start_;
  double pause_ = 1;
};

}  // namespace velkor::network
