/*
 * Keeps the unclaimed awards in the order they were added, one record for each award even when ids
 * repeat. Awards of 2 and 3 of the same consumable make two records and a pending amount of 5;
 * claiming or removing takes out just the earliest match.
 */
#include "meta/consumables/model/pending_consumables.h"

#include "base/containers/collections.h"

#include <fmt/format.h>

namespace velkor::meta {

void PendingConsumables::AddPendingConsumable(std::string_view consumableId, int consumableDelta) {
  pending_.push_back(GetPendingConsumable(consumableId, consumableDelta));
}

void PendingConsumables::ClaimPendingConsumable(std::string_view consumableTag) {
  const auto claimed =
      std::ranges::find_if(pending_, [&](const Consumable& c) { return Contains(c.tags, consumableTag); });
  // Must come before the erase, since erasing end() is undefined.
  if (claimed == pending_.end()) {
    throw std::logic_error(fmt::format("No pending consumable found with consumable tag '{}'.", consumableTag));
  }
  pending_.erase(claimed);
}

void PendingConsumables::RemovePendingConsumable(std::string_view consumableId) {
  const auto found = std::ranges::find(pending_, consumableId, &Consumable::id);
  if (found != pending_.end()) pending_.erase(found);
}

int PendingConsumables::GetPendingAmount(std::string_view consumableId) const {
  int amount = 0;
  for (const Consumable& consumable : pending_) {
    if (consumable.id == consumableId) amount += consumable.delta;
  }
  return amount;
}

Consumable PendingConsumables::GetPendingConsumable(std::string_view consumableId, int consumableDelta) const {
  // A copy of the inventory's record, so the model isn't changed. It brings along the tags by
  // which ClaimPendingConsumable later finds the award.
  Consumable consumable = consumables_.GetConsumable(consumableId);
  consumable.count = 0;
  consumable.delta = consumableDelta;
  consumable.isTriggered = false;
  return consumable;
}

}  // namespace velkor::meta
