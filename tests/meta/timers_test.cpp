/*
 * Runs timers in a started program whose clock the tests move by hand, and checks when they end,
 * what is left of them and what is stored. Sleep lets time pass and then runs frames, in which the
 * model notices the timers that are over. Another StartAtHome is a restart on the same clock and
 * preferences, while a reset signal with a new account id stands for a change of player.
 */
#include "framework/event_manager.h"
#include "framework/prefs/player_prefs.h"
#include "framework/server_time.h"
#include "meta/timers/active_timers_model.h"
#include "player/player_progress_manager.h"
#include "tests/support/edited_program_fixture.h"

namespace velkor::meta {
namespace {

using namespace std::chrono_literals;

struct TimersTest : EditedProgramTest {
  ActiveTimersModel& Timers() { return Get<ActiveTimersModel>(); }
  /// Rounded; -1 for one that doesn't run.
  int64_t MinutesLeft(std::string_view id) {
    const ActiveTimer* timer = Timers().GetActiveTimer(id);
    // Rounding absorbs the seconds that running frames takes, so 60 minutes less a Sleep of 20
    // still reads as 40.
    return timer ? std::chrono::round<std::chrono::minutes>(Timers().GetTimeLeft(*timer)).count() : -1;
  }
  /// No frames run meanwhile, as in the background.
  void Sleep(TimeSpan span) {
    clock.Advance(span);
    RunFor(1.2);
  }
};

TEST_F(TimersTest, FollowTheServersClockAndStandStillWhilePaused) {
  StartAtHome();
  std::string finished;
  const Subscription watch =
      Timers().FinishedSignal().AddListener([&](const ActiveTimer& timer) { finished += timer.config.timerId; });
  Timers().StartTimer({"A", 60min});
  Timers().StartTimer({"B", 60min});

  const DateTime now = clock.UtcNow();
  // Setting the device's clock is not the same as time passing: five hours ahead, A still has its
  // 60 minutes.
  clock.SetUtcNow(now + 5h);
  RunFrame();
  EXPECT_EQ(MinutesLeft("A"), 60);
  clock.SetUtcNow(now);

  Sleep(20min);
  EXPECT_EQ(MinutesLeft("A"), 40);
  Timers().PauseTimer("B", Get<ServerTime>().GetServerTime());
  // A had 40 minutes left and ends within these 50; B is paused and keeps its 40.
  Sleep(50min);
  EXPECT_EQ(finished, "A");
  EXPECT_EQ(MinutesLeft("B"), 40);

  Timers().UnpauseTimer({"B", 40min});
  Sleep(30min);
  EXPECT_EQ(MinutesLeft("B"), 10);
  Sleep(10min);
  EXPECT_EQ(finished, "AB");
}

TEST_F(TimersTest, StoredOnesRunOnWhileTheProgramDoesNot) {
  StartAtHome();
  // The last argument, false, makes a timer outlast the program; SingleSession below leaves it out
  // and is gone after the restart.
  for (const char* id : {"Long", "Paused", "Cancelled"}) Timers().StartTimer({id, 60min, {"Tag"}, false});
  Timers().StartTimer({"Short", 10min, {}, false});
  Timers().StartTimer({"SingleSession", 60min});
  Timers().PauseTimer("Paused", Get<ServerTime>().GetServerTime());
  Timers().CancelTimer("Cancelled");
  RunFrame();

  // Long has 60 - 25 = 35 minutes left afterwards, Short with its 10 is over, and Paused keeps all
  // 60.
  clock.Advance(25min);
  StartAtHome();
  EXPECT_EQ(MinutesLeft("Long"), 35);
  EXPECT_EQ(MinutesLeft("Paused"), 60);
  for (const char* id : {"Cancelled", "Short", "SingleSession"}) EXPECT_EQ(MinutesLeft(id), -1) << id;
  EXPECT_TRUE(Timers().IsAnyTimerActiveWithTag("Tag"));
  // Taking a stored timer up again doesn't count as another start.
  for (const char* id : {"Long", "Short"}) EXPECT_EQ(Timers().GetHistory(id).value().startedCount, 1) << id;

  // Breaks off inside the list, so it can't be parsed; starting a timer and recording its history
  // must work all the same.
  Get<PlayerPrefs>().SetString("dravio_timers_" + Get<player::PlayerProgressManager>().AccountId(), R"({"Timers": [)");
  Timers().StartTimer({"AfterDamage", 60min, {}, false});
  EXPECT_TRUE(Timers().GetHistory("AfterDamage"));
}

TEST_F(TimersTest, AnotherPlayerEndsEachOnceThoughItStartsAnew) {
  StartAtHome();
  int ended = 0;
  const Subscription repeat = Timers().FinishedSignal().AddListener([&](const ActiveTimer& timer) {
    // The limit of 5 lets a reset that also ended the restarted timers fail the test instead of
    // running forever.
    if (timer.config.timerId == "A" && ++ended < 5) Timers().StartTimer(timer.config);
  });
  Timers().StartTimer({"A", 60min});
  Get<EventManager>().resetPlayerStateSignal.Dispatch();
  EXPECT_EQ(ended, 1);
}

TEST_F(TimersTest, StoredOnesContinueWhenTheirPlayerComesBack) {
  StartAtHome();
  auto& player = Get<player::PlayerProgressManager>();
  const std::string first = player.AccountId();
  // The reset comes while the old account id is still set, and stored timers are taken up once the
  // new id is known, since they are kept under a key that contains it.
  const auto change = [&](const std::string& account) {
    Get<EventManager>().resetPlayerStateSignal.Dispatch();
    player.SetAccountId(account);
    Timers().ContinueStoredTimers();
  };
  Timers().StartTimer({"Offer", 30min, {}, false});
  Sleep(20min);
  change("another");
  EXPECT_EQ(MinutesLeft("Offer"), -1);
  EXPECT_FALSE(Timers().GetHistory("Offer"));
  Timers().StartTimer({"Offer", 30min, {}, false});
  // Both players have an Offer of their own: the first one's continues at 30 - 20 = 10 minutes,
  // the other's at 30.
  change(first);
  EXPECT_EQ(MinutesLeft("Offer"), 10);
  change("another");
  EXPECT_EQ(MinutesLeft("Offer"), 30);
}

TEST_F(TimersTest, ThoseOfAnOlderVersionContinueForThePlayerWhoStartedThem) {
  StartAtHome();
  Timers().StartTimer({"Offer", 30min, {}, false});
  const std::string key = "dravio_timers_" + Get<player::PlayerProgressManager>().AccountId();
  auto& prefs = Get<PlayerPrefs>();
  // Moves the entry from the account's key to the one without an account id, so the next start
  // finds what an older version left.
  prefs.SetString(PlayerPrefsKey::dravio_timers, prefs.GetString(key));
  prefs.DeleteKey(key);
  prefs.Save();
  RunFrame();

  clock.Advance(10min);
  StartAtHome();
  EXPECT_EQ(MinutesLeft("Offer"), 20);
  EXPECT_FALSE(Get<PlayerPrefs>().HasKey(PlayerPrefsKey::dravio_timers)) << "or the next account would get them, too";
}

TEST_F(TimersTest, EventTimersRunBetweenTheirDatesForTheirLevels) {
  Edit("DravioTimers", R"({"EventTimers": [
      {"TimerId": "All", "StartDate": "2024-03-05T13:00:00Z", "EndDate": "2024-03-05T15:00:00Z"},
      {"TimerId": "Veterans", "StartDate": "2024-03-05T13:00:00Z", "EndDate": "2024-03-05T15:00:00Z", "LevelMin": 9}]})");
  Edit("InboxMessages", R"({"Messages": [{"Id": "Fair", "EndDate": "2024-03-05T14:00:00Z"}, {"Id": "Always"}]})");
  StartAtHome();
  // The message ends at 14:00, so the program starts at 12:00. After 90 minutes it is 13:30: All
  // runs until 15:00 and has 90 left, while Veterans asks for level 9, which this player lacks.
  EXPECT_EQ(MinutesLeft("~Inbox-Fair"), 120);
  EXPECT_FALSE(Timers().IsTimerActive("~Inbox-Always"));
  EXPECT_EQ(MinutesLeft("All"), -1);
  Sleep(90min);
  EXPECT_EQ(MinutesLeft("All"), 90);
  EXPECT_EQ(MinutesLeft("Veterans"), -1);
  Sleep(90min);
  EXPECT_EQ(MinutesLeft("All"), -1);
}

}  // namespace
}  // namespace velkor::meta
