#pragma once

#include "framework/context_binding_module.h"

namespace velkor::ui {

/// The services of this module that all contexts share. They need the program's `Scene`, `Resources`, `Audio` and
/// `Device`, the services of the earlier modules, and an object "RootContext" at the root of the scene.
class UiBindings final : public ContextBindingModule {
 private:
  void OnBind() override;
};

}  // namespace velkor::ui
