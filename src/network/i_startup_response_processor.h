#pragma once

#include "base/async/started_task.h"
#include "base/time/date_time.h"

#include <string>

namespace velkor::network {

/// Applies a start-up reply, as the server wrote it, to the player's state. The task fails when it can't be used.
class IStartupResponseProcessor {
 public:
  virtual ~IStartupResponseProcessor() = default;
  virtual TaskHandle ProcessStartupInfo(std::string reply, DateTime requestTime) = 0;
};

}  // namespace velkor::network
