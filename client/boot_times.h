#pragma once

#include "base/async/subscription.h"
#include "base/containers/ordered_map.h"
#include "base/time/device_clock.h"
#include "framework/forward.h"

#include <string>

namespace velkor {

/// How long each stage of the start takes.
class BootTimes {
 public:
  explicit BootTimes(LoadingProgressModel& progress);
  /// A line for each, and one for all since the process was made.
  void Print();

 private:
  void Enter(std::string stage);

  DeviceClock clock_;
  TimeSpan begin_, entered_;
  std::string stage_ = "Start";
  OrderedMap<std::string, TimeSpan> times_;
  Subscription stages_;
};

}  // namespace velkor
