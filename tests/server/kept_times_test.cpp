/*
 * Checks that waits and running times kept by the server survive restarts, new rules, other time
 * zones and a device clock that is wrong or set back. A table pairs actions with the wait that
 * each imposes, and several tests put the whole table through the same steps; the others follow
 * single boosters, the trail or the daily gift to the second or hour. Begin makes a fresh folder
 * and account, while Restart puts a new server on the same folder, so that only what was stored
 * carries over.
 */
#include "base/files.h"
#include "server/app_requests.h"
#include "server/inventory.h"
#include "server/players/people.h"
#include "server/quests/campaign_quest.h"
#include "tests/server/server_fixture.h"
#include "tests/support/test_content.h"

#include <functional>
#include <optional>
#include <regex>

namespace velkor::server {
namespace {

using namespace std::chrono_literals;

/// Everything that comes again after a while, or ends then. Whatever else the server keeps until some time belongs
/// here.
struct KeptTimesTest : ServerTest {
  // A take that succeeds uses the chance up, so calling it again at once has to return false. Once
  // the wait has passed since then, it has to succeed again.
  struct Case {
    const char* name;
    std::function<bool(KeptTimesTest& test)> take;  // or start: false when it has to wait
    TimeSpan wait;
  };
  static const std::vector<Case> kCases;

  // Gives a case its own folder, server and account, so that nothing taken in one case holds up
  // the next. It has to come first in a test, since data and account are empty until then.
  void Begin() {
    data.emplace();
    Start();
    account = Ask(Request::Post("users/device", Json::Object({{"DeviceId", "device"}})));
    Find()->level = 5;
    Save();
  }
  void Start() {
    server.reset();
    // Emplacing into the same optional keeps the server at the address that the fixture gave to
    // its transport.
    server.emplace(GameServer::Options{.data = data->Path(), .content = content.Folder(), .seed = 1}, clock);
  }
  /// As each call does that changes something.
  void Save() { server->GetWorld().accounts.Link(*Find(), "1001", TokenOf("1001")); }
  // Saving first carries over what a case changed directly on the account, without a request.
  void Restart() {
    Save();
    Start();
  }
  // Changes the time of day alone, as someone setting the device's clock does. Time that really
  // passes is clock.Advance.
  void SetClock(TimeSpan ahead) { clock.SetUtcNow(clock.UtcNow() + ahead); }
  Account* Find() { return server->GetWorld().accounts.Find(account["QvaId"].AsText()); }
  Player Owner() { return {server->GetWorld(), *Find()}; }
  /// A call in a new session, since the last one may have ended.
  Reply Post(const std::string& path, const Json& body = Json::Object()) {
    // Uses Send rather than Ask because the cases judge the status themselves: a refusal is a
    // result here, not a failure.
    return *Send(Request::Post(path, body, StartSession(account)));
  }
  /// Of a reply's body.
  Json Read(const std::string& path, std::string_view key, const Json& body = Json::Object()) {
    return Json::Parse(Post(path, body).body)[key];
  }

  // Watches until no further video is offered, and succeeds only if that made a full day's number.
  // When the day's videos are used up the loop ends at once with 0. The clock moves on 6 seconds
  // with each video.
  bool WatchAllVideos() {
    const Json user = Json::Object({{"UserId", account["QvaId"]}});
    int watched = 0;
    while (const Json id = Read("ad-network/videos", "VideoId", user)) {
      Post(fmt::format("ad-network/videos/{}", id.AsText()), user);
      clock.Advance(6s);
      Post("ad-network/rewards", Json(user).Set("VideoId", id));
      ++watched;
    }
    return watched == server->GetWorld().ReadRules("Publisher")["VideosPerDay"].AsInt();
  }
  bool CollectFriendsGifts() {
    AppRequests requests(server->GetWorld(), "1001");
    const std::vector<AppRequest> gifts = requests.List();
    for (const AppRequest& gift : gifts) requests.Delete(gift.id);
    return !gifts.empty();
  }
  bool StartBooster(std::string_view id) {
    Player player = Owner();
    // A paused booster is still listed here, so it counts as running too. Checking before anything
    // is added keeps a refused call from leaving a spare one in stock.
    if (ConsumablesBlock(player)["Inventory"][id]["TriggeredItems"].Size() > 0) return false;
    AddConsumable(player, id, 1);
    TriggerConsumable(player, id);
    return true;
  }
  void PauseBooster(std::string_view item, bool isPaused) {
    Player player = Owner();
    SetConsumablePaused(player, item, isPaused);
  }
  bool StartTrail() {
    Player player = Owner();
    CampaignQuest trail(server->GetWorld(), player);
    // Ends a trail whose time is over, which would otherwise still count as active in the next
    // line.
    trail.Expire();
    if (trail.IsActive()) return false;
    trail.Join(trail.GetRules().questId);
    return true;
  }
  bool TryWrongCoupons() {
    const Json coupon = Json::Object({{"CouponCode", "wrong"}});
    // While tries are allowed, a wrong code is answered with 464. This first answer decides the
    // result; the five wrong ones after it make sure that the next call finds the coupons closed.
    const bool isOpen = Post("coupon/couponCode", coupon).status == 464;
    for (int i = 0; i < 5; ++i) Post("coupon/couponCode", coupon);
    return isOpen;
  }

