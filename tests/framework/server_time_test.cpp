/*
 * Runs the server time and its waits on a device clock and a frame clock that are moved by hand,
 * both by 10 ms before each run of the loop, so that seconds of waiting cost no real time.
 */
#include "framework/server_time.h"

#include "base/async/task_loop.h"

#include <gtest/gtest.h>

namespace velkor {
namespace {

using namespace std::chrono_literals;

struct ServerTimeTest : testing::Test {
  ManualClock device;
  FrameClock frames;
  TaskLoop loop{frames};
  CoroutineRunner runner{loop, nullptr};
  ServerTime time{device};
  const DateTime noon{2024, 3, 5, 12, 0, 0, DateTimeKind::Utc};

  void Pass(TimeSpan span) {
    for (TimeSpan passed(0); passed < span; passed += 10ms) {
      device.Advance(10ms);
      frames.Advance(0.01);
      loop.Run();
    }
  }
};

TEST_F(ServerTimeTest, FollowsTheServerWhateverTheDeviceShows) {
  // Until a server time is set, the clock stands at the start of year 1, which is this many
  // milliseconds before 1970.
  EXPECT_EQ(time.GetTimeStampMilisecond(), -62'135'596'800'000);
  time.SetServerTime(noon);
  frames.SetTimeScale(0);
  device.SetUtcNow(DateTime(1999, 1, 1));
  Pass(2500ms);
  EXPECT_EQ(time.GetServerTime(), noon + 2500ms);
  time.SetServerTime(noon - 1h);
  Pass(1s);
  EXPECT_EQ(time.GetServerTime(), noon - 1h + 1s);
  time.SetServerTime(DateTime(1970, 1, 1, 0, 0, 0, DateTimeKind::Utc));
  EXPECT_EQ(time.GetTimeStampMilisecond(), 0);
}

TEST_F(ServerTimeTest, WaitsEndAtALookNotBefore) {
  time.SetServerTime(noon);
  TaskHandle past = runner.Start(time.CoWaitUntil(noon - 1h));
  TaskHandle soon = runner.Start(time.CoWaitUntil(noon + 5s));
  TaskHandle tomorrow = runner.Start(time.CoWaitUntil(noon + 24h));
  Pass(980ms);
  // Its time passed an hour ago, yet the wait ends at its first look, one second after the start.
  EXPECT_TRUE(past.IsRunning());
  Pass(20ms);
  EXPECT_FALSE(past.IsRunning());
  Pass(4900ms);
  // At 5.9 s the fifth second is over, but the wait ends with the look at 6 s.
  EXPECT_TRUE(soon.IsRunning());
  Pass(100ms);
  EXPECT_FALSE(soon.IsRunning());
  time.SetServerTime(noon + 24h);
  Pass(1s);
  EXPECT_FALSE(tomorrow.IsRunning());
}

}  // namespace
}  // namespace velkor
