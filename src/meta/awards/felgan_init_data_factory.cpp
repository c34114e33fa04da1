/*
 * Turns an award item into the data of a dialog with one page after another. CreateInitData picks
 * the first kind of page; from there AddContainerPages and AddItemsPages call each other through
 * inner and following items, depth first, and append to the same dialog. The pages carry overlays,
 * functions that write the item's values into EventParams when they are called. A missing config
 * id or collectible throws and so ends the whole dialog; the award displayer catches that.
 */
#include "meta/awards/felgan_init_data_factory.h"

#include "base/containers/collections.h"
#include "base/exceptions.h"
#include "framework/prefs/player_prefs.h"
#include "meta/awards/composite_dialogs_model.h"
#include "meta/collections/collection_data_model.h"
#include "network/i_consumables.h"
#include "sequencer/params/event_params.h"

namespace velkor::meta {

using network::AwardItemInfo;
using sequencer::EventParams;
using sequencer::InitData;

namespace {

void AddPage(InitData& dialog, const std::string& configId, InitData page) {
  // The id comes from the number of pages so far, so pages are named Page1, Page2 and so on in the
  // order they are added.
  const std::string id = fmt::format("Page{}", dialog.pages.size() + 1);
  dialog.pages.push_back(sequencer::ExternalElement::Create(configId, id, std::make_shared<InitData>(std::move(page))));
}

// Sums the chips found inside the items that follow this one. Two followers holding 500 and 200
// chips give 700; a follower that is itself chips isn't counted, because only its inner items are
// read.
Decimal ChipsAfter(const AwardItemInfo& item) {
  Decimal chips;
  for (const AwardItemInfo& next : item.nextItems) {
    for (const AwardItemInfo& inner : next.items) {
      if (inner.type == AwardItemInfo::kCurrency && inner.subtype == "Chips") chips += inner.amount;
    }
  }
  return chips;
}

}  // namespace

FirstCollectible GetFirstCollectible(const PlayerPrefs& prefs) {
  return static_cast<FirstCollectible>(
      prefs.GetInt(PlayerPrefsKey::firstTimeGetCollectible, static_cast<int>(FirstCollectible::NotYet)));
}

InitData FelganInitDataFactory::CreateInitData(ui::AwardDialogType type, const std::string& sourceType,
                                               const AwardItemInfo& item) const {
  InitData dialog{.baseData = CreateOverlay(sourceType, item)};
  // An item with nothing inside is shown as a list of one, and otherwise as a container.
  item.items.empty() ? AddItemsPages(dialog, type, sourceType, {&item, 1})
                     : AddContainerPages(dialog, type, sourceType, {&item, 1});
  return dialog;
}

void FelganInitDataFactory::AddContainerPages(InitData& dialog, ui::AwardDialogType type, const Source& source,
                                              Items items) const {
  for (const AwardItemInfo& item : items) {
    // The skip leaves out everything inside the container as well. It also ends the recursion: a
    // plain item has no inner items, none_of is true for an empty list, and so it gets no
    // container page.
    if (item.type == "Hidden" ||
        std::ranges::none_of(item.items, [](const AwardItemInfo& inner) { return inner.amount > 0; }))
      continue;
    AddPage(dialog, dialogs_.GetAwardContainerConfigId(type), {.baseData = CreateOverlay(source, item)});
    // The source is passed on only to the container's own page; the pages of its contents get an
    // empty one.
    AddItemsPages(dialog, type, {}, item.items);
    // Runs over the same items again, now for those that are containers themselves, so their pages
    // follow the page that lists them.
    AddContainerPages(dialog, type, {}, item.items);
  }
}

void FelganInitDataFactory::AddItemsPages(InitData& dialog, ui::AwardDialogType type, const Source& source,
                                          Items items) const {
  // Needs at least one item because of front(). The callers ensure it with a list of one, or with
  // a container that has passed the test for a positive amount.
  InitData page{.baseData = CreateOverlay(source, items.front())};
  // Wraps the first item's overlay and adds the size of the list. The old function is moved into
  // the new one before the assignment replaces it.
  page.baseData = [base = std::move(page.baseData), count = static_cast<int>(items.size())](EventParams& params) {
    base(params);
    params.count = count;
  };
  for (int index = 0; const AwardItemInfo& item : items)
    page.buildables.push_back(CreateOverlay(source, item, index++));
  AddPage(dialog, dialogs_.GetAwardItemsConfigId(type, items), std::move(page));
  // What follows an item comes after the page that shows it, in the order of the list.
  for (const AwardItemInfo& item : items) AddContainerPages(dialog, type, source, item.nextItems);
}

InitData::Overlay FelganInitDataFactory::CreateOverlay(const Source& source, const AwardItemInfo& item,
                                                       std::optional<int> buildableIndex) const {
  if (EventParams trial; item.collection) AddCollection(trial, item);  // a wrong id fails here, not in a page

  const bool wasFirst = GetFirstCollectible(prefs_) == FirstCollectible::Showing;
  // The overlay keeps a copy of the item, so it can run after the award is gone, but it uses
  // `this`, so the factory must outlive it.
  return [this, source, item, buildableIndex, wasFirst](EventParams& params) {
    params.awardSourceType = source;
    params.awardItemId = item.id;
    params.awardItemType = item.type;
    params.awardItemSubtype = item.subtype;
    params.awardItemAmount = item.amount;
    params.awardItemRarity = item.rarity;
    params.awardItemStatus = item.status;
    params.awardIndex = buildableIndex.value_or(0);
    params.chips = ChipsAfter(item);
    // An indexed overlay reads the first-collectible state when it runs, so it sees an update made
    // after the dialog was built. The overlays of dialogs and pages keep the state from their
    // creation.
    if (item.collection) {
      AddCollection(params, item);
      params.playerFirstCollectible =
          buildableIndex ? GetFirstCollectible(prefs_) == FirstCollectible::Showing : wasFirst;
    }
    if (item.type != AwardItemInfo::kConsumable) return;
    // If no flavor matches, the three fields keep what they held before.
    if (const auto flavor = consumables_.FindFlavorOfAward(item.id)) {
      params.collectibleName = flavor->name;
      params.collectionPrefabBundle = flavor->imageBundle;
      params.collectionPrefabAsset = flavor->imageAsset;
    }
  };
}

void FelganInitDataFactory::AddCollection(EventParams& params, const AwardItemInfo& item) const {
  const std::string& id = item.collection->collectionId;
  const std::vector<CollectibleConfig> collectibles = collections_.GetCollectiblesInCollection(id);
  // Points into the local vector above, so it mustn't be kept beyond this call.
  const CollectibleConfig* collectible = FindBy(collectibles, item.id, &CollectibleConfig::collectibleId);
  if (!collectible)
    throw ConfigException(fmt::format("Could not find Collectible '{}' in Collection '{}'.", item.id, id));

  params.gachas = std::make_shared<sequencer::ListParam>(collections_.GetMapping(id).gachas);
  params.collectionId = id;
  params.collectionNumCompletions = item.collection->numCompletions;
  params.collectionCompletionCount = static_cast<int>(collectibles.size());
  // For a completed collection of 10 the count is 10, whatever the award lists; otherwise it is
  // the number of collectibles in the award.
  params.collectionCount = item.status == "CollectionComplete" ? params.collectionCompletionCount
                                                               : static_cast<int>(item.collection->collectibles.size());
  // A new collectible raised the count by one, so 10 gives 9 here. A duplicate changed nothing,
  // and both counts are equal.
  params.collectionPreviousCount = params.collectionCount - (item.status == "Duplicate" ? 0 : 1);
  params.collectibleName = collectible->name;
  if (collectible->prefab) {
    params.prefabBundle = collectible->prefab->bundle;
    params.prefabAsset = collectible->prefab->asset;
  }
  const CollectionConfig& collection = collections_.GetCollectionConfig(id);
  params.collectionName = collection.name;
  if (collection.prefab) {
    params.collectionPrefabBundle = collection.prefab->bundle;
    params.collectionPrefabAsset = collection.prefab->asset;
  }
}

}  // namespace velkor::meta
