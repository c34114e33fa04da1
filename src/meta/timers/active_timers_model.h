#pragma once

#include "base/async/signal.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "meta/forward.h"
#include "meta/timers/active_timer.h"
#include "sequencer/params/param_values.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::meta {

/// The running timers. They follow the server's clock, so changing the device's gains nothing, and time in the
/// background counts. Another player ends them; the stored ones continue when theirs comes back. An operation on a
/// timer in the wrong state is logged and ignored.
class ActiveTimersModel {
 public:
  INJECT(ActiveTimersModel(CoroutineRunner& runner, const ServerTime& time, PlayerPrefs& prefs,
                           const player::PlayerProgressManager& player, EventManager& events,
                           Named<Logger, "DRAVIO"> log));

  void StartTimer(ActiveTimerConfig config);
  /// Starts a running or paused one anew.
  void RefreshTimer(ActiveTimerConfig config);
  /// Starts or refreshes it so that it ends then, or cancels it if that has passed.
  void RunUntil(std::string timerId, std::vector<std::string> tags, DateTime end);
  void PauseTimer(std::string_view id, DateTime pauseTime);
  void UnpauseTimer(ActiveTimerConfig config);
  void CancelTimer(std::string_view id);
  /// Continues the stored timers that aren't running. The server's time has to be known.
  void ContinueStoredTimers();

  /// Valid until a timer starts or ends.
  const ActiveTimer* GetActiveTimer(std::string_view id) const;
  const ActiveTimer* FindTimerWithTag(std::string_view tag) const;
  bool IsTimerActive(std::string_view id) const { return GetActiveTimer(id); }
  bool IsTimerPaused(std::string_view id) const { return IsTimerActive(id) && GetActiveTimer(id)->pauseTime; }
  bool IsAnyTimerActiveWithTag(std::string_view tag) const { return FindTimerWithTag(tag); }
  TimeSpan GetTimeLeft(const ActiveTimer& timer) const;
  /// Empty for one that was never started on this device, or only for a single session.
  std::optional<StoredTimerHistoryModel> GetHistory(std::string_view id) const;

  // As event parameters.
  const std::shared_ptr<const sequencer::ListParam>& CachedTimerIds() const { return ids_; }
  const std::shared_ptr<const sequencer::ListParam>& CachedTimerTags() const { return tags_; }

  ReadOnlySignal<const ActiveTimer&>& StartedSignal() { return started_; }
  ReadOnlySignal<const ActiveTimer&>& RefreshedSignal() { return refreshed_; }
  /// Also for one that is cancelled. It is no longer active.
  ReadOnlySignal<const ActiveTimer&>& FinishedSignal() { return finished_; }

 private:
  ActiveTimer* Find(std::string_view id);
  void Add(const ActiveTimer& timer, bool isNew);
  void Remove(std::string_view id);
  Task<> CoFinishTimers();
  void CacheParams();
  /// Each account has its own timers on the device.
  std::string StorageKey() const;
  StoredTimersModel Load() const;
  /// Replaces its stored form by the running one, if there is one.
  void Store(const ActiveTimerConfig& config, bool countsAsStart = false);

  const ServerTime& time_;
  PlayerPrefs& prefs_;
  const player::PlayerProgressManager& player_;
  Logger& log_;
  std::vector<ActiveTimer> timers_;
  std::shared_ptr<const sequencer::ListParam> ids_, tags_;
  Signal<const ActiveTimer&> started_, refreshed_, finished_;
  TaskHandle finishing_;
  TaskScope tasks_;
  Subscription reset_;
};

}  // namespace velkor::meta
