#pragma once

#include "sequencer/routing/preset_event_action_loader.h"

namespace velkor::sequencer {

/// Whether an action leads where that preset does; action ids aren't compared.
inline bool MatchesPreset(const PresetEventActionLoader& presets, EventActionPreset preset, const EventAction& action) {
  return presets.HasPreset(preset) && presets.GetActionFromPreset(preset).Matches(action, false);
}

/// The lobby that lists the games, whatever the edition calls its document.
inline bool IsGamesLobby(const PresetEventActionLoader& presets, const EventAction& action) {
  return action.systemType == "GamesLobby" || MatchesPreset(presets, EventActionPreset::Games, action);
}

}  // namespace velkor::sequencer
