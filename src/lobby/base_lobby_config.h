#pragma once

#include "config/asset_data.h"
#include "sequencer/routing/event_action.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace velkor::lobby {

enum class CardAvailability : int32_t { AVAILABLE, NEW, COMING_SOON, FEATURED, HIDDEN };
ENUM_NAMES(CardAvailability, AVAILABLE, NEW, COMING_SOON, FEATURED, HIDDEN)

struct LobbyCard {
  std::string id, gameName, titleText;
  CardAvailability availability = CardAvailability::AVAILABLE;
  std::optional<config::AssetData> prefab, tapSound;
  std::string cardBundle, path, foreground, background, shaderName;  // the card's art
  bool hasCardSnipe = false;
  std::optional<sequencer::EventActionConfig> action;

  std::string ToString() const { return "LobbyCard: Id = " + id; }
};
void Describe(Fields& f, LobbyCard& c);

struct LobbyCardList {
  std::vector<std::string> cards;  // ids, in the order in which they are shown
};
void Describe(Fields& f, LobbyCardList& c);

/// The catalogue of cards, and the named lobbies that show them.
struct BaseLobbyConfig {
  OrderedMap<std::string, LobbyCardList> lobbies;
  OrderedMap<std::string, LobbyCard> cards;
};
void Describe(Fields& f, BaseLobbyConfig& c);

}  // namespace velkor::lobby
