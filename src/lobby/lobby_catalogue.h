#pragma once

#include "base/async/task.h"
#include "base/reflect/inject.h"
#include "lobby/forward.h"
#include "lobby/lobby_config.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::lobby {

using LobbyCatalogueServices = Uses<config::ConfigsMap, config::IYendraConfigLoader, config::YendraModel>;

/// The bundle of the lobbies' own templates and sounds.
std::string LobbyBundle(const AppConfig& config);

/// The document "LobbyCards", followed by the developers' cards where the manifest has its "CheatLobbyConfig".
struct LobbyCatalogue {
  /// Either document is null when it can't be loaded.
  static Task<LobbyCatalogue> CoLoad(LobbyCatalogueServices services);

  /// Empty for an unknown lobby. Unknown cards are logged and left out.
  std::vector<LobbyCard> GetLobbyCardsForLobbyId(std::string_view lobbyId) const;
  /// The first card of that game, or else the card with that id. Null, and an error in the log, when there is none.
  const LobbyCard* FindGameCard(std::string_view gameName) const;

  std::shared_ptr<const LobbyConfig> config;
  std::shared_ptr<const BaseLobbyConfig> cheats;
};

}  // namespace velkor::lobby
