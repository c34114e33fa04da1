#pragma once

#include "framework/context_binding_module.h"

namespace velkor::startup {

/// Who carries out the event actions of each `EventActionSystem`.
class ActionRouterBindings final : public ContextBindingModule {
 private:
  void OnBind() override;
};

}  // namespace velkor::startup
