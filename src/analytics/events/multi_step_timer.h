#pragma once

#include "base/containers/ordered_map.h"
#include "base/time/device_clock.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace velkor::analytics {

/// Named timers for loading times: one place starts "LoadGame", another reads it.
class MultiStepTimer {
 public:
  explicit MultiStepTimer(const DeviceClock& clock) : clock_(clock) {}

  /// A running timer continues unless `forceRestart` is set.
  void Start(std::string_view key, bool forceRestart = false);
  /// 0, with an error in the log, when no such timer runs.
  int64_t GetTimeMiliseconds(std::string_view key, bool removeTimer = false);

 private:
  const DeviceClock& clock_;
  OrderedMap<std::string, TimeSpan> starts_;  // by the device's uptime, which players can't set
};

}  // namespace velkor::analytics
