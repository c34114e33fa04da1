#pragma once

#include "framework/context_binding_module.h"

namespace velkor::startup {

/// Start and restart. The last module: it also takes the services through their first steps.
class StartupBindings final : public ContextBindingModule {
 private:
  void OnBind() override;
  void OnInit() override;
};

}  // namespace velkor::startup
