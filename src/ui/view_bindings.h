#pragma once

#include "framework/context_binding_module.h"

namespace velkor::ui {

/// The frame around all screens, and what leads from one to the next. Binds after `UiBindings` and `ConfigBindings`.
class ViewBindings final : public ContextBindingModule {
 private:
  void OnBind() override;
};

}  // namespace velkor::ui
