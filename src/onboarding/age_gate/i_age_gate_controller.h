#pragma once

#include "base/async/task.h"

namespace velkor::onboarding {

class IAgeGateController {
 public:
  virtual ~IAgeGateController() = default;
  /// Ends when the player may go on: never, for one who is locked out. Throws when it can't decide.
  virtual Task<> CoExecuteAgeGateIfNeeded() = 0;
};

/// Everybody passes, and nothing is stored.
struct NoAgeGate final : IAgeGateController {
  Task<> CoExecuteAgeGateIfNeeded() override { co_return; }
};

}  // namespace velkor::onboarding
