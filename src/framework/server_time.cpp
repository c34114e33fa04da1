/*
 * Reckons the current time as the last reported time plus what a stopwatch has counted since,
 * which is why each report must also restart the stopwatch.
 */
#include "framework/server_time.h"

#include "base/async/task_loop.h"
#include "base/log/log.h"

namespace velkor {

ServerTime::ServerTime(const DeviceClock& clock) : sinceReport_(clock) {}

void ServerTime::SetServerTime(DateTime serverTime) {
  reported_ = serverTime.ToUtc();
  isSet_ = true;
  sinceReport_.Restart();
}

DateTime ServerTime::GetServerTime() const {
  if (isSet_) return reported_ + sinceReport_.Elapsed();
  Logger::Get("DEFAULT").Warn("Getting Server time before it is set");
  return DateTime().WithKind(DateTimeKind::Utc);
}

int64_t ServerTime::GetTimeStampMilisecond() const {
  return std::chrono::round<std::chrono::milliseconds>(GetServerTime().SinceUnixEpoch()).count();
}

// Before the first report the loop goes on for any target above the smallest date, and logs a
// warning at each look.
Task<> ServerTime::CoWaitUntil(DateTime targetTime) const {
  do {
    co_await RealSeconds(0.99);
  } while (targetTime > GetServerTime());
}

}  // namespace velkor
