#pragma once

#include "framework/context_binding_module.h"

namespace velkor::ui {

/// Completes the context of a screen that is made from a template: it ignores cheat actions, and its events have only
/// the values of the whole application.
class LegacySubViewBindingModule final : public ContextBindingModule {
  void OnBind() override;
};

}  // namespace velkor::ui
