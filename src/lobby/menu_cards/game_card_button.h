#pragma once

#include "base/async/task.h"
#include "base/reflect/inject.h"
#include "engine/scene/ref.h"
#include "lobby/forward.h"
#include "lobby/lobby_catalogue.h"

#include <string>

namespace velkor::lobby {

using GameCardButtonServices = Uses<LobbyCatalogueServices>;

/// Makes a card outside the lobby, such as one in a dialog, show that game's card of the document "LobbyCards". False
/// when there is none.
Task<bool> CoInitGameCard(GameCardButtonServices services, Ref<GameObject> card, std::string gameName);
/// From now on a tap on that card downloads its game, or closes the current dialog and opens the game.
void LaunchGameOnPress(GameObject& card);

/// "InjectGameNameLegacy" does both for the cards in an element.
void AddInjectGameNameLegacyAction(sequencer::EventSequencerActionMap& actions);

}  // namespace velkor::lobby
