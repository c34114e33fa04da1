#pragma once

#include "framework/context_binding_module.h"

namespace velkor::devtools {

/// For both testers: null services in place of analytics, campaigns, reminders and the support desk.
class TesterServicesModule final : public ContextBindingModule {
  void OnBind() override;
};

/// For the Lua tester: null services in place of the features around games.
class NoMetaFeaturesModule final : public ContextBindingModule {
  void OnBind() override;
  void OnInit() override;
};

/// No HUD, and slots without spin button, bet bar and accumulators.
class NoControlsModule final : public ContextBindingModule {
  void OnBind() override;
  void OnInit() override;
};

}  // namespace velkor::devtools
