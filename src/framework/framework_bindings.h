#pragma once

#include "framework/context_binding_module.h"

namespace velkor {

/// The services of this module that all contexts share.
class FrameworkBindings final : public ContextBindingModule {
 private:
  void OnBind() override;
};

}  // namespace velkor
