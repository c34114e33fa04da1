/*
 * Names the fields of timer configs, running timers and stored history for reading and writing,
 * and attaches the rules that config values have to meet.
 */
#include "meta/timers/active_timer.h"

#include "base/reflect/field_rules.h"
#include "base/reflect/json_forms.h"

namespace velkor::meta {

void Describe(Fields& f, ActiveTimerConfig& c) {
  // A player needs some seconds to see it.
  f("TimerId", c.timerId)("Duration", c.duration, AtLeast<10>)("TimerTags", c.timerTags, DefinesForAll<"tag">);
  f("IsSingleSession", c.isSingleSession);
}

void Describe(Fields& f, ActiveTimer& t) { f("Config", t.config)("StartTime", t.startTime)("PauseTime", t.pauseTime); }

static void Describe(Fields& f, EventTimerConfig& c) {
  f("TimerId", c.timerId)("TimerTags", c.timerTags, DefinesForAll<"tag">);
  f("StartDate", c.startDate)("EndDate", c.endDate);
  // Both bounds are optional, and an unset one leaves its side open.
  f("LevelMin", c.levelMin, NotNegative)("LevelMax", c.levelMax, NotNegative);
}

// Both lists define their ids as "timer", so triggered and event timers share one set of ids.
void Describe(Fields& f, ActiveTimersConfig& c) {
  f("TriggeredTimers", c.triggeredTimers, DefinesForAll<"timer", "TimerId">);
  f("EventTimers", c.eventTimers, DefinesForAll<"timer", "TimerId">);
}

static void Describe(Fields& f, StoredTimerHistoryModel& h) {
  f("TimerId", h.timerId)("StartedCount", h.startedCount)("LastStartTime", h.lastStartTime);
}

void Describe(Fields& f, StoredTimersModel& m) { f("Timers", m.timers)("History", m.history); }

}  // namespace velkor::meta
