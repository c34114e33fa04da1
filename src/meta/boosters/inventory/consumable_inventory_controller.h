#pragma once

#include "base/async/signal.h"
#include "base/async/task_loop.h"
#include "meta/boosters/inventory/consumable_inventory_model.h"
#include "meta/forward.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::meta {

class ConsumableInventoryEventParamsFactory;

/// Plays the events of an inventory widget, and keeps its selection. The widget's sequence actions call it.
class ConsumableInventoryController {
 public:
  INJECT(ConsumableInventoryController(CoroutineRunner& runner, ConsumableInventoryModel& inventory,
                                       ConsumableInventoryEventParamsFactory& params, sequencer::IEventExecutor& events,
                                       ConsumableInventoryBILogger& analytics))
      : inventory_(inventory), params_(params), events_(events), analytics_(analytics), tasks_(runner) {}

  /// Shows what has changed since the last update. One plays at a time: a call during it adds another afterwards.
  TaskHandle UpdateInventory();
  /// At the end of each.
  ReadOnlySignal<const ConsumableInventoryChanges&>& UpdatedSignal() { return updated_; }

  /// In place of the one that is highlighted.
  TaskHandle HighlightConsumable(const std::string& consumableId);
  void UnhighlightConsumables();
  const std::optional<ConsumableInventoryItem>& GetHighlightedItem() const { return highlighted_; }

  /// Once for each of the items.
  TaskHandle DoInventoryItemEvent(std::string_view event, const std::vector<ConsumableInventoryItem>& items);

 private:
  Task<> CoUpdateInventory();
  void LogInventory();

  ConsumableInventoryModel& inventory_;
  ConsumableInventoryEventParamsFactory& params_;
  sequencer::IEventExecutor& events_;
  ConsumableInventoryBILogger& analytics_;
  std::optional<ConsumableInventoryItem> highlighted_;
  bool isUpdateDue_ = false;
  bool isUpdating_ = false;
  Signal<const ConsumableInventoryChanges&> updated_;
  TaskHandle updating_;
  TaskScope tasks_;
};

}  // namespace velkor::meta
