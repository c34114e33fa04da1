#pragma once

#include "base/async/task.h"
#include "base/reflect/inject.h"
#include "base/time/device_clock.h"

#include <cstdint>

namespace velkor {

/// The clock that timers, offers and time stamps follow: the game server's. Neither the device's clock, which players
/// can change, nor the game's time scale moves it.
class ServerTime {
 public:
  INJECT(ServerTime(const DeviceClock& clock));

  /// Each report replaces the one before.
  void SetServerTime(DateTime serverTime);
  bool IsSet() const { return isSet_; }
  /// In UTC. Before the first report this is the smallest date and time, with a warning.
  DateTime GetServerTime() const;
  /// Since 1970-01-01 UTC.
  int64_t GetTimeStampMilisecond() const;

  /// Looks at the clock every 0.99 seconds of real time, the first time after 0.99. The target is in UTC.
  Task<> CoWaitUntil(DateTime targetTime) const;

 private:
  DateTime reported_;
  bool isSet_ = false;
  Stopwatch sinceReport_;
};

}  // namespace velkor
