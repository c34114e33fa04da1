#pragma once

#include "framework/context_binding_module.h"

namespace velkor::lobby {

/// Connects the lobbies to campaign conditions, collections, the inbox, the punch cards and the purchase bonus.
class LobbyMetaBindings final : public ContextBindingModule {
  void OnBind() override;
};

}  // namespace velkor::lobby
