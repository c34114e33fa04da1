#pragma once

#include "framework/context_binding_module.h"

namespace velkor::network {

/// Everything between a feature's controller and the game server. Needs the `FrameLoop`, `Device`, `ConfigManager` and
/// `PlayerPrefs` of the program.
class NetworkBindings final : public ContextBindingModule {
 private:
  void OnBind() override;
};

}  // namespace velkor::network