  const TestContent content;
  std::optional<TemporaryFolder> data;
  Json account;
};

const std::vector<KeptTimesTest::Case> KeptTimesTest::kCases = {
    {"hourly bonus", [](auto& t) { return t.Post("hourlybonus/collect").status == 200; }, 1h},
    {"daily gift", [](auto& t) { return t.Post("punchcard/claim").status == 200; }, 24h},
    {"gift for coming back", [](auto& t) { return t.Read("triggeredaward/Return", "Result") == "Awarded"; }, 14 * 24h},
    {"rewarded videos", &KeptTimesTest::WatchAllVideos, 24h},
    {"gifts of friends", &KeptTimesTest::CollectFriendsGifts, 24h},
    {"gift to a friend",
     [](auto& t) {
       const Json body = Json::Object({{"Recipients", Json::Array({1002})}});
       const Request gift{network::HttpMethod::Put, "gifts/session/FriendChips", t.StartSession(t.account),
                          body.ToText()};
       // A gift sent too early is still answered with 200, but names no recipients.
       return t.Ask(gift)["Recipients"].Size() > 0;
     },
     24h},
    {"invitation",
     [](auto& t) { return AppRequests(t.server->GetWorld(), "1001").Send(Json::Array(), "Invite", "").Size() > 0; },
     24h},
    {"booster", [](auto& t) { return t.StartBooster("FoxFire"); }, 2min},
    {"trail", &KeptTimesTest::StartTrail, 6 * 24h + 12h},
    {"coupons after wrong ones", &KeptTimesTest::TryWrongCoupons, 10min},
};

TEST_F(KeptTimesTest, NothingIsWonOrLostByAClockThatWasAhead) {
  for (const TimeSpan ahead : {TimeSpan(7 * 24h), TimeSpan(20 * 365 * 24h)}) {
    for (const Case& each : kCases) {
      SCOPED_TRACE(each.name);
      Begin();
      SetClock(ahead);
      EXPECT_TRUE(each.take(*this));
      EXPECT_FALSE(each.take(*this));
      // The time that was reached under the wrong clock must not be lost with it: the wait goes
      // on, neither over already nor longer by the days or years that the clock was ahead.
      SetClock(-ahead);
      EXPECT_FALSE(each.take(*this));
      Restart();
      clock.Advance(each.wait);
      EXPECT_TRUE(each.take(*this));
    }
  }
}

TEST_F(KeptTimesTest, NobodyWaitsForLongerAfterACheatHasSetTheClockBack) {
  for (const Case& each : kCases) {
    SCOPED_TRACE(each.name);
    Begin();
    Post("cheat/timeDelta", Json::Object({{"TimeDeltaCheat", "30.00:00:00"}}));
    EXPECT_TRUE(each.take(*this));
    Post("cheat/timeDelta", Json::Object({{"TimeDeltaCheat", "-30.00:00:00"}}));
    Restart();
    // The two cheats cancel out, 30 days forward and 30 back, so nothing of them may be left after
    // the restart.
    EXPECT_EQ(server->GetWorld().clock.UtcNow(), clock.UtcNow());
    clock.Advance(each.wait);
    EXPECT_TRUE(each.take(*this));
  }
}

TEST_F(KeptTimesTest, AfterAClockThatWasAheadTheTimeBetweenTwoStartsCounts) {
  Begin();
  SetClock(20 * 365 * 24h);
  Restart();
  EXPECT_EQ(Post("punchcard/claim").status, 200);
  SetClock(-20 * 365 * 24h);
  // The server is off during each of these hours and gets no request while it runs, so 24 of them
  // add up to a day only if starting or stopping it is enough to note the device's time.
  for (int hour = 0; hour < 24; ++hour) {
    Start();
    server.reset();
    clock.Advance(1h);
  }
  Start();
  EXPECT_EQ(Post("punchcard/claim").status, 200);
}

TEST_F(KeptTimesTest, WhatRunsIsEndedNeitherByAClockThatWasBehindNorByNewRules) {
  Begin();
  EXPECT_TRUE(StartTrail() && StartBooster("FoxFire") && StartBooster("OwlInk"));
  PauseBooster("OwlInk-0", true);
  Save();
  SetClock(-30 * 24h);
  Start();
  clock.Advance(60s);
  EXPECT_FALSE(StartBooster("FoxFire"));
  Save();
  SetClock(30 * 24h);
  // Rewrites the rules in the test's own content folder, replacing whatever matches. The server
  // started next reads them.
  const auto shorten = [this](const char* rules, const char* duration, const char* shorter) {
    const std::filesystem::path file = content.Folder() / "rules" / rules;
    WriteFile(file, std::regex_replace(*ReadFile(file), std::regex(duration), shorter));
  };
  shorten("Boosters.json", "\"Seconds\": \\d+", "\"Seconds\": 10");
  shorten("Quests.json", "6.12:00:00", "00:00:10");
  Start();
  PauseBooster("OwlInk-0", false);
  // FoxFire has run for 60 seconds before the restart, so 59 more make 119 of its 120, although
  // the new rules would give it only 10.
  clock.Advance(59s);
  EXPECT_FALSE(StartBooster("FoxFire"));
  clock.Advance(1s);
  EXPECT_TRUE(StartBooster("FoxFire"));
  // OwlInk was paused until the last start and has run for 60 seconds since. These 119 make 179,
  // and the next second completes the 180 it was started with.
  clock.Advance(119s);
  EXPECT_FALSE(StartBooster("OwlInk"));
  clock.Advance(1s);
  EXPECT_TRUE(StartBooster("OwlInk"));
  // Six days are less than the six and a half that the trail was started with, but far more than
  // the 10 seconds of the new rules.
  clock.Advance(6 * 24h);
  EXPECT_FALSE(StartTrail());
}

TEST_F(KeptTimesTest, NothingComesEarlierInAnotherTimeZone) {
  for (const Case& each : kCases) {
    SCOPED_TRACE(each.name);
    Begin();
    Owner().SetTimeZone("14:00:00");
    EXPECT_TRUE(each.take(*this));
    // Going from 14 hours ahead to 11 behind moves the local date without any time passing, so
    // waits have to be counted in elapsed time and not by local midnights.
    for (const char* zone : {"-11:00:00", "14:00:00", "00:00:00"}) {
      Owner().SetTimeZone(zone);
      EXPECT_FALSE(each.take(*this)) << zone;
    }
    clock.Advance(each.wait);
    EXPECT_TRUE(each.take(*this));
  }
}

TEST_F(KeptTimesTest, APausedBoosterKeepsItsTimeWhenTheClockIsSetBack) {
  Begin();
  SetClock(7 * 24h);
  StartBooster("FoxFire");
  clock.Advance(30s);
  PauseBooster("FoxFire-0", true);
  SetClock(-7 * 24h);
  PauseBooster("FoxFire-0", false);
  // With the 30 seconds before the pause this makes 119 of 120.
  clock.Advance(89s);
  EXPECT_FALSE(StartBooster("FoxFire"));
  clock.Advance(1s);
  EXPECT_TRUE(StartBooster("FoxFire"));
}

}  // namespace
}  // namespace velkor::server
