#pragma once

#include "base/async/task.h"
#include "base/reflect/inject.h"
#include "sequencer/routing/event_action.h"

namespace velkor::lobby {

/// For tests that aren't about them: a lobby without its prompts.
struct LobbyPromptSettings {
  bool areShown = true;
};

/// What a lobby offers once it has opened: the punch card, unread messages, or else campaigns; later, new punch cards.
/// It ends with the caller.
Task<> CoShowLobbyPrompts(Services& services, sequencer::EventAction lobbyAction, bool isStartupToLobby);
/// The same for the card-slider lobby: the punch card after a start, then campaigns.
Task<> CoShowSliderLobbyPrompts(Services& services, bool isHome, bool isGames, bool isStartupToLobby);
/// Greets players who come back on another day to a lobby that has stayed open. It ends with the caller.
Task<> CoOfferNewPunchCards(Services& services);

}  // namespace velkor::lobby
