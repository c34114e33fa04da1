#pragma once

#include "base/async/task.h"
#include "base/reflect/inject.h"
#include "sequencer/routing/preset_event_action_loader.h"

namespace velkor::lobby {

/// Whether an action leads where that preset does; action ids aren't compared.
bool MatchesPreset(const sequencer::PresetEventActionLoader& presets, sequencer::EventActionPreset preset,
                   const sequencer::EventAction& action);

/// What a lobby offers once it has opened: the punch card, unread messages, or else campaigns. It ends with the caller.
Task<> CoShowLobbyPrompts(Services& services, sequencer::EventAction lobbyAction, bool isStartupToLobby);
/// The same for the card-slider lobby: the punch card after a start, then campaigns.
Task<> CoShowSliderLobbyPrompts(Services& services, bool isHome, bool isGames, bool isStartupToLobby);

}  // namespace velkor::lobby
