#pragma once

#include "base/reflect/inject.h"
#include "sequencer/campaigns/tessivar_config.h"
#include "sequencer/forward.h"

#include <map>
#include <optional>
#include <string>

namespace velkor::sequencer {

/// How often and when each trigger has fired and each occurrence was counted. Times are the server's, to the second.
class TessivarHistory {
 public:
  INJECT(TessivarHistory(PlayerPrefs& prefs, const ServerTime& time, Named<Logger, "TESSIVAR"> log))
      : prefs_(prefs), time_(time), log_(log) {}

  void IncreaseEventCount(const std::string& eventId);
  int GetEventCount(CountingContextType context, const std::string& eventId) const;
  /// Whole days since it last fired; -1 if it never has.
  int GetEventDayPassedCount(const std::string& eventId) const;

  void IncrementOccurrenceCount(const std::string& occurrenceId);
  int GetOccurrenceCount(CountingContextType context, const std::string& occurrenceId) const;
  /// Empty if it never occurred.
  std::optional<DateTime> GetOccurrenceTime(CountingContextType context, const std::string& occurrenceId) const;

 private:
  /// Returns the stored count.
  int Count(const std::string& countKey, const std::string& timeKey);
  int GetCount(CountingContextType context, const std::string& key) const;
  std::optional<DateTime> GetTime(CountingContextType context, const std::string& key) const;

  PlayerPrefs& prefs_;
  const ServerTime& time_;
  Logger& log_;
  // By the keys of their stored counterparts.
  std::map<std::string, int> sessionCounts_;
  std::map<std::string, std::string> sessionTimes_;
};

}  // namespace velkor::sequencer
