#pragma once

#include "framework/context_binding_module.h"
#include "games/slots/model/win_rule.h"

namespace velkor::slots {

/// The win presentation of a slot's context, for a machine that pays on lines.
class WinsBindings final : public ContextBindingModule {
  void OnBind() override;
};

/// Added after the slot's other modules, it makes a machine pay without lines.
class WinRuleBindingModule : public ContextBindingModule {
 protected:
  explicit WinRuleBindingModule(WinRule rule) : rule_(rule) {}

 private:
  void OnBind() override;
  const WinRule rule_;
};

struct WaysBindingModule final : WinRuleBindingModule {
  WaysBindingModule() : WinRuleBindingModule(WinRule::Ways) {}
};

struct AdjacentBindingModule final : WinRuleBindingModule {
  AdjacentBindingModule() : WinRuleBindingModule(WinRule::Adjacent) {}
};

}  // namespace velkor::slots
