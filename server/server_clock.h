#pragma once

#include "base/time/device_clock.h"

#include <algorithm>
#include <chrono>

namespace velkor::server {

/// The time for all players: the device's, but it never goes back. When the device's clock is set back, this one runs
/// on by itself, so that whatever ends at a certain time still lasts as long as usual.
struct ServerClock final : DeviceClock {
  explicit ServerClock(const DeviceClock& device) : device(device) {}

  /// From a time at which the device's clock showed `deviceTime`. What that has gained since then has passed, unless it
  /// is more than a month: then the clock was behind, and has been set right.
  void GoOnFrom(DateTime time, DateTime deviceTime) {
    const TimeSpan gained = device.UtcNow() - deviceTime;
    const bool hasPassed = gained > TimeSpan(0) && gained < std::chrono::days(30);
    deviceStart = (hasPassed ? time + gained : time) - Uptime();
  }

  DateTime UtcNow() const override {
    const DateTime now = device.UtcNow();
    const TimeSpan uptime = Uptime();
    deviceStart = std::max(deviceStart, now - uptime);
    return deviceStart + uptime + shift;
  }
  TimeSpan Uptime() const override { return device.Uptime(); }

  const DeviceClock& device;
  mutable DateTime deviceStart;  // by this clock
  TimeSpan shift{0};             // by a cheat
};

}  // namespace velkor::server
