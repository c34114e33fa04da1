#include "sequencer/routing/preset_event_action_loader.h"

#include "base/exceptions.h"
#include "config/configs_map.h"

#include <vector>

namespace velkor::sequencer {
namespace {

struct Preset {
  std::string presetId;
  EventActionConfig action;
};
void Describe(Fields& f, Preset& p) { f("PresetId", p.presetId)("Action", p.action); }

struct EventActionPresetConfigs {
  std::vector<Preset> presets;
};
void Describe(Fields& f, EventActionPresetConfigs& c) { f("Presets", c.presets); }

}  // namespace

Task<> PresetEventActionLoader::CoLoad() {
  const auto document =
      co_await configs_.GetYendraConfig<EventActionPresetConfigs>(config::ConfigKeys::EventActionPresets);
  if (!document) co_return;
  presets_ = {};
  for (const Preset& preset : document->presets) presets_[preset.presetId] = preset.action;
}

EventAction PresetEventActionLoader::GetActionFromPreset(std::string_view presetId) const {
  const EventActionConfig* config = presets_.Find(presetId);
  if (!config) throw ConfigException(fmt::format("No action associate with this preset: {}", presetId));
  return EventAction(*config);
}

}  // namespace velkor::sequencer
