#pragma once

#include "framework/context_binding_module.h"

namespace velkor::sequencer {

/// What the sequences of all contexts share, such as the actions that all know; for the root context.
class SharedSequencerBindings final : public ContextBindingModule {
  void OnBind() override;
  void OnPostBind() override;
};

/// For each context that plays sequences: raises events and finds views. Features rebind their
/// `ICommonEventParamsFactory`, and add actions of their own after binding.
class SequencerBindings final : public ContextBindingModule {
  void OnBind() override;
};

}  // namespace velkor::sequencer
