#pragma once

#include "framework/context_binding_module.h"

namespace velkor::analytics {

/// Everything between a feature's event and the services that evaluate it. Needs the bindings of the network and the
/// configuration, and the program's `Resources`.
class AnalyticsBindings final : public ContextBindingModule {
 private:
  void OnBind() override;
  void OnInit() override;
};

}  // namespace velkor::analytics
