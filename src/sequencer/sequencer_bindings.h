#pragma once

#include "framework/context_binding_module.h"

namespace velkor::sequencer {

/// What the sequences of all contexts share; for the root context.
class SharedSequencerBindings final : public ContextBindingModule {
  void OnBind() override;
};

/// For each context that plays sequences: raises events, finds views, knows the actions that all have. Features rebind
/// their `ICommonEventParamsFactory`, and add actions of their own after binding.
class SequencerBindings final : public ContextBindingModule {
  void OnBind() override;
  void OnPostBind() override;
};

}  // namespace velkor::sequencer
