#pragma once

#include "framework/context_binding_module.h"

namespace velkor::slots {

/// The variant "dynamicreels".
class DynamicReelsBindingModule final : public ContextBindingModule {
  void OnBind() override;
};

}  // namespace velkor::slots
