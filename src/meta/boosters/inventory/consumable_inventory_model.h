#pragma once

#include "base/reflect/enum_names.h"
#include "base/reflect/inject.h"
#include "meta/consumables/model/quessa_consumables_model.h"
#include "meta/forward.h"

#include <cstdint>
#include <string_view>
#include <vector>

namespace velkor::meta {

enum class ConsumableInventoryItemType : uint8_t { Default, Header, Separator, Footer };
ENUM_NAMES(ConsumableInventoryItemType, Default, Header, Separator, Footer)

/// An entry of the inventory. The id of a header or footer is the name of its type.
struct ConsumableInventoryItem : Consumable {
  bool IsAvailable() const { return isInSeason || isTriggered || count > 0; }
  bool IsPaused() const { return PausedDate().has_value(); }

  int displayedCount = 0;  // without the changes that no sequence has presented yet
  ConsumableInventoryItemType type = ConsumableInventoryItemType::Default;
};

/// What an update changed. An entry may be in several lists.
struct ConsumableInventoryChanges {
  using Items = std::vector<ConsumableInventoryItem>;
  bool HasChanges() const { return !added.empty() || !updated.empty() || !removed.empty(); }

  Items added, untriggered, triggered, updated, removed;
  Items recoverTriggered;  // new, and running already
  Items paused, resumed;
};

/// The entries that an inventory widget shows: a header, the available consumables by count and name, and a footer. Of
/// very many kinds only the first and those that run have an entry.
class ConsumableInventoryModel {
 public:
  INJECT(ConsumableInventoryModel(const QuessaConsumablesModel& consumables, const QuessaFlavorModel& flavors,
                                  const QuessaBoostsModel& boosts, const PendingConsumables& pending))
      : consumables_(consumables), flavors_(flavors), boosts_(boosts), pending_(pending) {}

  /// Catches up with the player's consumables. Whoever calls it has to show the changes.
  ConsumableInventoryChanges Update();

  const std::vector<ConsumableInventoryItem>& GetAllItems() const { return items_; }
  /// Throws for an id without an entry.
  const ConsumableInventoryItem& GetItem(std::string_view consumableId) const;

 private:
  /// In their order, with what the widget still shows of those that aren't available.
  std::vector<ConsumableInventoryItem> BuildItems() const;

  const QuessaConsumablesModel& consumables_;
  const QuessaFlavorModel& flavors_;
  const QuessaBoostsModel& boosts_;
  const PendingConsumables& pending_;
  std::vector<ConsumableInventoryItem> items_;
};

}  // namespace velkor::meta
