/*
 * Plays the model's changes as widget sequences and keeps the highlighted item. UpdateInventory
 * sets a flag and starts one coroutine, whose loop takes the changes, plays them event by event
 * and then dispatches them to listeners. Events about items go through DoInventoryItemEvent, which
 * makes one set of parameters for each item.
 */
#include "meta/boosters/inventory/consumable_inventory_controller.h"

#include "analytics/events/bi_event_details.h"
#include "base/containers/collections.h"
#include "meta/boosters/inventory/consumable_inventory_event_params_factory.h"
#include "meta/consumables/consumable_inventory_bi_logger.h"
#include "sequencer/playback/event_executor.h"

namespace velkor::meta {

TaskHandle ConsumableInventoryController::UpdateInventory() {
  isUpdateDue_ = true;
  // The first sequence may ask for an update before the task has a handle.
  if (!isUpdating_) updating_ = tasks_.Start(CoUpdateInventory());
  return updating_;
}

Task<> ConsumableInventoryController::CoUpdateInventory() {
  isUpdating_ = true;
  // Its end resets the flag on every way out, also when a sequence throws; otherwise no later
  // update could start.
  const Subscription done([this] { isUpdating_ = false; });
  // The flag is cleared before the work, so three requests during one round lead to a single
  // further round.
  while (std::exchange(isUpdateDue_, false)) {
    const ConsumableInventoryChanges changes = inventory_.Update();
    if (changes.HasChanges()) LogInventory();
    // The highlight ends before the removal sequence, as its event is about an entry that is soon
    // gone.
    if (highlighted_ && FindBy(changes.removed, highlighted_->id, &ConsumableInventoryItem::id))
      UnhighlightConsumables();

    if (events_.HasEvent("ConsumableInventoryUpdate"))
      co_await events_.DoEvent("ConsumableInventoryUpdate", params_.CreateEventParams());
    // Additions come before the events aimed at new entries, and removals come last, so that a
    // sequence finds its entry present.
    co_await DoInventoryItemEvent("ConsumableItemAdd", changes.added);
    co_await DoInventoryItemEvent("ConsumableItemUntrigger", changes.untriggered);
    co_await DoInventoryItemEvent("ConsumableItemTrigger", changes.triggered);
    co_await DoInventoryItemEvent("ConsumableItemUpdate", changes.updated);
    co_await DoInventoryItemEvent("ConsumableItemRecoverTrigger", changes.recoverTriggered);
    co_await DoInventoryItemEvent("PauseConsumableItem", changes.paused);
    co_await DoInventoryItemEvent("ResumeConsumableItem", changes.resumed);
    co_await DoInventoryItemEvent("ConsumableItemRemove", changes.removed);
    updated_.Dispatch(changes);
  }
}

TaskHandle ConsumableInventoryController::DoInventoryItemEvent(std::string_view event,
                                                               const std::vector<ConsumableInventoryItem>& items) {
  if (items.empty() || !events_.HasEvent(event)) return {};
  std::vector<sequencer::IEventExecutor::Params> params;
  for (const ConsumableInventoryItem& item : items) params.push_back(params_.CreateItemParams(item));
  return events_.DoEvents(event, std::move(params));
}

// An unknown id makes GetItem throw after the old highlight has ended, which leaves nothing
// highlighted. The item is kept as a copy, since an update replaces the model's list.
TaskHandle ConsumableInventoryController::HighlightConsumable(const std::string& consumableId) {
  UnhighlightConsumables();
  highlighted_ = inventory_.GetItem(consumableId);
  analytics_.LogBoosterSelected(consumableId);
  return DoInventoryItemEvent("ConsumableHighlight", {*highlighted_});
}

void ConsumableInventoryController::UnhighlightConsumables() {
  // Emptied first, so a repeated call plays nothing.
  if (const auto item = std::exchange(highlighted_, std::nullopt))
    DoInventoryItemEvent("ConsumableUnhighlight", {*item});
}

void ConsumableInventoryController::LogInventory() {
  std::vector<analytics::BoosterInfo> entries;
  for (const ConsumableInventoryItem& item : inventory_.GetAllItems())
    entries.push_back({.boosterId = item.id, .totalCount = item.count});
  analytics_.LogInventoryChanged(std::move(entries));
}

}  // namespace velkor::meta
