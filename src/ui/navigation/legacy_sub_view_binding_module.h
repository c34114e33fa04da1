#pragma once

#include "framework/context_binding_module.h"

namespace velkor::ui {

/// Completes the context of a screen that is made from a template: it ignores cheat actions, and its events carry no
/// parameters.
class LegacySubViewBindingModule final : public ContextBindingModule {
  void OnBind() override;
};

}  // namespace velkor::ui
