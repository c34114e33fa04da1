#pragma once

#include "framework/context_binding_module.h"

namespace velkor::config {

/// Remote configuration. Needs what `NetworkBindings` needs, and the `Workers` of the program.
class ConfigBindings final : public ContextBindingModule {
 private:
  void OnBind() override;
};

}  // namespace velkor::config
