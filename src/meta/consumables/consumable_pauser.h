#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/reflect/enum_names.h"
#include "base/reflect/inject.h"
#include "meta/forward.h"

#include <cstdint>
#include <optional>
#include <set>
#include <string>

namespace velkor::meta {

enum class PauseReason : uint8_t { None, PaidSpins, QuestFlow, Dialog, BonusGame };
ENUM_NAMES(PauseReason, None, PaidSpins, QuestFlow, Dialog, BonusGame)

/// Has the server pause the running boosters while there is a reason to, and resume them afterwards. One task sends the
/// requests, one at a time, until every item is in the wanted state; it retries failed ones in the background, with
/// backoff.
class ConsumablePauser {
 public:
  INJECT(ConsumablePauser(CoroutineRunner& runner, const QuessaConsumablesModel& consumables,
                          QuessaConsumablesApiController& api, const ActiveTimersModel& timers, QuessaSignals& signals,
                          Named<Logger, "CONSUMABLE"> log));

  void AddPauseReason(PauseReason reason);
  /// With `canUnpause` and no reason left, this also resumes what an earlier run of the program left paused.
  void RemovePauseReason(PauseReason reason, bool canUnpause);

 private:
  struct Item {
    std::string consumableId, itemId;
  };

  void Update();
  Task<> CoUpdate();
  std::optional<Item> FindItemToChange(const std::set<std::string>& except) const;

  const QuessaConsumablesModel& consumables_;
  QuessaConsumablesApiController& api_;
  const ActiveTimersModel& timers_;
  QuessaSignals& signals_;
  Logger& log_;
  std::set<PauseReason> reasons_;
  std::optional<bool> shouldPause_;  // empty until a reason has come or gone
  TaskHandle updating_;
  TaskScope tasks_;
  Subscription replies_;
};

}  // namespace velkor::meta
