// What the game has promised at one visit, it keeps at the next: across midnight, on other days and after weeks.

#include "base/text/number_format.h"
#include "config/texts/localized_text.h"
#include "meta/punch_cards/pellaq_controller.h"
#include "meta/saga/friends/saga_leaderboards.h"
#include "meta/saga/model/saga_map.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "tests/meta/saga_challenge_fixture.h"

#include <map>

namespace velkor::meta {
namespace {

using namespace std::chrono_literals;
using testing::Contains, testing::Not, testing::SizeIs;

/// A player who leaves the game and comes back later. The first visit is at noon.
struct LaterVisitsTest : SagaChallengeTest {
  // The dialogs have to stay open until CloseDialogs has read their names, so the fixture must not
  // dismiss messages by itself.
  LaterVisitsTest() {
    showsLobbyPrompts = true;
    dismissesMessages = false;
  }
  /// Starts the game so long after the last start, and closes what opens by itself. Answers the dialogs' names.
  Names Visit(TimeSpan later) {
    StopProgram();
    // Counts from the start of the last visit, not from the current time. What was played in
    // between does not shift the hour: 24h after a visit at noon is noon again.
    clock.SetUtcNow(lastVisit_ += later);
    StartProgram();
    EXPECT_TRUE(ArriveHome());
    return CloseDialogs();
  }
  // Closes one dialog after another until the lobby has been at rest for 30 frames in a row. Any
  // frame that is not at rest starts the count again, so a dialog that opens a little later is
  // still caught.
  Names CloseDialogs() {
    Names names;
    const auto isAtRest = [this] { return IsHome() && Get<ui::IDialogQueueManager>().AreDialogsFinished(); };
    for (int restingFrames = 0; restingFrames < 30; RunFrame()) {
      restingFrames = isAtRest() ? restingFrames + 1 : 0;
      const std::string name = OpenDialog();
      if (name.empty()) continue;
      names.push_back(name);
      Get<ui::IDialogQueueManager>().CloseCurrentDialog(true);
      // Waits until the dialog has gone; otherwise the next round would list the same one twice.
      RunUntil([&] { return OpenDialog() != name; }, 5);
    }
    return names;
  }
  // The first visit creates the account, and the second lets the program load the changed level.
  void MakePlayer(int level) {
    Visit(0h);
    ServerAccount().level = level;
    Visit(0h);
  }
  void SignIn() {
    Get<network::ISignInFlow>().Login("test");
    RunFor(5);
    CloseDialogs();
  }

  /// Opens the daily gift, waits, and collects it. Answers the chips that it showed and those that came.
  std::pair<std::string, std::string> CollectDailyGift(double secondsUntilCollected = 0) {
    // Read before the dialog opens, so that the difference at the end is exactly what the gift has
    // brought.
    const Decimal before = ServerChips();
    EXPECT_TRUE(Get<PellaqController>().TryShowPellaqDialog(true));
    EXPECT_TRUE(RunUntil([this] { return !OpenDialog().empty() && FindActive("Award0/Amount"); }, 10));
    const std::string shown = TextOf("Award0/Amount");
    RunFor(secondsUntilCollected);
    EXPECT_TRUE(Tap("Frame/Ok"));
    EXPECT_TRUE(RunUntil([this] { return !Get<PellaqController>().IsShowing(); }, 20));
    // The same form as the text on the dialog, so a caller can compare the two strings directly.
    return {shown, "+" + FormatNumber(ServerChips() - before)};
  }

  /// Answers whether the inbox had gifts of friends, and offered to send them some.
  std::pair<bool, bool> TakeAndSendGifts() {
    Get<sequencer::IActionRouter>().StartAction(sequencer::EventActionPreset::Inbox);
    RunFor(2);
    const auto press = [this](std::string_view title) {
      // Goes through the rows from 1 until one is missing, which means that no row has this title.
      for (int number = 1;; ++number) {
        const std::string row = fmt::format("InboxDialog/Row{}", number);
        const GameObject* view = FindActive(row);
        if (!view) return false;
        if (view->Require<config::LocalizedText>("Title").Key() == title) return bool(Tap(row + "/Button"));
      }
    };
    const bool hasGifts = press("INBOX/ALL_GIFTS_TITLE");
    // The offer to send gifts may not come at all. In that case the wait ends after 5 seconds and
    // the answer is false.
    const bool maySend = RunUntil([this] { return FindActive("GenericDialog/Ok"); }, 5) && Tap("GenericDialog/Ok");
    RunFor(3);
    CloseDialogs();
    return {hasGifts, maySend};
  }

