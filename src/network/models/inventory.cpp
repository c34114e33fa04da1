/*
 * Ties what the player holds, namely counters, boosts, consumables and collections, to its JSON
 * keys. The outer records lead to the inner ones, each of which has its own `Describe`, so a key
 * changed in one place changes wherever that record is nested.
 */
#include "network/models/inventory.h"

#include "base/reflect/fields.h"

namespace velkor::network {

void Describe(Fields& f, CounterModel& c) { f("Count", c.count); }
void Describe(Fields& f, UpdatedCounterDelta& d) { f("CounterId", d.counterId)("Delta", d.delta); }
void Describe(Fields& f, CounterModels& c) { f("Inventory", c.inventory)("Updated", c.updated); }

void Describe(Fields& f, BoostModel& b) {
  f("ConsumableId", b.consumableId)("BoostDefinitionId", b.boostDefinitionId);
  f("OriginalValue", b.originalValue)("BoostedValue", b.boostedValue)("ConsumableCountDelta", b.consumableCountDelta);
  // The currency is read without a form of its own, unlike that of a `Delta`: `MetaCurrencyTypes`
  // has no `Unknown` to fall back on.
  f("CurrencyType", b.currencyType)("Delta", b.delta);
}
void Describe(Fields& f, BoostModels& b) {
  f("ConsumableBoosts", b.consumableBoosts)("GlobalBoosts", b.globalBoosts)("TriggeredBoosts", b.triggeredBoosts);
}

void Describe(Fields& f, ConsumableMetaData& c) { f("Id", c.id)("CreatedDate", c.createdDate); }
// The item has the same form here as in a consumable's "Items".
void Describe(Fields& f, TriggeredItemModel& t) {
  f("ConsumableItem", t.consumableItem)("PausedDate", t.pausedDate)("EndDate", t.endDate);
}
void Describe(Fields& f, ConsumableState& c) {
  f("Count", c.count)("Delta", c.delta)("Items", c.items)("TriggeredItems", c.triggeredItems);
  f("StartActivationDate", c.startActivationDate)("EndActivationDate", c.endActivationDate);
}
void Describe(Fields& f, ConsumableStates& c) { f("Inventory", c.inventory); }

void Describe(Fields& f, CollectibleState& c) { f("CollectibleId", c.collectibleId); }
// Awards use this record too, under "Collection" of an `AwardItemInfo`, so its keys serve both.
void Describe(Fields& f, CollectionState& c) {
  f("CollectionId", c.collectionId)("NumCompletions", c.numCompletions)("Collectibles", c.collectibles);
  f("Prize", c.prize);
}
void Describe(Fields& f, CollectionStates& c) { f("Collections", c.collections); }

}  // namespace velkor::network
