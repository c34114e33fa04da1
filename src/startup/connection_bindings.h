#pragma once

#include "framework/context_binding_module.h"

namespace velkor::startup {

/// From the first contact with the game server to the player's state.
class ConnectionBindings final : public ContextBindingModule {
 private:
  void OnBind() override;
};

}  // namespace velkor::startup