  /// The nodes before each friend on the map.
  std::map<std::string, int> FindFriends() {
    std::map<std::string, int> friends;
    // The task writes into the local map, so it has to finish before this method returns.
    const TaskHandle search = Get<CoroutineRunner>().Start(CoFindFriends(friends));
    EXPECT_TRUE(RunUntil([&] { return !search.IsRunning(); }, 10));
    return friends;
  }

 private:
  Task<> CoFindFriends(std::map<std::string, int>& friends) {
    // Turns places within a zone into places on the whole map. If the earlier zones have 10 nodes
    // and a friend has completed 3 in this one, the place is 13. For a friend listed in several
    // zones the last one counts.
    int earlierNodes = 0;
    for (const SagaMapZoneConfig& zone : Get<SagaMap>().Config().zones) {
      for (const ZoneLeaderboardItem& row : co_await Get<SagaLeaderboards>().CoGetZoneLeaderboard(zone.zoneId)) {
        if (!row.isSelf) friends[row.user.firstName] = earlierNodes + row.numCompletedNodes;
      }
      earlierNodes += static_cast<int>(zone.nodes.size());
    }
  }

  DateTime lastVisit_ = clock.UtcNow();
};

TEST_F(LaterVisitsTest, AGiftThatWasShownBeforeMidnightComesAsShownAndTheNextOneToo) {
  MakePlayer(10);
  CollectDailyGift();
  // From noon this leads to 23:59:30 on the next day. The 60 seconds of waiting below then cross
  // midnight between showing and collecting.
  Visit(24h + 11h + 59min + 30s);
  const auto [shown, collected] = CollectDailyGift(60);
  EXPECT_EQ(collected, shown);
  ASSERT_TRUE(RunUntil([this] { return Get<PellaqController>().IsAvailableToday(); }, 10)) << "a new day has begun";
  CloseDialogs();
  const auto [nextShown, nextCollected] = CollectDailyGift();
  EXPECT_EQ(nextCollected, nextShown);
  // The gift of the new day differs from the last, so the day before was counted as collected.
  EXPECT_NE(nextShown, shown);
  EXPECT_FALSE(Get<PellaqController>().IsAvailableToday());
}

TEST_F(LaterVisitsTest, WhatComesDailyDoesNotWaitForTheHourOfTheDayBefore) {
  MakePlayer(10);
  SignIn();
  // From noon these visits fall at 21:00, 20:15 and 13:15 on three successive days. The last two
  // come less than 24 hours after the one before, yet each is a new day.
  for (const TimeSpan later : {TimeSpan(24h + 9h), TimeSpan(23h + 15min), TimeSpan(17h)}) {
    SCOPED_TRACE(ToText(later));
    Visit(later);
    EXPECT_TRUE(FindActive("OfferWidget"));
    EXPECT_EQ(TakeAndSendGifts(), std::pair(true, true));
  }
}

// The gaps grow to 60 days in all. Nobody may fall back or vanish, somebody has to move at each
// visit, and Dora stays behind Chiyo even near the end.
TEST_F(LaterVisitsTest, FriendsGoOnAlongTheMapUpToItsEnd) {
  MakePlayer(10);
  SignIn();
  std::map<std::string, int> before = FindFriends();
  ASSERT_THAT(before, SizeIs(3));
  for (const TimeSpan later : {24h * 7, 24h * 23, 24h * 30}) {
    SCOPED_TRACE(ToText(later));
    Visit(later);
    std::map<std::string, int> now = FindFriends();
    EXPECT_NE(now, before);
    for (const auto& [name, place] : before) EXPECT_GE(now[name], place) << name;
    EXPECT_LT(now["Dora"], now["Chiyo"]);
    before = std::move(now);
  }
  EXPECT_THAT(before, SizeIs(3));
}

// 13 days away are not enough and 14 are. The short break afterwards shows that the greeting does
// not repeat.
TEST_F(LaterVisitsTest, WhoeverWasAwayForWeeksIsGreetedWithAGift) {
  MakePlayer(10);
  Visit(24h);
  EXPECT_THAT(Visit(24h * 13), Not(Contains("AwardDialog")));
  EXPECT_THAT(Visit(24h * 14), Contains("AwardDialog"));
  EXPECT_THAT(Visit(24h * 2), Not(Contains("AwardDialog")));
}

TEST_F(LaterVisitsTest, ATrailThatHasRunOutSaysSoOnce) {
  OfferQuestCampaign();
  // A chance of 1 makes the spin below certain to bring a symbol, so there is something to lose
  // when the trail runs out.
  server.GetWorld().questRules.symbolChances = {1};
  MakePlayer(4);
  ASSERT_TRUE(OpenSlot());
  Force({"NoWin"});
  ASSERT_TRUE(Spin());
  EXPECT_THAT(Visit(23h), Not(Contains("QuestOverDialog")));
  EXPECT_THAT(Visit(24h * 30), Contains("QuestOverDialog"));
  EXPECT_THAT(Visit(24h * 30), Not(Contains("QuestOverDialog"))) << "nothing was lost since";
}

TEST_F(LaterVisitsTest, ATrailThatRunsOutInTheOpenGameSaysSoOnlyIfItHadWisps) {
  OfferQuestCampaign();
  // The trail lasts as long as the wait of 40 seconds below, so it runs out while the slot is
  // still open.
  server.GetWorld().questRules.duration = 40s;
  MakePlayer(4);
  for (const bool hasWisps : {false, true}) {
    // A chance of 0 leaves the player without wisps and the end goes unmentioned; with 1 it is
    // told exactly once.
    server.GetWorld().questRules.symbolChances = {hasWisps ? 1.f : 0.f};
    Visit(24h);
    ASSERT_TRUE(OpenSlot());
    Force({"NoWin"});
    ASSERT_TRUE(Spin());
    RunFor(40);
    ASSERT_TRUE(LeaveSlot());
    const Names dialogs = CloseDialogs();
    EXPECT_EQ(std::ranges::count(dialogs, "QuestOverDialog"), hasWisps ? 1 : 0);
  }
}

TEST_F(LaterVisitsTest, AChallengeWhoseMachineWasTakenOffGoesOnInTheNewOne) {
  CreatePlayer({"z1_n1", "z1_n2"});
  server::Player player = ServerPlayer();
  // The challenge is started on the server while the rules still name the old machine.
  server::Journey(player).Start(IdOf("z1_n3"), false);
  // As docs/adding-a-slot.md says.
  const std::string before = "OwlHours", after = "LanternMoor";
  server::JsonFiles::File& rules = *server.GetWorld().files.Find("content/rules/Saga.json");
  std::string text = rules.json.ToText();
  // The search goes on from the replaced text. That ends only because the new name does not
  // contain the old one.
  for (size_t at = 0; (at = text.find(before, at)) != std::string::npos;) text.replace(at, before.size(), after);
  rules = {Json::Parse(text), {}};
  // The client's document needs the same change as the server's rules, or the two would name
  // different machines.
  documents.EditText("SagaChallengesLanternMire", before, after);

  Visit(24h);
  game = after;
  ASSERT_TRUE(OpenSlot());
  CloseDialogs();
  EXPECT_FALSE(FindActive("SagaWidget/Warning"));
  // The challenge has kept its 30 spins, and the spin in the new machine counts towards it.
  EXPECT_EQ(TextOf("SagaWidget/Plate/Text"), "30 spins left");
  Force({"BigWin"});
  ASSERT_TRUE(Spin());
  EXPECT_EQ(TextOf("SagaWidget/Plate/Text"), "29 spins left");
}

}  // namespace
}  // namespace velkor::meta
