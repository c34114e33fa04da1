#pragma once

#include "lobby/base_lobby_config.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::lobby {

/// The document "LobbyCards", of the card-slider lobby.
struct LobbyConfig : BaseLobbyConfig {
  std::optional<config::AssetData> lobbyPrefab, music;
  std::string cheatLobbyConfig;  // the id of a document whose cards follow these, where the manifest has it

  /// In the order in which they are shown. Throws `std::out_of_range` for an unknown lobby or card.
  std::vector<LobbyCard> GetLobbyCardsByName(std::string_view name) const;
};
void Describe(Fields& f, LobbyConfig& c);

}  // namespace velkor::lobby
