#pragma once

#include "base/async/task.h"

namespace velkor::onboarding {

class IGdprController {
 public:
  virtual ~IGdprController() = default;
  /// Ends when the terms dialog has gone, or at once when there is nothing to ask.
  virtual Task<> CoVerifyLatestTermsAccepted() = 0;
};

/// Nobody is asked, and nothing is stored.
struct NoTerms final : IGdprController {
  Task<> CoVerifyLatestTermsAccepted() override { co_return; }
};

}  // namespace velkor::onboarding
