#pragma once

#include "base/async/task.h"

namespace velkor::network {

/// Fetches the player's state anew, until that succeeds.
class IStartupController {
 public:
  virtual ~IStartupController() = default;
  virtual Task<> CoLoopStartupUntilSuccess() = 0;
};

}  // namespace velkor::network
