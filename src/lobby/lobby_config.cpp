/*
 * Maps the document's keys to the members of LobbyConfig, after those of its base.
 */
#include "lobby/lobby_config.h"

namespace velkor::lobby {

void Describe(Fields& f, LobbyConfig& c) {
  Describe(f, static_cast<BaseLobbyConfig&>(c));
  f("LobbyPrefab", c.lobbyPrefab)("Music", c.music)("CheatLobbyConfig", c.cheatLobbyConfig);
  f("CardsBundle", c.cardsBundle);
}

}  // namespace velkor::lobby
