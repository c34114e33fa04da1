#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "meta/forward.h"

#include <map>
#include <string>

namespace velkor::meta {

/// Spends a consumable and starts its effect.
class ConsumableTriggerer {
 public:
  INJECT(ConsumableTriggerer(CoroutineRunner& runner, const QuessaConsumablesModel& consumables,
                             QuessaConsumablesApiController& api, ConsumableInventoryBILogger& analytics,
                             QuessaSignals& signals))
      : consumables_(consumables), api_(api), analytics_(analytics), signals_(signals), tasks_(runner) {}

  /// Sends nothing when the player has none, or while a request for it is under way.
  TaskHandle Trigger(const std::string& consumableId);

 private:
  Task<> CoTrigger(std::string consumableId);

  const QuessaConsumablesModel& consumables_;
  QuessaConsumablesApiController& api_;
  ConsumableInventoryBILogger& analytics_;
  QuessaSignals& signals_;
  std::map<std::string, TaskHandle> triggering_;
  TaskScope tasks_;
};

}  // namespace velkor::meta
