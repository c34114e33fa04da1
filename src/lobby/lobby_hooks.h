#pragma once

#include "base/async/signal.h"
#include "base/json/json.h"
#include "config/asset_data.h"
#include "config/lobby_widget_config.h"
#include "engine/scene/game_object.h"
#include "sequencer/routing/event_action.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::lobby {

// What the lobby needs of other features. The default bodies are a lobby without that feature.

/// The bundles that count as part of every game's download.
class IGameDownloadBundles {
 public:
  virtual ~IGameDownloadBundles() = default;
  virtual const std::vector<std::string>& GetGameDownloadBundles() const = 0;
};

class ILobbyConditions {
 public:
  virtual ~ILobbyConditions() = default;
  virtual bool IsContextValid(const Json& /*conditionSet*/) { return true; }
};

/// What the lobby shows of a collection.
struct LobbyCollection {
  struct ConsumableAward {
    std::string consumableId, name, description;
    int awardAmount = 0, count = 0;
    config::AssetData iconPrefab;
    std::vector<std::string> tags;
  };

  std::string collectionId, name, characterName, layoutId, story, prompt;
  config::AssetData prefab, lobbyPrefab;
  int numCompletions = 0, numOwned = 0, numTotal = 0;
  std::optional<ConsumableAward> consumableAward;
};

class ILobbyCollections {
 public:
  virtual ~ILobbyCollections() = default;
  virtual TaskHandle GetCollectionsState() { return {}; }
  /// Calls the listener whenever the player's finds may have changed.
  virtual Subscription WatchStates(std::function<void()> /*listener*/) { return {}; }
  /// Null for an unknown id.
  virtual std::shared_ptr<const LobbyCollection> FindCollection(std::string_view /*id*/) { return nullptr; }
  virtual sequencer::EventAction GetScrollableCollectionBookDialogAction(int /*index*/,
                                                                         const std::vector<std::string>& /*ids*/) {
    return {};
  }
};

class ILobbyJackpots {
 public:
  virtual ~ILobbyJackpots() = default;
  virtual void ProgressiveDisplayUpdate() {}
  virtual std::optional<std::string> GetProgressiveIdForVelkorGame(std::string_view /*gameId*/) { return {}; }
  /// One new object for each of the game's pools.
  virtual Task<std::vector<Ref<GameObject>>> CoGetLobbyWidgets(std::string /*gameId*/) { co_return {}; }
};

class ILobbyInbox {
 public:
  virtual ~ILobbyInbox() = default;
  virtual TaskHandle GetServerMessages() { return {}; }
  virtual bool HasUnreadServerMessages() const { return false; }
};

class ILobbyPunchCards {
 public:
  virtual ~ILobbyPunchCards() = default;
  /// Today's punch is available, or an award is unclaimed.
  virtual bool HasSomethingToShow() const { return false; }
  /// A day has begun since the program's start, and its card hasn't been offered.
  virtual bool HasNewCard() const { return false; }
  virtual bool TryShowPellaqDialog() { return false; }
  virtual bool IsShowing() const { return false; }
};

class ILobbyPurchaseBonus {
 public:
  virtual ~ILobbyPurchaseBonus() = default;
  virtual TaskHandle GetPurchaseBonusState() { return {}; }
};

}  // namespace velkor::lobby
