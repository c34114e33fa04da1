/*
 * Sends the request that spends a consumable, with at most one running task per consumable id,
 * then logs a success or refreshes after a failure.
 */
#include "meta/consumables/consumable_triggerer.h"

#include "meta/consumables/consumable_inventory_bi_logger.h"
#include "meta/consumables/model/quessa_consumables_model.h"
#include "meta/consumables/quessa_consumables_api_controller.h"
#include "meta/consumables/quessa_signals.h"

namespace velkor::meta {

TaskHandle ConsumableTriggerer::Trigger(const std::string& consumableId) {
  TaskHandle& task = triggering_[consumableId];
  if (!task.IsRunning()) task = tasks_.Start(CoTrigger(consumableId));
  // A second call during a request gets the handle of the running task, so both callers can wait
  // for the same one.
  return task;
}

Task<> ConsumableTriggerer::CoTrigger(std::string consumableId) {
  // Read before the request, as the reply may change the model: a count of 3 is logged as 2 left.
  const int count = consumables_.GetConsumable(consumableId).count;
  if (count <= 0) co_return;
  if (co_await api_.TriggerConsumable(consumableId)) {
    analytics_.LogBoosterActivated(consumableId, count - 1);
  } else {
    api_.Refresh();  // the server may have spent it all the same
  }
  signals_.consumablesUpdateCounter.Dispatch();
}

}  // namespace velkor::meta
