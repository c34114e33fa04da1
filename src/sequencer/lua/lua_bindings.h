#pragma once

#include "framework/context_binding_module.h"

namespace velkor::sequencer {

/// Lets scripts handle a context's events, as "EVENT_EXECUTOR_TYPE" says. Add it after `SequencerBindings`.
class LuaBindings final : public ContextBindingModule {
  void OnBind() override;
};

}  // namespace velkor::sequencer
