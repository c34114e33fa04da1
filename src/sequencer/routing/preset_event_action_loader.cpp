/*
 * Keeps the configured presets by id and turns them, or actions that refer to them, into event
 * actions. Resolve looks up a preset and Create builds its action, calling Resolve again when that
 * names another preset. Both pass along one list of the ids visited, which ends circular
 * references. The public methods start each request with an empty list.
 */
#include "sequencer/routing/preset_event_action_loader.h"

#include "base/containers/collections.h"
#include "base/log/log.h"
#include "config/configs_map.h"

namespace velkor::sequencer {

void Describe(Fields& f, EventActionPresetConfig& c) { f("PresetId", c.presetId)("Action", c.action); }
void Describe(Fields& f, EventActionPresetConfigs& c) { f("Presets", c.presets); }

Task<> PresetEventActionLoader::CoLoad() {
  const auto document =
      co_await configs_.GetYendraConfig<EventActionPresetConfigs>(config::ConfigKeys::EventActionPresets);
  // Without a document the presets loaded earlier stay in force.
  if (!document) co_return;
  presets_.Clear();
  for (const EventActionPresetConfig& preset : document->presets) {
    if (HasPreset(preset.presetId)) {
      log_.Error("EventActionPresets has the preset '{}' twice; the presets after it are ignored.", preset.presetId);
      co_return;
    }
    presets_[preset.presetId] = preset.action;
  }
}

EventAction PresetEventActionLoader::GetActionFromPreset(std::string_view presetId) const {
  std::vector<std::string_view> resolving;
  return Resolve(presetId, resolving);
}

EventAction PresetEventActionLoader::CreateEventAction(const EventActionConfig& config) const {
  std::vector<std::string_view> resolving;
  return Create(config, resolving);
}

EventAction PresetEventActionLoader::Resolve(std::string_view presetId,
                                             std::vector<std::string_view>& resolving) const {
  const EventActionConfig* config = presets_.Find(presetId);
  if (!config) throw ConfigException(fmt::format("No action associate with this preset: {}", presetId));
  // Fails for an id already on the list. If A names B and B names A, the second visit to A returns
  // a default action, to which B and then A still apply their own action and model ids.
  if (AddDistinct(resolving, presetId)) return Create(*config, resolving);
  log_.Error("The preset '{}' refers to itself.", presetId);
  return {};
}

EventAction PresetEventActionLoader::Create(const EventActionConfig& config,
                                            std::vector<std::string_view>& resolving) const {
  if (!config.preset.empty()) {
    try {
      EventAction action = Resolve(config.preset, resolving);
      if (!config.actionId.empty()) action.actionId = config.actionId;
      if (!config.modelId.empty()) action.modelId = config.modelId;
      return action;
    } catch (const ConfigException&) {
      // Falls through, so the configuration's own system and texts are used as if it named no
      // preset.
      log_.Error("Unknown eventaction preset: {}", config.preset);
    }
  }
  // Throws when there is no preset "None". If that preset has neither preset nor system itself,
  // the list of visited ids stops the recursion.
  if (config.system.empty()) return Resolve(EnumName(EventActionPreset::None), resolving);
  if (ParseEnum<EventActionSystem>(config.system)) return EventAction(config);

  log_.Error("Failed to parse System '{}'.", config.system);
  // Only the system is replaced; the type, ids and parameters are kept, and the constructor can't
  // throw for the name "None".
  EventActionConfig withoutSystem = config;
  withoutSystem.system = EnumName(EventActionSystem::None);
  return EventAction(withoutSystem);
}

}  // namespace velkor::sequencer
