/*
 * Compares the wanted state with each triggered item and sends a request for every difference.
 * Adding or removing a reason only changes the wanted state and calls Update, which starts
 * CoUpdate unless it is already running. The running task reads the wanted state afresh in each
 * round, so a change of mind redirects it without a second task. The consumablesUpdated signal
 * leads to Update as well, so items that a reply brings in get the same treatment.
 */
#include "meta/consumables/consumable_pauser.h"

#include "base/log/log.h"
#include "meta/consumables/model/quessa_consumables_model.h"
#include "meta/consumables/quessa_consumables_api_controller.h"
#include "meta/consumables/quessa_signals.h"
#include "meta/timers/active_timers_model.h"

namespace velkor::meta {

namespace {

constexpr double kFirstRetrySeconds = 5, kLongestRetrySeconds = 60;

}  // namespace

ConsumablePauser::ConsumablePauser(CoroutineRunner& runner, const QuessaConsumablesModel& consumables,
                                   QuessaConsumablesApiController& api, const ActiveTimersModel& timers,
                                   QuessaSignals& signals, Named<Logger, "CONSUMABLE"> log)
    : consumables_(consumables),
      api_(api),
      timers_(timers),
      signals_(signals),
      log_(log),
      tasks_(runner),
      replies_(signals.consumablesUpdated.AddListener([this] { Update(); })) {}

void ConsumablePauser::AddPauseReason(PauseReason reason) {
  log_.Info("Pause boosters {}. total pause reason = {}", EnumName(reason), reasons_.size());
  reasons_.insert(reason);
  shouldPause_ = true;
  Update();
}

void ConsumablePauser::RemovePauseReason(PauseReason reason, bool canUnpause) {
  log_.Info("Unpause boosters {}. total pause reason = {}", EnumName(reason), reasons_.size());
  reasons_.erase(reason);
  // Without `canUnpause` the wanted state stays as it was, so boosters remain paused with no
  // reason left until a later call allows the change.
  if (!reasons_.empty() || !canUnpause) return;
  shouldPause_ = false;
  Update();
}

void ConsumablePauser::Update() {
  if (shouldPause_ && !updating_.IsRunning()) updating_ = tasks_.Start(CoUpdate());
}

Task<> ConsumablePauser::CoUpdate() {
  co_await NextFrame();  // a reason that goes again at once costs no request
  std::set<std::string> tried;
  double wait = kFirstRetrySeconds;
  while (FindItemToChange({})) {
    // Copied because the wanted state can change during the request, and the result must be judged
    // by what was asked for.
    const bool shouldPause = *shouldPause_;
    if (const std::optional<Item> item = FindItemToChange(tried)) {
      co_await api_.CoSetPaused(item->itemId, shouldPause);
      // The model tells whether the request worked. A failed item is set aside so that the others
      // get their turn first.
      if (consumables_.IsPaused(item->consumableId, item->itemId) != shouldPause) {
        tried.insert(item->itemId);
      } else {
        (shouldPause ? signals_.consumablePaused : signals_.consumableUnpaused).Dispatch(item->consumableId);
      }
    } else {
      // Reached when every remaining item has failed once. The waits are 5, 10, 20, 40 and then 60
      // seconds each; only a new task starts again at 5.
      co_await RealSeconds(std::exchange(wait, std::min(2 * wait, kLongestRetrySeconds)));
      tried.clear();
    }
  }
}

std::optional<ConsumablePauser::Item> ConsumablePauser::FindItemToChange(const std::set<std::string>& except) const {
  for (const Consumable& consumable : consumables_.GetTriggeredConsumables()) {
    // The timer matters for pausing only: an item whose timer isn't active needs no pause, but it
    // can still be resumed.
    if (*shouldPause_ && !timers_.IsTimerActive(QuessaConsumablesModel::GetTimerId(consumable.id))) continue;
    for (const network::TriggeredItemModel& item : consumable.triggeredItems) {
      const std::string& id = item.consumableItem.id;
      if (item.pausedDate.has_value() != *shouldPause_ && !except.contains(id)) return Item{consumable.id, id};
    }
  }
  return std::nullopt;
}

}  // namespace velkor::meta
