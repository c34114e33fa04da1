#pragma once

#include "framework/context_binding_module.h"

namespace velkor::config {

/// Remote configuration, asset bundles and texts. Binds after `NetworkBindings` and needs the same, and the
/// `Workers`, `Resources` and `TextureLoader` of the program.
class ConfigBindings final : public ContextBindingModule {
 private:
  void OnBind() override;
};

}  // namespace velkor::config
