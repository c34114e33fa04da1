/*
 * Decides when configured timers start and stop, and leaves running them to `ActiveTimersModel`.
 * `CoLoad` gathers the timers from two documents, then `PostLoad` starts a loop that compares the
 * event timers with server time and level once a second. Triggered timers wait for `TriggerTimer`.
 */
#include "meta/timers/active_timer_triggerer.h"

#include "base/containers/collections.h"
#include "base/exceptions.h"
#include "config/configs_map.h"
#include "framework/server_time.h"
#include "meta/timers/active_timers_model.h"
#include "player/player_progress_manager.h"
#include "social/inbox/inbox_news.h"

namespace velkor::meta {

ActiveTimerTriggerer::ActiveTimerTriggerer(CoroutineRunner& runner, config::ConfigsMap& configs,
                                           ActiveTimersModel& timers, const ServerTime& time,
                                           const player::PlayerProgressManager& player)
    : configs_(configs), timers_(timers), time_(time), player_(player), tasks_(runner) {
  configs.PreloadConfigWithKey(config::ConfigKeys::DravioTimers);
}

Task<> ActiveTimerTriggerer::CoLoad() {
  // Ends the loop of an earlier load before its config is replaced.
  tasks_.StopAll();
  const auto timers = co_await configs_.GetYendraConfig<ActiveTimersConfig>(config::ConfigKeys::DravioTimers);
  const auto news = co_await configs_.GetYendraConfig<social::InboxMessagesConfig>(config::ConfigKeys::InboxMessages);
  config_ = timers ? *timers : ActiveTimersConfig();
  for (const social::InboxNewsItem& item : news ? news->messages : std::vector<social::InboxNewsItem>()) {
    // News without an end date gets no timer; without a start date it counts as already begun.
    if (item.endDate)
      config_.eventTimers.push_back(
          {"~Inbox-" + item.id, {"Inbox"}, item.startDate.value_or(DateTime()), *item.endDate, {}, {}});
  }
}

void ActiveTimerTriggerer::PostLoad() { tasks_.Start(CoRunEventTimers()); }

Task<> ActiveTimerTriggerer::CoRunEventTimers() {
  co_await Until([this] { return time_.IsSet(); });
  // Runs before the first check, so that a stored timer is already active when the loop looks for
  // it.
  timers_.ContinueStoredTimers();
  while (!config_.eventTimers.empty()) {
    const DateTime now = time_.GetServerTime();
    const int level = player_.CurrentLevel();
    for (const EventTimerConfig& timer : config_.eventTimers) {
      // The start counts as inside, the end as outside. A missing bound is replaced by the level
      // itself and so passes: at level 12 with a minimum of 10 and no maximum, 10 <= 12 and 12 <=
      // 12 hold.
      const bool isDue = timer.startDate.ToUtc() <= now && now < timer.endDate.ToUtc() &&
                         timer.levelMin.value_or(level) <= level && level <= timer.levelMax.value_or(level);
      // Acts on a change alone; a timer already in the right state is left as it is.
      if (isDue == timers_.IsTimerActive(timer.timerId)) continue;
      isDue ? timers_.RunUntil(timer.timerId, timer.timerTags, timer.endDate) : timers_.CancelTimer(timer.timerId);
    }
    co_await RealSeconds(1);
  }
}

void ActiveTimerTriggerer::TriggerTimer(std::string_view id) {
  const auto* timer = FindBy(config_.triggeredTimers, id, &ActiveTimerConfig::timerId);
  if (!timer) throw ConfigException(fmt::format("There is no triggered timer '{}'.", id));
  // `StartTimer` refuses a timer that is running, hence the refresh.
  timers_.IsTimerActive(id) ? timers_.RefreshTimer(*timer) : timers_.StartTimer(*timer);
}

}  // namespace velkor::meta
