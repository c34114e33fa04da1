#pragma once

#include "base/time/date_time.h"
#include "meta/forward.h"

#include <algorithm>
#include <optional>
#include <string>
#include <vector>

namespace velkor::meta {

struct ActiveTimerConfig {
  std::string timerId;
  TimeSpan duration = {};
  std::vector<std::string> timerTags = {};
  bool isSingleSession = true;  // or else it is stored, and runs on while the program doesn't
};
void Describe(Fields& f, ActiveTimerConfig& c);

/// A countdown by the server's clock.
struct ActiveTimer {
  ActiveTimerConfig config;
  DateTime startTime;
  std::optional<DateTime> pauseTime = {};

  /// Never negative.
  TimeSpan GetTimeLeft(DateTime now) const {
    return std::max(startTime + config.duration - pauseTime.value_or(now), TimeSpan::zero());
  }
};
void Describe(Fields& f, ActiveTimer& t);

/// A timer that runs by itself between two dates, for players of some levels.
struct EventTimerConfig {
  std::string timerId;
  std::vector<std::string> timerTags;
  DateTime startDate, endDate;
  std::optional<int> levelMin, levelMax;
};

/// The document "DravioTimers".
struct ActiveTimersConfig {
  std::vector<ActiveTimerConfig> triggeredTimers;  // that actions start by their id
  std::vector<EventTimerConfig> eventTimers;
};
void Describe(Fields& f, ActiveTimersConfig& c);

struct StoredTimerHistoryModel {
  std::string timerId;
  int startedCount = 0;
  DateTime lastStartTime = {};
};

/// What the preferences hold.
struct StoredTimersModel {
  std::vector<ActiveTimer> timers;
  std::vector<StoredTimerHistoryModel> history;
};
void Describe(Fields& f, StoredTimersModel& m);

}  // namespace velkor::meta
