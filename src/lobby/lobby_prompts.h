#pragma once

#include "base/async/task.h"
#include "base/reflect/inject.h"
#include "lobby/forward.h"
#include "sequencer/routing/event_action.h"

namespace velkor::lobby {

struct LobbyPromptSettings;

using LobbyPromptsServices =
    Uses<ui::ClientConfigLoader, CoroutineRunner, platform::DeeplinkManager, sequencer::IActionRouter,
         social::ICrossPromoController, ui::IDialogQueueManager, social::InboxApiController, social::InboxMetaModel,
         ui::ISlotsTutorialManager, sequencer::ITessivarController, LobbyPromptSettings, meta::PellaqController,
         PlayerPrefs, sequencer::PresetEventActionLoader>;

/// For tests that aren't about them: a lobby without its prompts.
struct LobbyPromptSettings {
  bool areShown = true;
};

/// What a lobby offers once it has opened: the punch card, unread messages, or else campaigns; later, new punch cards.
/// It ends with the caller.
Task<> CoShowLobbyPrompts(LobbyPromptsServices services, sequencer::EventAction lobbyAction, bool isStartupToLobby);
/// The same for the card-slider lobby: the punch card after a start, then campaigns.
Task<> CoShowSliderLobbyPrompts(LobbyPromptsServices services, bool isHome, bool isGames, bool isStartupToLobby);
/// Greets players who come back on another day to a lobby that has stayed open. It ends with the caller.
Task<> CoOfferNewPunchCards(LobbyPromptsServices services);

}  // namespace velkor::lobby
