#pragma once

#include "base/async/started_task.h"

namespace velkor::onboarding {

class IGdprController {
 public:
  virtual ~IGdprController() = default;
  virtual TaskHandle VerifyLatestTermsAccepted() = 0;
};

// STUB: the terms dialog is missing; nobody is asked.
struct NoTerms final : IGdprController {
  TaskHandle VerifyLatestTermsAccepted() override { return {}; }
};

}  // namespace velkor::onboarding
