/*
 * Stores the device's uptime per key at Start and gives the difference to the present uptime as a
 * load time.
 */
#include "analytics/events/multi_step_timer.h"

#include "base/log/static_logger.h"

namespace velkor::analytics {

void MultiStepTimer::Start(std::string_view key, bool forceRestart) {
  if (forceRestart || !starts_.Contains(key)) starts_[key] = clock_.Uptime();
}

int64_t MultiStepTimer::GetTimeMiliseconds(std::string_view key, bool removeTimer) {
  const TimeSpan* start = starts_.Find(key);
  if (!start) {
    QvLog::LogError("GetTime on a non-existent timer, for key: {}", key);
    return 0;
  }
  const TimeSpan elapsed = clock_.Uptime() - *start;
  // `elapsed` is worked out first because removal ends the entry that `start` points to.
  if (removeTimer) starts_.Remove(key);
  // Whole milliseconds: 1.9 ms gives 1.
  return elapsed / std::chrono::milliseconds(1);
}

}  // namespace velkor::analytics
