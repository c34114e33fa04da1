/*
 * Joins two config documents, how collections look and what they consist of, with the player's
 * progress as the server reports it. CoLoad fills the configs; the setters fill the progress and
 * dispatch statesChanged_. From all three the model builds the dialog action of a collection's
 * book, whose init data carries one function per collectible and one for the collection as a
 * whole. These functions hold copies, so a book shows the progress of the moment its action was
 * built.
 */
#include "meta/collections/collection_data_model.h"

#include "base/containers/collections.h"
#include "base/containers/stable_sort.h"
#include "base/exceptions.h"
#include "base/reflect/field_rules.h"
#include "config/configs_map.h"
#include "framework/config_manager.h"
#include "framework/event_manager.h"
#include "sequencer/init_data.h"
#include "sequencer/params/event_params.h"

namespace velkor::meta {

using sequencer::EventAction;
using sequencer::EventParams;

void Describe(Fields& f, CollectionConfig& c) {
  f("CollectionId", c.collectionId)("Name", c.name)("CharacterName", c.characterName)("LayoutId", c.layoutId);
  f("Story", c.story)("Prompt", c.prompt)("Prefab", c.prefab)("LobbyPrefab", c.lobbyPrefab);
}

void Describe(Fields& f, CollectibleConfig& c) {
  f("CollectibleId", c.collectibleId)("Name", c.name)("Prefab", c.prefab)("SortOrder", c.sortOrder)("Rarity", c.rarity);
}

void Describe(Fields& f, CollectionsClientConfig& c) {
  f("Collections", c.collections, Names<"collection", "CollectionId">);
  f("Collectibles", c.collectibles, Names<"collectible", "CollectibleId">);
}

// An award amount has the rule NotNegative, and the ids are checked as names of their kinds.
void Describe(Fields& f, CollectionMappingConfig::Collection& c) {
  f("Collectibles", c.collectibles, Names<"collectible">)("Gachas", c.gachas, Names<"draw">);
  f("ConsumableId", c.consumableId, Names<"consumable">)("AwardAmount", c.awardAmount, NotNegative);
}

void Describe(Fields& f, CollectionMappingConfig& c) { f("Collections", c.collections, Names<"collection">); }

CollectionDataModel::CollectionDataModel(config::ConfigsMap& configs, ConfigManager& app, EventManager& events)
    : configs_(configs), isAvailable_(app.Config().edition.hasCollections) {
  // Only the progress belongs to the player, so the configs survive a reset.
  reset_ = events.resetPlayerStateSignal.AddListener([this] { states_ = {}; });
}

// Each document is taken on its own, and one that doesn't arrive leaves its old value in place.
// Without the edition's support both stay empty, so HasCollection is false for every id.
Task<> CollectionDataModel::CoLoad() {
  if (!isAvailable_) co_return;
  if (const auto looks =
          co_await configs_.GetYendraConfig<CollectionsClientConfig>(config::ConfigKeys::CollectionsClientData))
    looks_ = *looks;
  if (const auto mapping =
          co_await configs_.GetYendraConfig<CollectionMappingConfig>(config::ConfigKeys::CollectionMapping))
    mapping_ = *mapping;
}

// Needs both documents: a look without a mapping has no collectibles to show, and a mapping
// without a look has no book.
bool CollectionDataModel::HasCollection(std::string_view id) const {
  return FindBy(looks_.collections, id, &CollectionConfig::collectionId) && mapping_.collections.Contains(id);
}

const CollectionConfig& CollectionDataModel::GetCollectionConfig(std::string_view id) const {
  if (const auto* collection = FindBy(looks_.collections, id, &CollectionConfig::collectionId)) return *collection;
  throw ConfigException(fmt::format("There is no collection '{}'.", id));
}

const CollectionMappingConfig::Collection& CollectionDataModel::GetMapping(std::string_view id) const {
  if (const auto* collection = mapping_.collections.Find(id)) return *collection;
  throw ConfigException(fmt::format("The collection '{}' has no mapping.", id));
}

std::vector<CollectibleConfig> CollectionDataModel::GetCollectiblesInCollection(std::string_view id) const {
  std::vector<CollectibleConfig> collectibles;
  for (const std::string& collectibleId : GetMapping(id).collectibles) {
    // A mapped collectible without a look is left out, so the result can be shorter than the
    // mapping.
    if (const auto* config = FindBy(looks_.collectibles, collectibleId, &CollectibleConfig::collectibleId))
      collectibles.push_back(*config);
  }
  // Stable, so collectibles with an equal sort order keep the order of the mapping.
  StableSortBy(collectibles, &CollectibleConfig::sortOrder);
  return collectibles;
}

// A full report is taken as it is, without the progress test of the single update. Collections it
// doesn't mention lose their state.
void CollectionDataModel::SetUpdatedCollectionStates(const network::CollectionStates& states) {
  states_ = {};
  for (const network::CollectionState& state : states.collections) states_[state.collectionId] = state;
  statesChanged_.Dispatch();
}

void CollectionDataModel::SetUpdatedCollectionState(const network::CollectionState& state) {
  // Pairs compare completions first and the number of collectibles second. With (1, 5) known, (1,
  // 4) is dropped, but (2, 0) is accepted although it has fewer collectibles, since completing a
  // collection counts for more. Equal progress is stored and dispatched again.
  const auto progress = [](const network::CollectionState& s) {
    return std::pair(s.numCompletions, s.collectibles.size());
  };
  network::CollectionState& known = states_[state.collectionId];
  if (progress(state) < progress(known)) return;  // collections only grow: it comes from a late reply
  known = state;
  statesChanged_.Dispatch();
}

// Doesn't throw for an id without a state, and adds no entry for it.
network::CollectionState CollectionDataModel::GetCollectionState(std::string_view id) const {
  const network::CollectionState* state = states_.Find(id);
  return state ? *state : network::CollectionState{std::string(id), 0, {}};
}

bool CollectionDataModel::IsAnyCollectionCompleted() const {
  return std::ranges::any_of(states_, [](const auto& entry) { return entry.second.numCompletions > 0; });
}

std::optional<EventAction> CollectionDataModel::GetCollectionBookDialogAction(std::string_view collectionId,
                                                                              bool firstOpen) {
  // Passing this test means that the lookups of config and mapping below can't throw.
  if (!HasCollection(collectionId)) return {};
  const CollectionConfig& collection = GetCollectionConfig(collectionId);
  const network::CollectionState state = GetCollectionState(collectionId);

  auto data = std::make_shared<sequencer::InitData>();
  for (int index = 0; const CollectibleConfig& collectible : GetCollectiblesInCollection(collectionId)) {
    const bool isOwned =
        FindBy(state.collectibles, collectible.collectibleId, &network::CollectibleState::collectibleId);
    // The place is fixed when the function is created and counts from 0 after sorting: sort orders
    // 10, 20, 20 become the indices 0, 1, 2.
    data->buildables.emplace_back([collectible, isOwned, place = index++](EventParams& params) {
      params.index = place;
      params.collectibleKey = collectible.collectibleId;
      params.collectibleName = collectible.name;
      params.collectibleOwned = isOwned;
      params.collectibleSortOrder = collectible.sortOrder;
      params.collectibleRarity = collectible.rarity;
      // Without a prefab the two asset parameters keep whatever they had.
      if (!collectible.prefab) return;
      params.prefabBundle = collectible.prefab->bundle;
      params.prefabAsset = collectible.prefab->asset;
    });
  }
  // Built after the loop because the total is the number of buildables, which counts only
  // collectibles that have a look.
  data->baseData = [collection, state, total = static_cast<int>(data->buildables.size())](EventParams& params) {
    params.collectionId = collection.collectionId;
    params.collectionName = collection.name;
    params.collectionCharacterName = collection.characterName;
    params.collectionStory = collection.story;
    params.collectionPrompt = collection.prompt;
    params.collectionNumCompletions = state.numCompletions;
    params.amount = state.prize;
    params.collectiblesNumOwned = static_cast<int>(state.collectibles.size());
    params.collectiblesNumTotal = total;
  };

  EventAction action(sequencer::EventActionSystem::Dialog, "LunetDialog", collection.layoutId);
  action.bindingModules = {"collectionbook"};
  action.initData = std::move(data);
  action.actionParams["Collection"] = collection.collectionId;
  action.actionParams["FirstOpen"] = firstOpen;
  return action;
}

EventAction CollectionDataModel::GetScrollableCollectionBookDialogAction(
    int index, const std::vector<std::string>& collectionIds) {
  // An index outside the list, negative ones included, makes at() throw; an id without a config
  // throws a ConfigException.
  const std::string& id = GetCollectionConfig(collectionIds.at(index)).collectionId;
  // A collection that has a config but no mapping yields a default action, which still gets the
  // scroll parameters.
  EventAction action = GetCollectionBookDialogAction(id, false).value_or(EventAction());
  // CollectionBookController reads these two back when the book opens, so their names and types
  // must agree with it. The index refers to the whole list, including ids that have no book.
  action.actionParams["ScrollList"] = Write(collectionIds);
  action.actionParams["ScrollIndex"] = index;
  return action;
}

}  // namespace velkor::meta
