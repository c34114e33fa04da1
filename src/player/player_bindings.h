#pragma once

#include "framework/context_binding_module.h"

namespace velkor::player {

/// The player's balances, level and unlocks; for the root context.
class PlayerBindings final : public ContextBindingModule {
  void OnBind() override;
};

}  // namespace velkor::player
