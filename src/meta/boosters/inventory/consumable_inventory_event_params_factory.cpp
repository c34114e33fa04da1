/*
 * Builds event parameters in two layers: the root factory's parameters with inventory-wide data
 * added, and on top of them the values of a single item. The common data is read from the models,
 * whereas the item's values come from the item passed in, so one that has left the inventory can
 * still be described.
 */
#include "meta/boosters/inventory/consumable_inventory_event_params_factory.h"

#include "meta/boosters/inventory/consumable_inventory_model.h"
#include "meta/boosters/store/felgan_draw_packages_meta_model.h"
#include "meta/consumables/tagged_param.h"
#include "meta/quests/quest_meta_model.h"
#include "player/unlockables_manager.h"
#include "ui/elements/params/root_event_params_factory.h"

namespace velkor::meta {

using Params = ConsumableInventoryEventParamsFactory::Params;

Params ConsumableInventoryEventParamsFactory::CreateEventParams() {
  Params params = root_.CreateEventParams();
  AddData(*params);
  return params;
}

void ConsumableInventoryEventParamsFactory::AddData(sequencer::EventParams& params) {
  // Without a campaign quest to display, the count stays as it was.
  if (const auto quest = quests_.GetQuestToDisplay(QuestType::Campaign))
    params.questCampaignRoundCount = quest->State().questCampaignRoundCount;
  params.isGachaAvailable = unlockables_.IsOptionalFeatureUnlock("Gacha");
  // The function reads the inventory through this, so the factory must still exist whenever it
  // runs.
  params.consumableInventory = std::make_shared<TaggedParam>("ConsumableInventoryParam", "Consumable", [this] {
    std::vector<TaggedParam::Member> members;
    for (const ConsumableInventoryItem& item : inventory_.GetAllItems()) {
      members.push_back({item.tags, Json::Object({{"ConsumableId", item.id},
                                                  {"ConsumableCount", item.displayedCount},
                                                  {"IsTriggered", item.isTriggered},
                                                  {"Season", item.flavor.season},
                                                  {"IsAvailable", item.IsAvailable()},
                                                  {"InventoryItemType", EnumName(item.type)}})});
    }
    return members;
  });
}

Params ConsumableInventoryEventParamsFactory::CreateItemParams(const ConsumableInventoryItem& item) {
  Params params = CreateEventParams();
  params->consumableId = item.id;
  // The displayed count leaves out amounts that are pending or belong to boosts: of 5 owned with 2
  // pending, 3 are shown.
  params->consumableCount = item.displayedCount;
  params->consumableCountDelta = item.delta;
  params->isTriggered = item.isTriggered;
  params->consumableTags = std::make_shared<sequencer::ListParam>(item.tags);
  params->name = item.flavor.name;
  params->description = item.flavor.description;
  params->prefabBundle = item.flavor.iconPrefab.bundle;
  params->prefabAsset = item.flavor.iconPrefab.asset;
  params->season = item.flavor.season;
  params->isAvailable = item.IsAvailable();
  params->type = EnumName(item.type);
  params->consumableTier = item.flavor.consumableTier;

  // No tier gives a locked item with amount 0 and an empty currency. A tier must hold at least one
  // currency, as the first is used: with 50 there, the amount is 50 and isLocked is false.
  const auto tier = packages_.GetDrawPackageCostTier(item.flavor.defaultFelganDrawPackageId);
  params->isLocked = !tier;
  params->amount = tier ? tier->currencies[0].amount : 0;
  params->currencyType = tier ? EnumName(tier->currencies[0].currencyType) : "";
  return params;
}

}  // namespace velkor::meta
