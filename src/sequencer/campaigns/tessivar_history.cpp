/*
 * Keeps two sets of counts and times for events and occurrences: one in the player prefs, which
 * outlasts the program, and one in maps that live as long as the object. Events and occurrences
 * share the same private helpers and differ only in the prefixes of their keys. Counting writes to
 * both sets, and the context of a query picks the one to read.
 */
#include "sequencer/campaigns/tessivar_history.h"

#include "base/log/log.h"
#include "framework/prefs/player_prefs.h"
#include "framework/server_time.h"

namespace velkor::sequencer {

namespace {

constexpr std::string_view kStoredTimeForm = "MM/dd/yyyy HH:mm:ss";

// Devices have these keys, misspellings included.
std::string EventKey(const std::string& id) { return "event_Ever_" + id; }
std::string EventTimeKey(const std::string& id) { return "event_datetime_" + id; }
std::string OccurrenceKey(const std::string& id) { return "ocurrence_Ever_" + id; }
std::string OccurrenceTimeKey(const std::string& id) { return "ocurrence_time_Ever_" + id; }

}  // namespace

void TessivarHistory::IncreaseEventCount(const std::string& eventId) {
  const int count = Count(EventKey(eventId), EventTimeKey(eventId));
  log_.Debug("IncreaseEventCount: {} - {}", eventId, count);
}

int TessivarHistory::GetEventCount(CountingContextType context, const std::string& eventId) const {
  return GetCount(context, EventKey(eventId));
}

int TessivarHistory::GetEventDayPassedCount(const std::string& eventId) const {
  const std::optional<DateTime> last = GetTime(CountingContextType::Ever, EventTimeKey(eventId));
  // Days are cut, not rounded: 47 hours after the last time give 1. Without a server time the
  // result is -1 as well, even if the event has fired.
  return last && time_.IsSet() ? static_cast<int>((time_.GetServerTime() - *last) / std::chrono::days(1)) : -1;
}

void TessivarHistory::IncrementOccurrenceCount(const std::string& occurrenceId) {
  const int count = Count(OccurrenceKey(occurrenceId), OccurrenceTimeKey(occurrenceId));
  log_.Debug("IncrementOccurrenceCount: {} - {}", OccurrenceKey(occurrenceId), count);
}

int TessivarHistory::GetOccurrenceCount(CountingContextType context, const std::string& occurrenceId) const {
  return GetCount(context, OccurrenceKey(occurrenceId));
}

std::optional<DateTime> TessivarHistory::GetOccurrenceTime(CountingContextType context,
                                                           const std::string& occurrenceId) const {
  return GetTime(context, OccurrenceTimeKey(occurrenceId));
}

int TessivarHistory::Count(const std::string& countKey, const std::string& timeKey) {
  // A key that is new to the map starts at 0, so the first call makes it 1.
  ++sessionCounts_[countKey];
  const int count = prefs_.GetInt(countKey) + 1;
  prefs_.SetInt(countKey, count);
  // One text goes to the map and to the prefs, so both times have the same precision. While the
  // server time is not set, the count rises alone and an earlier time stays as it was.
  if (time_.IsSet()) prefs_.SetString(timeKey, sessionTimes_[timeKey] = time_.GetServerTime().ToText(kStoredTimeForm));
  prefs_.DelaySave();
  return count;
}

int TessivarHistory::GetCount(CountingContextType context, const std::string& key) const {
  // Every context other than `Ever` is answered from the session.
  if (context == CountingContextType::Ever) return prefs_.GetInt(key);
  return sessionCounts_.contains(key) ? sessionCounts_.at(key) : 0;
}

std::optional<DateTime> TessivarHistory::GetTime(CountingContextType context, const std::string& key) const {
  const std::string text = context == CountingContextType::Ever ? prefs_.GetString(key)
                           : sessionTimes_.contains(key)        ? sessionTimes_.at(key)
                                                                : "";
  // An empty text means that no time was kept, which is no reason for a warning.
  if (text.empty()) return {};
  const std::optional<DateTime> time = DateTime::Parse(text);
  if (!time) log_.Warn("The stored time {} can't be read, and counts as never.", key);
  return time;
}

}  // namespace velkor::sequencer
