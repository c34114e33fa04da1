#pragma once

#include "lobby/base_lobby_config.h"

#include <optional>
#include <string>

namespace velkor::lobby {

/// The document "LobbyCards", of the card-slider lobby.
struct LobbyConfig : BaseLobbyConfig {
  std::optional<config::AssetData> lobbyPrefab, music;
  std::string cheatLobbyConfig;  // the id of a document whose cards follow these, where the manifest has it
  std::string cardsBundle;       // nothing reads it
};
void Describe(Fields& f, LobbyConfig& c);

}  // namespace velkor::lobby
