/*
 * Rewrites configured actions in place. The presets are loaded once, then each config is resolved
 * to an `EventAction` and written back as a config with its values spelled out. The pointers must
 * stay valid until the task has finished, as they are used after the load.
 */
#include "sequencer/routing/resolve_presets.h"

#include "base/exceptions.h"
#include "base/log/log.h"
#include "sequencer/routing/preset_event_action_loader.h"

namespace velkor::sequencer {

namespace {

EventActionConfig ToConfig(const EventAction& action) {
  EventActionConfig config;
  config.system = EnumName(action.system);
  config.systemType = action.systemType;
  config.actionId = action.actionId;
  config.actionStateId = action.actionStateId;
  config.modelId = action.modelId;
  config.bindingModules = action.bindingModules;
  for (const auto& [name, value] : action.actionParams) config.actionParams[name] = value.AsText("");
  return config;
}

}  // namespace

Task<> CoResolvePresets(config::ConfigsMap& configs, std::vector<EventActionConfig*> actions) {
  if (actions.empty()) co_return;
  Logger& log = Logger::Get("ACTIONROUTER");
  PresetEventActionLoader presets(configs, log);
  co_await presets.CoLoad();
  for (EventActionConfig* action : actions) {
    // Caught for each action, so one that can't be resolved becomes a default `EventAction` and
    // the rest are still resolved.
    try {
      *action = ToConfig(presets.CreateEventAction(*action));
    } catch (const ConfigException& error) {
      log.Error(error, "A configured action does nothing.");
      *action = ToConfig(EventAction());
    }
  }
}

}  // namespace velkor::sequencer
