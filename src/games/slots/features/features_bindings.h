#pragma once

#include "framework/context_binding_module.h"

namespace velkor::slots {

/// The feature choreography of a slot's context, and the feature types that it can run.
class FeaturesBindings final : public ContextBindingModule {
  void OnBind() override;
  void OnPostBind() override;
};

}  // namespace velkor::slots
