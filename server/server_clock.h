#pragma once

#include "base/time/device_clock.h"

#include <algorithm>

namespace velkor::server {

/// The time for all players: the device's, but it never goes back. When the device's clock is set back, this one runs
/// on by itself, so that whatever ends at a certain time still lasts as long as usual.
struct ServerClock final : DeviceClock {
  explicit ServerClock(const DeviceClock& device) : device(device) {}

  /// From a time at which the device's clock showed `deviceTime`.
  void GoOnFrom(DateTime time, DateTime deviceTime) {
    deviceStart = time + std::max(device.UtcNow() - deviceTime, TimeSpan(0)) - Uptime();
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
