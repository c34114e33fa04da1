#pragma once

#include "base/time/date_time.h"

namespace velkor {

/// The device's own clock: the time of day, which players can change, and a counter that they can't.
class DeviceClock {
 public:
  virtual ~DeviceClock() = default;
  virtual DateTime UtcNow() const;
  /// Since the device was started, also while it sleeps.
  virtual TimeSpan Uptime() const;
};

/// A clock that is advanced by hand.
class ManualClock : public DeviceClock {
 public:
  explicit ManualClock(DateTime utcNow = DateTime(2020, 1, 1)) : now_(utcNow) {}
  DateTime UtcNow() const override { return now_.WithKind(DateTimeKind::Utc); }
  TimeSpan Uptime() const override { return uptime_; }

  void Advance(TimeSpan span) {
    now_ += span;
    uptime_ += span;
  }
  /// As a player does in the device's settings: the uptime stays.
  void SetUtcNow(DateTime now) { now_ = now; }

 private:
  DateTime now_;
  TimeSpan uptime_{0};
};

/// Measures real time from its creation or last restart on.
class Stopwatch {
 public:
  explicit Stopwatch(const DeviceClock& clock) : clock_(clock), start_(clock.Uptime()) {}
  TimeSpan Elapsed() const { return clock_.Uptime() - start_; }
  /// Answers what had elapsed.
  TimeSpan Restart() {
    TimeSpan elapsed = Elapsed();
    start_ += elapsed;
    return elapsed;
  }

 private:
  const DeviceClock& clock_;
  TimeSpan start_;
};

}  // namespace velkor
