/*
 * Loads the lobby's card document and, where available, a second one that the first names. Lookups
 * visit both through DocumentsOf, the main document first, and skip one that is null.
 */
#include "lobby/lobby_catalogue.h"

#include "base/log/static_logger.h"
#include "config/configs_map.h"
#include "config/documents/yendra_model.h"
#include "framework/app_config.h"

#include <array>

namespace velkor::lobby {

namespace {

std::array<const BaseLobbyConfig*, 2> DocumentsOf(const LobbyCatalogue& catalogue) {
  // The pointers are borrowed from the catalogue, and either can be null.
  return {catalogue.config.get(), catalogue.cheats.get()};
}

}  // namespace

std::string LobbyBundle(const AppConfig& config) { return config.bundleRootPath + "/_menus/_lobby/share"; }

Task<LobbyCatalogue> LobbyCatalogue::CoLoad(LobbyCatalogueServices services) {
  LobbyCatalogue catalogue;
  catalogue.config =
      co_await services.Get<config::ConfigsMap>().GetYendraConfig<LobbyConfig>(config::ConfigKeys::LobbyCards);
  const std::string cheats = catalogue.config ? catalogue.config->cheatLobbyConfig : "";
  // If the main document fails to load, the id is empty and no second one is requested.
  if (!cheats.empty() && services.Get<config::YendraModel>().HasManifestItem(cheats)) {
    catalogue.cheats = co_await services.Get<config::IYendraConfigLoader>().GetYendraConfig<BaseLobbyConfig>(cheats);
  }
  co_return catalogue;
}

std::vector<LobbyCard> LobbyCatalogue::GetLobbyCardsForLobbyId(std::string_view lobbyId) const {
  std::vector<LobbyCard> cards;
  for (const BaseLobbyConfig* document : DocumentsOf(*this)) {
    const LobbyCardList* lobby = document ? document->lobbies.Find(lobbyId) : nullptr;
    if (!lobby) continue;
    for (const std::string& id : lobby->cards) {
      // Ids are resolved within the document that lists them, so a list can't use a card of the
      // other document.
      if (const LobbyCard* card = document->cards.Find(id)) {
        cards.push_back(*card);
      } else {
        QvLog::LogError("Could not find card '{}' in LobbyConfig.", id);
      }
    }
  }
  return cards;
}

const LobbyCard* LobbyCatalogue::FindGameCard(std::string_view gameName) const {
  for (const BaseLobbyConfig* document : DocumentsOf(*this)) {
    if (!document) continue;
    for (const auto& [id, card] : document->cards) {
      if (card.gameName == gameName) return &card;
    }
    // An id match in the main document still wins over a game name match in the second. The result
    // points into the document and lives only as long as it.
    if (const LobbyCard* card = document->cards.Find(gameName)) return card;
  }
  QvLog::LogError("Missing game name '{}' in Lobby Config", gameName);
  return nullptr;
}

}  // namespace velkor::lobby
