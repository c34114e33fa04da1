#pragma once

#include "base/async/signal.h"
#include "base/reflect/inject.h"
#include "config/asset_data.h"
#include "framework/i_loadable.h"
#include "meta/forward.h"
#include "network/models/inventory.h"
#include "platform/platform_hooks.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::meta {

struct CollectionConfig {
  std::string collectionId;
  std::string name, characterName, story, prompt;  // text keys
  std::string layoutId;                            // the dialog of its book
  std::optional<config::AssetData> prefab, lobbyPrefab;
};

struct CollectibleConfig {
  std::string collectibleId, name;
  std::optional<config::AssetData> prefab;
  int sortOrder = 0, rarity = 0;
};

/// The document "CollectionsClientData": how collections look.
struct CollectionsClientConfig {
  std::vector<CollectionConfig> collections;
  std::vector<CollectibleConfig> collectibles;
};
void Describe(Fields& f, CollectionsClientConfig& c);

/// The document "CollectionsCollectiblesMapping": what they consist of.
struct CollectionMappingConfig {
  struct Collection {
    std::vector<std::string> collectibles;
    std::vector<std::string> gachas;  // the capsule draws that award them
    std::string consumableId;         // that completing it awards; may be empty
    int awardAmount = 0;
  };
  OrderedMap<std::string, Collection> collections;
};
void Describe(Fields& f, CollectionMappingConfig& c);

/// The collections, and how much of them the player has. Getters throw a `ConfigException` for an unknown collection.
class CollectionDataModel final : public platform::ICollectionBookActions, public ILoadable {
 public:
  INJECT(CollectionDataModel(config::ConfigsMap& configs, ConfigManager& app, EventManager& events));

  /// Only the partner's edition has collections.
  bool IsAvailable() const { return isAvailable_; }
  Task<> CoLoad() override;

  const std::vector<CollectionConfig>& GetAllCollections() const { return looks_.collections; }
  bool HasCollection(std::string_view id) const;
  const CollectionConfig& GetCollectionConfig(std::string_view id) const;
  const CollectionMappingConfig::Collection& GetMapping(std::string_view id) const;
  /// By their sort order.
  std::vector<CollectibleConfig> GetCollectiblesInCollection(std::string_view id) const;

  /// Replaces the state of every collection.
  void SetUpdatedCollectionStates(const network::CollectionStates& states);
  void SetUpdatedCollectionState(const network::CollectionState& state);
  /// An empty one where the server has reported none.
  network::CollectionState GetCollectionState(std::string_view id) const;
  bool IsAnyCollectionCompleted() const;
  ReadOnlySignal<>& StatesChanged() { return statesChanged_; }

  /// The book's element gets the collection as its base data, and a buildable for each collectible.
  std::optional<sequencer::EventAction> GetCollectionBookDialogAction(std::string_view collectionId,
                                                                      bool firstOpen) override;
  sequencer::EventAction GetScrollableCollectionBookDialogAction(int index,
                                                                 const std::vector<std::string>& collectionIds);

 private:
  config::ConfigsMap& configs_;
  bool isAvailable_;
  CollectionsClientConfig looks_;
  CollectionMappingConfig mapping_;
  OrderedMap<std::string, network::CollectionState> states_;
  Signal<> statesChanged_;
  Subscription reset_;
};

}  // namespace velkor::meta
