/*
 * Carries out a context's cheat actions; only the system type "ReloadConfig" has an effect, and
 * others are logged as errors.
 */
#include "ui/elements/cheat_system.h"

#include "base/log/log.h"
#include "ui/elements/context_configs.h"

namespace velkor::ui {

CheatSystem* CheatSystem::Find(Uses<> context) {
  return dynamic_cast<CheatSystem*>(
      context.Container().TryGet<sequencer::IActionResponder>(sequencer::EventActionSystem::Cheat));
}

TaskHandle CheatSystem::StartAction(const sequencer::EventAction& action) {
  StartCheatAction(action);
  return {};
}

void CheatSystem::StartCheatAction(const sequencer::EventAction& action) {
  if (action.systemType != "ReloadConfig") return log_.Error("No cheat available for {}.", action.systemType);
  // Not awaited here, so listeners of reload_ can't count on the new document being set.
  runner_.Start(configs_.CoReload());
  reload_.Dispatch();
  log_.Info("Config reloaded!");
}

}  // namespace velkor::ui
