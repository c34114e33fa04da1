#include "meta/boosters/inventory/consumable_inventory_model.h"

#include "base/containers/collections.h"
#include "base/containers/stable_sort.h"
#include "meta/consumables/model/pending_consumables.h"
#include "meta/consumables/model/quessa_boosts_model.h"

#include <fmt/format.h>

#include <unordered_map>
#include <unordered_set>

namespace velkor::meta {

namespace {

using Item = ConsumableInventoryItem;

/// Each has an entry in the widget, with dozens of objects.
constexpr size_t kMostItems = 50;

Item MakePseudoEntry(ConsumableInventoryItemType type) {
  Item item;
  item.id = EnumName(type);
  item.type = type;
  return item;
}

}  // namespace

std::vector<Item> ConsumableInventoryModel::BuildItems() const {
  std::unordered_map<std::string_view, int> presented;
  const std::vector<Boost> boosts = boosts_.GetBoosts();
  for (const Boost& boost : boosts) presented[boost.consumableId] += boost.consumableCountDelta;

  std::vector<Item> items;
  std::unordered_set<std::string_view> ids;
  const auto add = [&](const std::string& id) {
    if (!ids.insert(id).second) return;
    Item& item = items.emplace_back(Item{consumables_.GetConsumable(id)});
    const auto delta = presented.find(id);
    item.displayedCount = item.count - pending_.GetPendingAmount(id) - (delta == presented.end() ? 0 : delta->second);
  };
  for (const auto& [id, state] : consumables_.Countables().GetAll()) add(id);
  const std::vector<std::string> known = flavors_.GetAllConsumableIds();
  for (const std::string& id : known) add(id);
  for (const Item& shown : items_) {
    if (shown.type == ConsumableInventoryItemType::Default) add(shown.id);
  }
  StableSortBy(items,
               [](const Item& item) { return std::pair<int, const std::string&>(-item.count, item.flavor.name); });
  return items;
}

ConsumableInventoryChanges ConsumableInventoryModel::Update() {
  ConsumableInventoryChanges changes;
  std::unordered_map<std::string_view, const Item*> before;
  for (const Item& item : items_) before[item.id] = &item;

  std::vector<Item> items{MakePseudoEntry(ConsumableInventoryItemType::Header)};
  for (Item& item : BuildItems()) {
    const auto found = before.find(item.id);
    const Item* old = found == before.end() ? nullptr : found->second;
    const bool isShown = item.IsAvailable() && (item.isTriggered || items.size() <= kMostItems);
    if (!isShown && !old) continue;
    if (old) {
      if (item.isTriggered != old->isTriggered)
        (item.isTriggered ? changes.triggered : changes.untriggered).push_back(item);
      if (item.isTriggered != old->isTriggered || item.displayedCount != old->displayedCount)
        changes.updated.push_back(item);
      if (!isShown) changes.removed.push_back(*old);
    } else {
      changes.added.push_back(item);
      if (item.isTriggered) changes.recoverTriggered.push_back(item);
    }
    if (item.IsPaused() != (old && old->IsPaused()))
      (item.IsPaused() ? changes.paused : changes.resumed).push_back(item);
    if (isShown) items.push_back(std::move(item));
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
