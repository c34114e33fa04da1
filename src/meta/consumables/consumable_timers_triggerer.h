#pragma once

#include "base/async/subscription.h"
#include "base/reflect/inject.h"
#include "meta/forward.h"

namespace velkor::meta {

/// Keeps a timer with the consumable's tags for each triggered consumable that has an end date, and pauses it with the
/// consumable.
class ConsumableTimersTriggerer {
 public:
  INJECT(ConsumableTimersTriggerer(const QuessaConsumablesModel& consumables, ActiveTimersModel& timers,
                                   const ServerTime& time, QuessaSignals& signals));

 private:
  void UpdateTimers();
  void UpdateTimer(const Consumable& consumable);

  const QuessaConsumablesModel& consumables_;
  ActiveTimersModel& timers_;
  const ServerTime& time_;
  Subscriptions subscriptions_;
};

}  // namespace velkor::meta
