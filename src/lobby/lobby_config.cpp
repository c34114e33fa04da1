#include "lobby/lobby_config.h"

namespace velkor::lobby {

std::vector<LobbyCard> LobbyConfig::GetLobbyCardsByName(std::string_view name) const {
  std::vector<LobbyCard> shown;
  for (const std::string& id : lobbies.At(name).cards) shown.push_back(cards.At(id));
  return shown;
}

void Describe(Fields& f, LobbyConfig& c) {
  Describe(f, static_cast<BaseLobbyConfig&>(c));
  f("LobbyPrefab", c.lobbyPrefab)("Music", c.music)("CheatLobbyConfig", c.cheatLobbyConfig);
}

}  // namespace velkor::lobby
