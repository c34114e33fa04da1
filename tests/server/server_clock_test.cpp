/*
 * Starts a server clock several times on one data folder, with the device's clock wrong in
 * different ways, and compares the server's time with the true one. Only the folder and the device
 * last from run to run, so whatever the clock knows of earlier runs comes from there.
 */
#include "server/server_clock.h"

#include "server/players/accounts.h"
#include "tests/support/temporary_folder.h"

#include <gtest/gtest.h>

#include <vector>

namespace velkor::server {
namespace {

using namespace std::chrono_literals;

constexpr TimeSpan kYear = 365 * 24h, kWeek = 7 * 24h;

TEST(ServerClock, IsNeverFurtherAheadThanTheDevicesClockHasBeen) {
  struct Case {
    const char* name;
    std::vector<TimeSpan> deviceErrors;  // of the device's clock, at each start
    TimeSpan error;                      // of the server's, after the last start
    TimeSpan cheat{0};                   // during the first run
    TimeSpan off = 1h;                   // after each run
  };
  // When the device's clock has been set back, or right again, nobody knows how long the server was off.
  const std::vector<Case> cases{
      {"right", {0h, 0h, 0h}, 0h},
      {"behind from the beginning", {-7 * kYear, -7 * kYear}, -7 * kYear},
      {"behind from the beginning, then right", {-7 * kYear, 0h}, 0h},
      {"behind", {0h, -7 * kYear, -7 * kYear}, -1h},
      {"behind, then right", {0h, -7 * kYear, 0h}, 0h},
      {"ahead", {0h, kWeek, kWeek}, kWeek},
      {"ahead, then right", {kWeek, 0h, 0h, 0h}, kWeek - 1h},
      {"ahead, then right, off for days", {kWeek, 0h, 0h}, kWeek - 3 * 24h, 0h, 3 * 24h},
      {"ahead, then right, off for longer", {kWeek, 0h}, 0h, 0h, 8 * 24h},
      {"ahead, then less", {kWeek, 24h, 24h}, kWeek - 1h},
      {"ahead, behind, then right", {kWeek, -7 * kYear, 0h, 0h}, kWeek - 2h},
      {"years ahead, behind, then right", {20 * kYear, -7 * kYear, 0h, 0h}, 20 * kYear - 2h},
      {"ahead and behind in turn", {kWeek, -7 * kYear, 0h, -7 * kYear, 0h}, kWeek - 4h},
      {"cheat", {0h, 0h, 0h}, 24h, 24h, 14h},
      {"cheat, behind, then right", {0h, -7 * kYear, 0h, 0h}, kWeek - 2h, kWeek},
      {"cheat back", {0h, 0h}, 0h, -kWeek},
  };
  for (const Case& each : cases) {
    SCOPED_TRACE(each.name);
    const TemporaryFolder data;
    ManualClock device;
    const DateTime start = device.UtcNow();
    // The true time, since setting the device's clock leaves its uptime alone.
    const auto now = [&] { return start + device.Uptime(); };
    TimeSpan error{0}, cheat = each.cheat;
    for (const TimeSpan deviceError : each.deviceErrors) {
      device.SetUtcNow(now() + deviceError);
      ServerClock clock(device);
      Accounts accounts(data.Path(), clock);
      // Measured only after the accounts are opened, because they bring the stored times to the
      // clock. In "ahead, then right", the second start goes on from the last stored time and so
      // loses the hour off, leaving a week less 1 hour; later starts lose nothing more.
      error = clock.UtcNow() - now();
      // Hands out the cheat in the first run and zero afterwards.
      clock.shift += std::exchange(cheat, {});
      device.Advance(1h);
      // Creating an account makes the run store something an hour after its start.
      accounts.Create("device", "password");
      device.Advance(each.off);
    }
    EXPECT_EQ(error, each.error);
  }
}

}  // namespace
}  // namespace velkor::server
