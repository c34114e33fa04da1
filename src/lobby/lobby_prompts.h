#pragma once

#include "base/async/task.h"
#include "base/reflect/inject.h"
#include "sequencer/routing/event_action.h"

namespace velkor::lobby {

/// What a lobby offers once it has opened: the punch card, unread messages, or else campaigns. It ends with the caller.
Task<> CoShowLobbyPrompts(Services& services, sequencer::EventAction lobbyAction, bool isStartupToLobby);
/// The same for the card-slider lobby: the punch card after a start, then campaigns.
Task<> CoShowSliderLobbyPrompts(Services& services, bool isHome, bool isGames, bool isStartupToLobby);

}  // namespace velkor::lobby
