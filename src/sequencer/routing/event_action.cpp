/*
 * Builds event actions from configuration, compares them with differing strictness and makes
 * changed copies. Matches lets an empty text fit anything, MatcheWithActionIdAndExtraParams adds
 * the primitive parameters to that, and == takes empty texts literally. Every With method goes
 * through one template, so calls can be chained and the action they start from stays unchanged.
 * Copies share the origin, the triggering context and the init data through pointers to const.
 */
#include "sequencer/routing/event_action.h"

#include "analytics/events/event_action_context.h"
#include "base/exceptions.h"

namespace velkor::sequencer {
namespace {

// Texts, arrays and objects are dropped: of Level 3 and Page "x" only Level stays. The sorted map
// makes the comparison independent of the order in which parameters were added. Its keys only view
// names held by the action, so it must not outlive that action.
std::map<std::string_view, Json> PrimitiveParams(const EventAction& action) {
  std::map<std::string_view, Json> params;
  for (const auto& [name, value] : action.actionParams) {
    if (value.IsNull() || value.IsBool() || value.IsNumber()) params.emplace(name, value);
  }
  return params;
}

}  // namespace

void Describe(Fields& f, EventActionConfig& c) {
  f("Preset", c.preset)("System", c.system)("SystemType", c.systemType);
  f("ActionId", c.actionId)("ActionStateId", c.actionStateId)("ModelId", c.modelId);
  f("BindingModules", c.bindingModules)("ActionParams", c.actionParams);
}

EventAction::EventAction(EventActionSystem system, std::string systemType, std::string actionId)
    : system(system), systemType(std::move(systemType)), actionId(std::move(actionId)) {}

EventAction::EventAction(const EventActionConfig& config)
    : systemType(config.systemType),
      actionId(config.actionId),
      actionStateId(config.actionStateId),
      modelId(config.modelId),
      bindingModules(config.bindingModules) {
  const auto parsed = ParseEnum<EventActionSystem>(config.system);
  // GameManifestModel::Add relies on this exception; PresetEventActionLoader::Create checks the
  // name first and so avoids it.
  if (!parsed) throw ConfigException(fmt::format("Failed to parse System '{}'.", config.system));
  system = *parsed;
  for (const auto& [name, value] : config.actionParams) actionParams[name] = value;
}

std::string EventAction::GetLoggingName() const {
  return fmt::format("{}/{}/{}", EnumName(system), systemType, actionId);
}

std::string EventAction::ToString() const {
  return fmt::format(
      "EventAction: System = {}, SystemType = {}, ActionId = {}, ActionStateId = {}, TriggeringContext = {}",
      EnumName(system), systemType, actionId, actionStateId,
      triggeringContext ? triggeringContext->loggingDetails.eventTriggeringOrigin.value_or("") : "");
}

bool EventAction::Matches(const EventAction& other, bool checkActionId) const {
  // This isn't transitive: the type "" fits both "A" and "B", which don't fit each other. The
  // system has no such wildcard.
  const auto fits = [](const std::string& a, const std::string& b) { return a.empty() || b.empty() || a == b; };
  return system == other.system && fits(systemType, other.systemType) &&
         (!checkActionId || fits(actionId, other.actionId));
}

bool EventAction::MatcheWithActionIdAndExtraParams(const EventAction& other) const {
  return Matches(other, true) && PrimitiveParams(*this) == PrimitiveParams(other);
}

bool EventAction::operator==(const EventAction& other) const {
  return system == other.system && systemType == other.systemType && actionId == other.actionId;
}

// The reference to a real origin lasts only while this action, or a copy sharing the origin, is
// alive.
const EventAction& EventAction::Origin() const {
  static const EventAction unknown(EventActionSystem::None, "", "Unknown");
  return origin_ ? *origin_ : unknown;
}

Json EventAction::Param(std::string_view name) const {
  const Json* value = actionParams.Find(name);
  return value ? *value : Json();
}

template <class Member, class Value>
EventAction EventAction::With(Member EventAction::* member, Value value) const {
  EventAction copy = *this;
  // Must come before the member is set, or WithCallbackParams would lose the value it has just
  // stored. The callback itself is kept.
  copy.callbackParams.reset();
  copy.*member = std::move(value);
  return copy;
}

EventAction EventAction::WithIsReroutable(bool value) const { return With(&EventAction::isReroute, value); }
EventAction EventAction::WithCallback(Callback value) const { return With(&EventAction::callback, std::move(value)); }
EventAction EventAction::WithCallbackParams(EventActionCallbackParams value) const {
  return With(&EventAction::callbackParams, std::move(value));
}
EventAction EventAction::WithTriggeringContext(std::shared_ptr<const analytics::EventActionContext> value) const {
  return With(&EventAction::triggeringContext, std::move(value));
}
EventAction EventAction::WithStringTriggerOrigin(std::string value) const {
  return With(&EventAction::stringTriggeringContext, std::move(value));
}
EventAction EventAction::WithActionId(std::string value) const {
  return With(&EventAction::actionId, std::move(value));
}
EventAction EventAction::WithSystemType(std::string value) const {
  return With(&EventAction::systemType, std::move(value));
}
EventAction EventAction::WithModelId(std::string value) const { return With(&EventAction::modelId, std::move(value)); }
EventAction EventAction::WithInitData(std::shared_ptr<const InitData> value) const {
  return With(&EventAction::initData, std::move(value));
}
// If B came from C, A.WithOrigin(B) gives an action whose origin is B, and the origin of that is
// "Unknown". The parameter is a copy, so the caller's B still knows C.
EventAction EventAction::WithOrigin(EventAction value) const {
  value.origin_.reset();  // or each change of screen would keep all earlier actions alive
  return With(&EventAction::origin_, std::make_shared<const EventAction>(std::move(value)));
}

std::string TransitionData::ToString() const {
  return fmt::format("TransitionData: TransitionId = {}, Type = {}", transitionId, EnumName(type));
}

}  // namespace velkor::sequencer
