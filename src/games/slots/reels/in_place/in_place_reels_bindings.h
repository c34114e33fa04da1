#pragma once

#include "framework/context_binding_module.h"

namespace velkor::slots {

/// The module "fallingreels".
class FallingReelsBindingModule final : public ContextBindingModule {
  void OnBind() override;
};

/// The module "configurableanimationreels".
class ConfigurableAnimationReelsBindingModule final : public ContextBindingModule {
  void OnBind() override;
};

}  // namespace velkor::slots
