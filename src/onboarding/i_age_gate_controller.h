#pragma once

#include "base/async/started_task.h"

namespace velkor::onboarding {

class IAgeGateController {
 public:
  virtual ~IAgeGateController() = default;
  virtual TaskHandle ExecuteAgeGateIfNeeded() = 0;
};

// STUB: the age gate is missing; everybody passes.
struct NoAgeGate final : IAgeGateController {
  TaskHandle ExecuteAgeGateIfNeeded() override { return {}; }
};

}  // namespace velkor::onboarding
