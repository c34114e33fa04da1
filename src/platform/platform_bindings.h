#pragma once

#include "base/async/subscription.h"
#include "framework/context_binding_module.h"

namespace velkor::platform {

/// The services of this room that all contexts share. Stands behind `NetworkBindings`.
class PlatformBindings final : public ContextBindingModule {
 private:
  void OnBind() override;
  void OnInit() override;

  Subscription accountReset_;
};

}  // namespace velkor::platform
