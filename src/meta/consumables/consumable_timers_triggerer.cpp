/*
 * Brings the timers in line with the triggered consumables, once at construction and again on
 * either of two signals. A pass first cancels the active timers whose consumable is no longer
 * triggered, then starts, refreshes or pauses the timer of each consumable that has an end date.
 * It works from the models' current state, so it doesn't matter which signal caused it.
 */
#include "meta/consumables/consumable_timers_triggerer.h"

#include "framework/server_time.h"
#include "meta/consumables/model/quessa_consumables_model.h"
#include "meta/consumables/quessa_signals.h"
#include "meta/timers/active_timers_model.h"

namespace velkor::meta {

namespace {

/// A timer starts a moment after its duration was computed.
constexpr auto kTolerance = std::chrono::milliseconds(50);

}  // namespace

ConsumableTimersTriggerer::ConsumableTimersTriggerer(const QuessaConsumablesModel& consumables,
                                                     ActiveTimersModel& timers, const ServerTime& time,
                                                     QuessaSignals& signals)
    : consumables_(consumables), timers_(timers), time_(time) {
  subscriptions_ += signals.consumablesUpdated.AddListener([this] { UpdateTimers(); });
  subscriptions_ += signals.triggeredConsumableUpdated.AddListener([this] { UpdateTimers(); });
  // Covers consumables that were triggered before the listeners existed.
  UpdateTimers();
}

void ConsumableTimersTriggerer::UpdateTimers() {
  const auto timerIds = timers_.CachedTimerIds();
  for (const std::string& id : timerIds->Items()) {
    // The timer model holds other timers too, and these must be left alone.
    if (!QuessaConsumablesModel::IsTriggeredConsumableTimerId(id) || !timers_.IsTimerActive(id)) continue;
    if (!consumables_.TryGetTriggeredConsumableIdFromTimerId(id)) timers_.CancelTimer(id);
  }
  for (const Consumable& consumable : consumables_.GetTriggeredConsumables()) {
    if (consumable.EndDate()) UpdateTimer(consumable);
  }
}

void ConsumableTimersTriggerer::UpdateTimer(const Consumable& consumable) {
  const std::string id = QuessaConsumablesModel::GetTimerId(consumable.id);
  const DateTime end = *consumable.EndDate();
  const std::optional<DateTime> paused = consumable.PausedDate();
  const ActiveTimerConfig config{id, end - time_.GetServerTime(), consumable.tags};

  // An existing timer is refreshed if its end is off by more than the tolerance, or if it is
  // paused and the consumable no longer is. A timer from 12:00:00 over 60 s is kept for an end at
  // 12:01:00.030 and refreshed for one at 12:01:10.
  const ActiveTimer* timer = timers_.GetActiveTimer(id);
  if (!timer) {
    timers_.StartTimer(config);
  } else if (std::chrono::abs(timer->startTime + timer->config.duration - end) > kTolerance ||
             (timer->pauseTime && !paused)) {
    timers_.RefreshTimer(config);
  }
  // Comes last so that a timer just started or refreshed is paused too, as of the consumable's own
  // pause date.
  if (paused) timers_.PauseTimer(id, *paused);
}

}  // namespace velkor::meta
