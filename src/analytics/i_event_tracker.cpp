/*
 * Turns the device's local wall-clock time into epoch seconds.
 */
#include "analytics/i_event_tracker.h"

#include "base/time/device_clock.h"

namespace velkor::analytics {

int64_t GetCurrentLocalEpochTime(const DeviceClock& clock) {
  // Relabelled as UTC so that UnixSeconds keeps the offset: at UTC+2 the result is 7200 ahead.
  return clock.UtcNow().ToLocal().WithKind(DateTimeKind::Utc).UnixSeconds();
}

}  // namespace velkor::analytics
