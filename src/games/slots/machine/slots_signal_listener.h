#pragma once

#include "base/async/subscription.h"
#include "framework/context_binding_module.h"

namespace velkor::slots {

/// Lets an element follow the open slot with its own events: "SpinStarted", "BetChanged", and "PreWinCelebration",
/// which the slot's celebration waits for.
class SlotsSignalListenerBindingModule final : public ContextBindingModule {
  void OnBind() override {}
  void OnInit() override;
  void OnRemove() override { subscriptions_.Clear(); }

  Subscriptions subscriptions_;
};

}  // namespace velkor::slots
