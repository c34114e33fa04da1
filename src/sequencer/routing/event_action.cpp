#include "sequencer/routing/event_action.h"

#include "base/exceptions.h"

#include <fmt/format.h>

namespace velkor::sequencer {

void Describe(Fields& f, EventActionConfig& c) {
  f("Preset", c.preset)("System", c.system)("SystemType", c.systemType);
  f("ActionId", c.actionId)("ActionStateId", c.actionStateId)("ModelId", c.modelId);
  f("BindingModules", c.bindingModules)("ActionParams", c.actionParams);
}

EventAction::EventAction(const EventActionConfig& config)
    : systemType(config.systemType),
      actionId(config.actionId),
      actionStateId(config.actionStateId),
      modelId(config.modelId),
      bindingModules(config.bindingModules),
      actionParams(config.actionParams) {
  const auto parsed = ParseEnum<EventActionSystem>(config.system);
  if (!parsed) throw ConfigException(fmt::format("No system '{}' can carry out an event action.", config.system));
  system = *parsed;
}

std::string EventAction::GetLoggingName() const {
  return fmt::format("{}/{}/{}", EnumName(system), systemType, actionId);
}

bool EventAction::Matches(const EventAction& other, bool checkActionId) const {
  const auto fits = [](const std::string& a, const std::string& b) { return a.empty() || b.empty() || a == b; };
  return system == other.system && fits(systemType, other.systemType) &&
         (!checkActionId || fits(actionId, other.actionId));
}

}  // namespace velkor::sequencer
