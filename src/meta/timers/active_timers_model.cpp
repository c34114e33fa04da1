/*
 * Keeps the list of running timers, announces their start, refresh and end, and saves the lasting
 * ones per account. Changes update the list and the cached ids and tags before listeners hear of
 * them, so a listener sees the new state and may itself start or cancel timers. A coroutine runs
 * while the list has entries and cancels those whose time is up. `ContinueStoredTimers` brings
 * saved timers back and needs the server time and the account to be known.
 */
#include "meta/timers/active_timers_model.h"

#include "base/containers/collections.h"
#include "base/log/log.h"
#include "base/reflect/fields.h"
#include "base/reflect/json_forms.h"
#include "framework/event_manager.h"
#include "framework/prefs/player_prefs.h"
#include "framework/server_time.h"
#include "player/player_progress_manager.h"

namespace velkor::meta {

ActiveTimersModel::ActiveTimersModel(CoroutineRunner& runner, const ServerTime& time, PlayerPrefs& prefs,
                                     const player::PlayerProgressManager& player, EventManager& events,
                                     Named<Logger, "DRAVIO"> log)
    : time_(time), prefs_(prefs), player_(player), log_(log), tasks_(runner) {
  // Gives the cached lists a value before the first timer exists.
  CacheParams();
  reset_ = events.resetPlayerStateSignal.AddListener([this] {
    // Listeners may start and cancel timers, even start the same one anew.
    for (const ActiveTimer& timer : std::vector(timers_)) {
      // A listener may have ended this one already. `Remove` instead of `CancelTimer` leaves the
      // saved copy in place, so the timer can be continued later.
      if (IsTimerActive(timer.config.timerId)) Remove(timer.config.timerId);
    }
  });
}

void ActiveTimersModel::StartTimer(ActiveTimerConfig config) {
  if (IsTimerActive(config.timerId)) return log_.Error("Timer {} is already started.", config.timerId);
  log_.Info("Starting timer {}", config.timerId);
  Add({std::move(config), time_.GetServerTime()}, true);
}

void ActiveTimersModel::Add(const ActiveTimer& timer, bool isNew) {
  timers_.push_back(timer);
  CacheParams();
  // A continued timer is already in storage and mustn't raise the count of starts.
  if (isNew) Store(timer.config, true);
  // The coroutine ends when the list runs empty, so the next timer has to start it again.
  if (!finishing_.IsRunning()) finishing_ = tasks_.Start(CoFinishTimers());
  started_.Dispatch(timer);
}

void ActiveTimersModel::RefreshTimer(ActiveTimerConfig config) {
  ActiveTimer* timer = Find(config.timerId);
  if (!timer) return log_.Error("Trying to refresh a non-active Timer {}.", config.timerId);
  // Replacing the whole timer also clears its pause. Listeners get a copy, since they may change
  // the list and move its elements.
  const ActiveTimer refreshed = *timer = {std::move(config), time_.GetServerTime()};
  CacheParams();
  Store(refreshed.config);
  refreshed_.Dispatch(refreshed);
}

// With an end at 12:00 and server time 11:45, the timer runs for 15 minutes. An end in the past
// cancels a running timer and otherwise does nothing. The config keeps the default of a single
// session, so such timers aren't stored.
void ActiveTimersModel::RunUntil(std::string timerId, std::vector<std::string> tags, DateTime end) {
  const bool isActive = IsTimerActive(timerId);
  ActiveTimerConfig config{std::move(timerId), end.ToUtc() - time_.GetServerTime(), std::move(tags)};
  if (config.duration > TimeSpan::zero())
    return isActive ? RefreshTimer(std::move(config)) : StartTimer(std::move(config));
  if (isActive) CancelTimer(config.timerId);
}

// The pause time takes the place of the present in the time left: a 60-minute timer started at
// 10:00 and paused at 10:20 stays at 40 minutes.
void ActiveTimersModel::PauseTimer(std::string_view id, DateTime pauseTime) {
  ActiveTimer* timer = Find(id);
  if (!timer) return log_.Error("Cannot pause timer '{}' that is not Active.", id);
  timer->pauseTime = pauseTime;
  Store(timer->config);
}

void ActiveTimersModel::UnpauseTimer(ActiveTimerConfig config) {
  if (!IsTimerActive(config.timerId))
    return log_.Error("Cannot unpause timer '{}' that is not Active.", config.timerId);
  // The count begins anew with the duration in `config`; to go on with the 40 minutes that were
  // left, the caller passes these as the duration.
  RefreshTimer(std::move(config));
}

void ActiveTimersModel::CancelTimer(std::string_view id) {
  const ActiveTimer* running = Find(id);
  if (!running) return log_.Error("Trying to cancel a non-active Timer {}.", id);
  // Copied because `Remove` destroys the original, to which `id` may belong as well.
  const ActiveTimerConfig config = running->config;
  Remove(id);
  // After the removal, this deletes the saved copy. If a listener has started the same timer again
  // meanwhile, the new run is saved instead.
  Store(config);
}

// The timer has to be active, as the result of `Find` isn't checked.
void ActiveTimersModel::Remove(std::string_view id) {
  const ActiveTimer timer = *Find(id);
  // Compares with the copy, since `id` may point into the element being erased.
  std::erase_if(timers_, [&](const ActiveTimer& each) { return each.config.timerId == timer.config.timerId; });
  CacheParams();
  finished_.Dispatch(timer);
}

Task<> ActiveTimersModel::CoFinishTimers() {
  while (!timers_.empty()) {
    // Waiting comes first, so a new timer lasts at least until the next frame. Several that run
    // out together end on successive frames.
    co_await NextFrame();
    const auto hasRunOut = [now = time_.GetServerTime()](const ActiveTimer& timer) {
      // The time left is cut off at zero, so equality also catches a timer that is long overdue. A
      // paused one doesn't run out.
      return !timer.pauseTime && timer.GetTimeLeft(now) == TimeSpan::zero();
    };
    // One at a time, since listeners may start and cancel timers.
    if (const ActiveTimer* due = FindIf(timers_, hasRunOut)) CancelTimer(due->config.timerId);
  }
}

void ActiveTimersModel::ContinueStoredTimers() {
  // Older versions kept only those of the last player.
  if (prefs_.HasKey(PlayerPrefsKey::dravio_timers)) {
    // Moves the old entry to the current account, replacing what is stored there, and deletes it
    // so that this happens once.
    prefs_.SetString(StorageKey(), prefs_.GetString(PlayerPrefsKey::dravio_timers));
    prefs_.DeleteKey(PlayerPrefsKey::dravio_timers);
    prefs_.Save();
  }
  for (const ActiveTimer& timer : Load().timers) {
    if (IsTimerActive(timer.config.timerId)) continue;
    // A timer that ran out while the program was closed isn't running, so `Store` drops it from
    // the saved list. Listeners aren't told, and its history stays.
    GetTimeLeft(timer) > TimeSpan::zero() ? Add(timer, false) : Store(timer.config);
  }
}

ActiveTimer* ActiveTimersModel::Find(std::string_view id) { return const_cast<ActiveTimer*>(GetActiveTimer(id)); }

const ActiveTimer* ActiveTimersModel::GetActiveTimer(std::string_view id) const {
  return FindIf(timers_, [id](const ActiveTimer& timer) { return timer.config.timerId == id; });
}

// If several timers share the tag, the one added first is returned.
const ActiveTimer* ActiveTimersModel::FindTimerWithTag(std::string_view tag) const {
  return FindIf(timers_, [tag](const ActiveTimer& timer) { return Contains(timer.config.timerTags, tag); });
}

TimeSpan ActiveTimersModel::GetTimeLeft(const ActiveTimer& timer) const {
  return timer.GetTimeLeft(time_.GetServerTime());
}

std::optional<StoredTimerHistoryModel> ActiveTimersModel::GetHistory(std::string_view id) const {
  const StoredTimersModel stored = Load();
  const auto* entry = FindBy(stored.history, id, &StoredTimerHistoryModel::timerId);
  // A copy, since the loaded model ends with this call.
  return entry ? std::optional(*entry) : std::nullopt;
}

void ActiveTimersModel::CacheParams() {
  std::vector<std::string> ids, tags;
  for (const ActiveTimer& timer : timers_) {
    ids.push_back(timer.config.timerId);
    AddRangeDistinct(tags, timer.config.timerTags);
  }
  // New lists are made instead of changing the old ones, so whoever still holds an earlier pointer
  // keeps an unchanged snapshot.
  ids_ = std::make_shared<sequencer::ListParam>(std::move(ids));
  tags_ = std::make_shared<sequencer::ListParam>(std::move(tags));
}

// The account id at the end keeps players on one device apart.
std::string ActiveTimersModel::StorageKey() const {
  return fmt::format("{}_{}", EnumName(PlayerPrefsKey::dravio_timers), player_.AccountId());
}

StoredTimersModel ActiveTimersModel::Load() const {
  try {
    // A missing entry reads as an empty object and gives a model without timers or history.
    return Read<StoredTimersModel>(Json::Parse(prefs_.GetString(StorageKey(), "{}")));
  } catch (const JsonError& error) {
    log_.Error(error, "Failed to parse active timers");
    // Unreadable text is deleted so that the error doesn't return at each load; the history goes
    // with it.
    prefs_.DeleteKey(StorageKey());
    return {};
  }
}

// Brings storage in line with the running list: the saved copy is removed, then added again if the
// timer is active. This way the same call saves a start, a refresh or a pause and deletes a
// cancelled timer. Single-session timers leave no trace, not even in the history.
void ActiveTimersModel::Store(const ActiveTimerConfig& config, bool countsAsStart) {
  if (config.isSingleSession) return;
  StoredTimersModel stored = Load();
  std::erase_if(stored.timers, [&](const ActiveTimer& timer) { return timer.config.timerId == config.timerId; });
  if (const ActiveTimer* running = GetActiveTimer(config.timerId)) stored.timers.push_back(*running);
  if (countsAsStart) {
    auto* entry = FindBy(stored.history, config.timerId, &StoredTimerHistoryModel::timerId);
    // A new entry begins at zero, so the first start is counted as 1.
    if (!entry) entry = &stored.history.emplace_back(config.timerId);
    ++entry->startedCount;
    entry->lastStartTime = time_.GetServerTime();
  }
  prefs_.SetString(StorageKey(), Write(stored).ToText());
  prefs_.Save();
}

}  // namespace velkor::meta
