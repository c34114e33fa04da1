#pragma once

#include "base/containers/ordered_map.h"
#include "base/decimal.h"
#include "base/reflect/enum_names.h"
#include "base/time/date_time.h"
#include "network/forward.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace velkor::network {

/// What the game counts for the player, such as spins since the last bonus.
struct CounterModel {
  int count = 0;
};
void Describe(Fields& f, CounterModel& c);

struct UpdatedCounterDelta {
  std::string counterId;
  int delta = 0;
};
void Describe(Fields& f, UpdatedCounterDelta& d);

struct CounterModels {
  OrderedMap<std::string, CounterModel> inventory;  // all, by their ids
  std::vector<UpdatedCounterDelta> updated;         // what the call changed; of two for one counter the last counts
};
void Describe(Fields& f, CounterModels& c);

/// In another order than that of `DeltaCurrencyType`. The server doesn't know the chips of offline slots.
enum class MetaCurrencyTypes : int32_t {
  Loyalty,
  Chips,
  Premium,
  PremiumSilver,
  PremiumGold,
  Level,
  Experience,
  LocalChips,
};
ENUM_NAMES(MetaCurrencyTypes, Loyalty, Chips, Premium, PremiumSilver, PremiumGold, Level, Experience, LocalChips)

/// A boost that made one award of the call larger.
struct BoostModel {
  std::string consumableId;  // which gave the boost; empty for boosts of all players
  std::string boostDefinitionId;
  Decimal originalValue, boostedValue, delta;
  int consumableCountDelta = 0;
  MetaCurrencyTypes currencyType = MetaCurrencyTypes::Loyalty;
};
void Describe(Fields& f, BoostModel& b);

struct BoostModels {
  std::vector<BoostModel> consumableBoosts, globalBoosts, triggeredBoosts;
};
void Describe(Fields& f, BoostModels& b);

/// One item of a consumable.
struct ConsumableMetaData {
  std::string id;
  std::optional<DateTime> createdDate;
};
void Describe(Fields& f, ConsumableMetaData& c);

/// An item that takes effect now.
struct TriggeredItemModel {
  ConsumableMetaData consumableItem;
  std::optional<DateTime> pausedDate;  // empty while it runs
  std::optional<DateTime> endDate;
};
void Describe(Fields& f, TriggeredItemModel& t);

struct ConsumableState {
  int count = 0;
  int delta = 0;  // by this call
  std::vector<ConsumableMetaData> items;
  std::vector<TriggeredItemModel> triggeredItems;
  std::optional<DateTime> startActivationDate, endActivationDate;
};
void Describe(Fields& f, ConsumableState& c);

struct ConsumableStates {
  OrderedMap<std::string, ConsumableState> inventory;  // by their ids
};
void Describe(Fields& f, ConsumableStates& c);

struct CollectibleState {
  std::string collectibleId;
};
void Describe(Fields& f, CollectibleState& c);

/// How much of a collection the player has.
struct CollectionState {
  std::string collectionId;
  int numCompletions = 0;
  std::vector<CollectibleState> collectibles;
  Decimal prize = {};  // the chips for completing it
};
void Describe(Fields& f, CollectionState& c);

struct CollectionStates {
  std::vector<CollectionState> collections;  // of two for one collection the last counts
};
void Describe(Fields& f, CollectionStates& c);

}  // namespace velkor::network
