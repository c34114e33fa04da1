#include "base/time/device_clock.h"

#include <ctime>

namespace velkor {
namespace {

TimeSpan Read(clockid_t clock) {
  std::timespec time{};
  clock_gettime(clock, &time);
  return std::chrono::seconds(time.tv_sec) + TimeSpan(time.tv_nsec / 100);
}

}  // namespace

DateTime DeviceClock::UtcNow() const { return DateTime::FromUnix(Read(CLOCK_REALTIME)); }

TimeSpan DeviceClock::Uptime() const { return Read(CLOCK_BOOTTIME); }

}  // namespace velkor
