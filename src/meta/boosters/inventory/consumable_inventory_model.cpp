/*
 * Computes which consumables the inventory widget lists and how that list differs from the one
 * before. BuildItems gathers and sorts candidates, including those already shown. Update compares
 * them with the stored items, files the differences by kind of change and then stores the new
 * list, which GetItem reads.
 */
#include "meta/boosters/inventory/consumable_inventory_model.h"

#include "base/containers/collections.h"
#include "meta/consumables/model/pending_consumables.h"
#include "meta/consumables/model/quessa_boosts_model.h"

#include <fmt/format.h>

#include <tuple>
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

/// Of very many kinds only those that can come into the widget are copied.
std::vector<Item> ConsumableInventoryModel::BuildItems() const {
  using Place = std::tuple<int, std::string_view, size_t, std::string_view>;  // the last is the id
  std::unordered_set<std::string_view> shown;
  for (const Item& item : items_) shown.insert(item.id);
  std::vector<Place> chosen, others;
  size_t number = 0;
  const auto add = [&](std::string_view id, const UpdatedConsumableState& state) {
    const QuessaItemConfig& flavor = flavors_.GetConsumableFlavor(id);
    // The erase has to come first: it marks a shown id as handled even if it is triggered, so the
    // last loop below doesn't add it twice.
    const bool isChosen = shown.erase(id) > 0 || consumables_.IsTriggered(state);
    // A negated count sorts the largest first, then names decide: 5 of B, 5 of A and 0 of C give
    // A, B, C. The running number settles equal names before ids are compared.
    if (isChosen || state.count > 0 || flavor.season == flavors_.GetCurrentSeason())
      (isChosen ? chosen : others).emplace_back(-state.count, flavor.name, number++, id);
  };
  const auto& owned = consumables_.Countables().GetAll();
  for (const auto& [id, state] : owned) add(id, state);
  // Kept in a variable because the places hold views of these ids until the items are built.
  const std::vector<std::string> known = flavors_.GetAllConsumableIds();
  for (const std::string& id : known) {
    if (!owned.Contains(id)) add(id, {});
  }
  // Catches shown items that are now neither owned nor configured, so that Update still gets to
  // compare them.
  for (const Item& item : items_) {
    if (item.type == ConsumableInventoryItemType::Default && shown.contains(item.id)) add(item.id, {});
  }
  const auto end = others.begin() + static_cast<ptrdiff_t>(std::min(others.size(), kMostItems));
  // At most 50 others can be displayed, so only those need sorting: 200 others and 3 chosen leave
  // 53 candidates.
  std::ranges::partial_sort(others, end);
  chosen.insert(chosen.end(), others.begin(), end);
  std::ranges::sort(chosen);

  std::vector<Item> items;
  const std::vector<Boost> boosts = boosts_.GetBoosts();
  for (const Place& place : chosen) {
    Item& item = items.emplace_back(Item{consumables_.GetConsumable(std::get<3>(place))});
    // With 5 owned, 2 pending and a boost delta of 1, the widget displays 2.
    item.displayedCount = item.count - pending_.GetPendingAmount(item.id);
    for (const Boost& boost : boosts) {
      if (boost.consumableId == item.id) item.displayedCount -= boost.consumableCountDelta;
    }
  }
  return items;
}

ConsumableInventoryChanges ConsumableInventoryModel::Update() {
  ConsumableInventoryChanges changes;
  // Points into items_, which therefore stays unchanged until the comparison is done.
  std::unordered_map<std::string_view, const Item*> before;
  for (const Item& item : items_) before[item.id] = &item;

  std::vector<Item> items{MakePseudoEntry(ConsumableInventoryItemType::Header)};
  for (Item& item : BuildItems()) {
    const auto found = before.find(item.id);
    const Item* old = found == before.end() ? nullptr : found->second;
    // The header counts in the size, so an untriggered item fits at size 50 but not at 51;
    // triggered ones are exempt from the limit.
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
    // An item without an earlier state counts as not paused, so a new one that isn't paused causes
    // no event.
    if (item.IsPaused() != (old && old->IsPaused()))
      (item.IsPaused() ? changes.paused : changes.resumed).push_back(item);
    if (isShown) items.push_back(std::move(item));
  }
  items.push_back(MakePseudoEntry(ConsumableInventoryItemType::Footer));
  items_ = std::move(items);
  return changes;
}

// The reference points into the stored list, so it holds only until the next Update.
const Item& ConsumableInventoryModel::GetItem(std::string_view consumableId) const {
  if (const Item* item = FindBy(items_, consumableId, &Item::id)) return *item;
  throw std::invalid_argument(fmt::format("Could not find inventory item with consumable id '{}'.", consumableId));
}

}  // namespace velkor::meta
