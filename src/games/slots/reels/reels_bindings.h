#pragma once

#include "base/async/subscription.h"
#include "framework/context_binding_module.h"

namespace velkor::slots {

/// For a slot's context, after its model: spinning reels that one press stops, and their sequence actions.
class ReelsBindings final : public ContextBindingModule {
  void OnBind() override;
  void OnPostBind() override;

  Subscription responseReceived_;
};

}  // namespace velkor::slots
