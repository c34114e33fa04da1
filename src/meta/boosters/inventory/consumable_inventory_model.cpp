#include "meta/boosters/inventory/consumable_inventory_model.h"

#include "base/containers/collections.h"
#include "base/containers/stable_sort.h"
#include "meta/consumables/model/pending_consumables.h"
#include "meta/consumables/model/quessa_boosts_model.h"

#include <fmt/format.h>

namespace velkor::meta {

namespace {

using Item = ConsumableInventoryItem;

Item MakePseudoEntry(ConsumableInventoryItemType type) {
  Item item;
  item.id = EnumName(type);
  item.type = type;
  return item;
}

}  // namespace

std::vector<Item> ConsumableInventoryModel::BuildItems() const {
  std::vector<std::string> ids;
  for (const auto& [id, state] : consumables_.Countables().GetAll()) ids.push_back(id);
  AddRangeDistinct(ids, flavors_.GetAllConsumableIds());
  for (const Item& shown : items_) {
    if (shown.type == ConsumableInventoryItemType::Default) AddDistinct(ids, shown.id);
  }

  std::vector<Item> items;
  const std::vector<Boost> boosts = boosts_.GetBoosts();
  for (const std::string& id : ids) {
    Item& item = items.emplace_back(Item{consumables_.GetConsumable(id)});
    item.displayedCount = item.count - pending_.GetPendingAmount(id);
    for (const Boost& boost : boosts) {
      if (boost.consumableId == id) item.displayedCount -= boost.consumableCountDelta;
    }
  }
  StableSortBy(items, [](const Item& item) { return std::pair(-item.count, item.flavor.name); });
  return items;
}

ConsumableInventoryChanges ConsumableInventoryModel::Update() {
  ConsumableInventoryChanges changes;
  std::vector<Item> items{MakePseudoEntry(ConsumableInventoryItemType::Header)};
  for (const Item& item : BuildItems()) {
    const Item* old = FindBy(items_, item.id, &Item::id);
    if (item.IsAvailable()) items.push_back(item);
    if (old) {
      if (item.isTriggered != old->isTriggered)
        (item.isTriggered ? changes.triggered : changes.untriggered).push_back(item);
      if (item.isTriggered != old->isTriggered || item.displayedCount != old->displayedCount)
        changes.updated.push_back(item);
      if (!item.IsAvailable()) changes.removed.push_back(*old);
    } else if (item.IsAvailable()) {
      changes.added.push_back(item);
      if (item.isTriggered) changes.recoverTriggered.push_back(item);
    }
    if (item.IsPaused() != (old && old->IsPaused()))
      (item.IsPaused() ? changes.paused : changes.resumed).push_back(item);
  }
  items.push_back(MakePseudoEntry(ConsumableInventoryItemType::Footer));
  items_ = std::move(items);
  return changes;
}

const Item& ConsumableInventoryModel::GetItem(std::string_view consumableId) const {
  if (const Item* item = FindBy(items_, consumableId, &Item::id)) return *item;
  throw std::invalid_argument(fmt::format("Could not find inventory item with consumable id '{}'.", consumableId));
}

}  // namespace velkor::meta
