#pragma once

#include "framework/context_binding_module.h"
#include "games/forward.h"

namespace velkor::slots {

/// Registers `SharedSlotModelBindings`, the parameter "IsAutoPlay" and the document "InitialBet".
void AddSlotModel(FeatureRegistry& features);

/// For the root context: what all slots share.
class SharedSlotModelBindings final : public ContextBindingModule {
 protected:
  void OnBind() override;
};

/// For a slot's context: the model of a payline slot that plays against the game server.
class SlotModelBindings final : public ContextBindingModule {
 protected:
  void OnBind() override;
};

}  // namespace velkor::slots
