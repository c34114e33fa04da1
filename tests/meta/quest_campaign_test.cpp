// The sample campaign in the whole client.

#include "base/files.h"
#include "framework/event_manager.h"
#include "games/slots/model/basic_slots_signals.h"
#include "meta/consumables/model/pending_consumables.h"
#include "player/player_progress_manager.h"
#include "sequencer/playback/event_executor.h"
#include "sequencer/routing/i_action_router.h"
#include "server/inventory.h"
#include "server/quests/quest_engine.h"
#include "social/auth/social_auth_flow_controller.h"
#include "tests/meta/quest_fixture.h"
#include "ui/effects/line_builders.h"
#include "ui/navigation/i_root_elements.h"

#include <gmock/gmock.h>

namespace velkor::meta {
namespace {

using namespace std::chrono_literals;
using server::Trouble;
using slots::SpinState;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

struct QuestCampaignTest : QuestTest {
  // Angle of the wedge that fills the meter. It is 0 when empty, and one point of the four that
  // the first milestone needs gives 90.
  float MeterAngle() { return FindActive("QuestWidget/Meter")->Require<ui::SpriteWheelWedge>().Angle(); }
  /// The amounts on the prize panel, once for each time that it appears.
  std::vector<std::string> SpinAndReadPrizes() {
    std::vector<std::string> prizes;
    Force({"NoWin"});
    EXPECT_TRUE(Tap("SpinButton"));
    // A prize is noted when the panel changes from hidden to shown, not in each poll, so a panel
    // that stays up for many frames counts once. Two prizes of the same amount count as two, as
    // long as the panel is seen hidden between them. With no prize the list is empty when the
    // reels wait for input.
    bool wasShown = false;
    EXPECT_TRUE(RunUntil([&] {
      const bool isShown = FindActive("QuestWidget/Prize");
      if (isShown && !wasShown) prizes.push_back(TextOf("Prize/Chips/Amount"));
      wasShown = isShown;
      return IsIn(SpinState::WaitingForInput);
    }));
    return prizes;
  }
  // A failed ASSERT_TRUE leaves this helper but not the test that called it.
  void SignIn() {
    Get<social::ISocialAuthFlowController>().Login("test");
    RunFor(5);
    ASSERT_TRUE(Get<social::ISocialAuthFlowController>().IsLoggedIn());
  }
  void OpenDialog() {
    ASSERT_TRUE(Tap("QuestWidget/Button"));
    RunFor(1);
  }
  // Starts the program on the account and documents as they are now, so Join, OfferCampaign and
  // EditText usually come before it. A test that calls them afterwards wants the client to be
  // behind the server.
  void Reopen() {
    StartProgram();
    ASSERT_TRUE(OpenSlot());
  }
};

TEST_F(QuestCampaignTest, AStartGoesOnWhenTheListOfDocumentsIsRefusedOnce) {
  // A quest in progress is needed here: without one the start would have nothing to recover and
  // would not depend on the refused list.
  Join(12, 2);
  server.Misbehave({.path = "yendra/manifest", .trouble = Trouble::Status, .status = 404});
  StartProgram();
  EXPECT_TRUE(ArriveHome()) << "recovery reads the quest, which needs a document from that list";
}

TEST_F(QuestCampaignTest, WispsLandAndFillTheMeterAndARestartShowsTheServersProgress) {
  // Two wisps per spin: both are found on the reels while the meter is still at 0, and it moves
  // only once they have flown. Two of the four points make 180 degrees.
  OfferCampaign(2);
  Reopen();
  EXPECT_EQ(TextOf("QuestWidget/Word"), "7 days");
  Force({"NoWin"});
  ASSERT_TRUE(Tap("SpinButton"));
  ASSERT_TRUE(RunUntil([this] { return FindActive("WispTrail1_1_0/Body") && FindActive("WispTrail1_1_1/Body"); }));
  EXPECT_EQ(MeterAngle(), 0);
  ASSERT_TRUE(WaitFor(SpinState::WaitingForInput));
  EXPECT_FALSE(FindActive("WispTrail1_1_0/Body")) << "it has flown away";
  EXPECT_EQ(MeterAngle(), 180);

  // Changes the progress on the server alone, so what the new start shows cannot come from the
  // spin before. The two milestones already passed must not bring their prizes again.
  Join(12, 2);
  Reopen();
  RunFor(1);
  EXPECT_TRUE(FindActive("Holder/Mill"));
  EXPECT_EQ(MeterAngle(), 90);
  EXPECT_FALSE(FindActive("QuestWidget/Prize"));
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(QuestCampaignTest, TheWidgetMayBeNamedByTheOlderKey) {
  // The texts to be replaced are matched as they stand, without spaces, and the edit comes before
  // the program reads the document.
  documents.EditText("WispTrail",
                     R"("RootElementDefinition":{"ConfigId":"QuestWidget","BindingModules":["campaignquestwidget"]})",
                     R"("RootElement":"QuestWidget")");
  Join(12, 2);
  Reopen();
  RunFor(1);
  EXPECT_TRUE(FindActive("Holder/Mill"));
}

TEST_F(QuestCampaignTest, TheWidgetAppearsInTheLobbyAsSoonAsTheQuestIsJoined) {
  OfferCampaign();
  // At level 1 the quest is offered but not joined, so the lobby has no widget.
  ServerAccount().level = 1;
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  RunFor(1);
  EXPECT_FALSE(FindActive("QuestWidget"));
  // The level is raised on the server, then in the client's manager, and the signal comes last, so
  // whoever hears it finds both sides at level 2.
  ServerAccount().level = 2;
  Get<player::PlayerProgressManager>().UpdateUserLevel(2);
  Get<EventManager>().updatedUserLevelSignal.Dispatch(2);
  ASSERT_TRUE(RunUntil([this] { return FindActive("Holder/Gate"); }, 5));
  RunFor(1);
  OpenDialog();
  EXPECT_TRUE(FindActive("Milestone_0/Next"));
}

TEST_F(QuestCampaignTest, AJoinThatFailsIsTriedAgainAndDisturbsNobody) {
  for (const bool failsOnce : {true, false}) {
    SCOPED_TRACE(failsOnce);
    OfferCampaign();
    // Removes what the first round has joined, or the second would start with an active quest and
    // never need the request.
    ServerAccount().areas.Remove("CampaignQuest");
    // One failure, or with 0 failures without end until Behave. In the second case the quest is
    // still merely available after 90 seconds, and the retry that succeeds may take up to 130
    // seconds more to come.
    server.Misbehave({.path = "quest/v2/participate", .trouble = Trouble::Status, .times = failsOnce ? 1 : 0});
    StartProgram();
    ASSERT_TRUE(ArriveHome());
    if (!failsOnce) {
      RunFor(90);
      EXPECT_EQ(Displayed()->Mode(), QuestMode::Available);
      server.Behave();
    }
    EXPECT_TRUE(RunUntil([this] { return Displayed()->Mode() == QuestMode::Active; }, failsOnce ? 10 : 130));
    // The failures stay silent in both rounds: the player sees no message.
    EXPECT_THAT(messages, IsEmpty());
  }
}

TEST_F(QuestCampaignTest, APrizeIsShownThoughTheFirstReplyToItsSpinIsLost) {
  // One point short of the end, so the spin whose reply is lost earns the last prize. It must
  // appear exactly once, neither lost with the first reply nor repeated.
  Join(29, 3);
  LoseReplyOnce("/spin");
  Reopen();
  EXPECT_THAT(SpinAndReadPrizes(), ElementsAre("10,000"));
}

TEST_F(QuestCampaignTest, APrizeThatHasGrownWithTheLevelIsShownAfterTheNextSpin) {
  OfferCampaign();
  Reopen();
  // Reads the first award of the first milestone from the client's state, so `offered` is what the
  // player was shown before the spin.
  const auto gate = [this] { return Displayed()->State().milestones.at(0).awards.value().at(0).value; };
  const Decimal offered = gate();
  // Raised on the server alone; the client learns of the larger prize from the reply to the spin.
  ServerAccount().level = 40;
  ASSERT_TRUE(SpinWithoutWin());
  EXPECT_GT(gate(), offered);
  EXPECT_EQ(Displayed()->State().Points(), 1);
}

TEST_F(QuestCampaignTest, MilestonesThatASpinLeavesOutStay) {
  OfferCampaign();
  // Passes requests on to the test server and changes the replies to spins alone. The shortened
  // quest is put back from the inside out: into Actives, then QuestsV2, then the body.
  interceptor = [this](const server::HttpRequest& request) {
    server::HttpReply reply = server.Answer(request);
    if (!request.path.ends_with("/spin")) return reply;
    Json spin = Json::Parse(reply.body), quests = spin["QuestsV2"], quest = quests["Actives"][0];
    quest.Remove("Milestones");
    reply.body = spin.Set("QuestsV2", quests.Set("Actives", Json::Array({quest}))).ToText();
    return reply;
  };
  Reopen();
  ASSERT_TRUE(SpinWithoutWin());
  EXPECT_EQ(Displayed()->State().Points(), 1);
  // The points come from the shortened reply, the milestones from what the client knew before; a
  // reply that replaced the whole state would leave none.
  EXPECT_EQ(Displayed()->State().milestones.size(), kPoints.size());
}

TEST_F(QuestCampaignTest, TheWidgetIsHiddenOnlyInGamesThatDoNotCount) {
  // Takes LanternMoor, the game that OpenSlot opens first, off the list of games that count. The
  // widget is missing there, but present in the lobby and in OwlHours, which is still listed.
  documents.EditText("WispTrail", R"("SlotGames":["LanternMoor",)", R"("SlotGames":[)");
  Join(0, 0);
  Reopen();
  RunFor(1);
  EXPECT_FALSE(FindActive("Holder/Gate"));
  ASSERT_TRUE(LeaveSlot());
  EXPECT_TRUE(RunUntil([this] { return FindActive("Holder/Gate"); }, 5));
  game = "OwlHours";
  ASSERT_TRUE(OpenSlot());
  EXPECT_TRUE(RunUntil([this] { return FindActive("Holder/Gate"); }, 5));
}

TEST_F(QuestCampaignTest, AWidgetThatIsDestroyedDuringTheLastMilestoneLeavesNoBoosterPending) {
  Join(29, 3);
  Reopen();
  Force({"NoWin"});
  ASSERT_TRUE(Tap("SpinButton"));
  // The booster of the last milestone is already counted as pending while its prize is being
  // presented. This is the moment at which the widget is taken away.
  ASSERT_TRUE(RunUntil([this] { return Get<PendingConsumables>().GetPendingAmount("FoxFire") == 1; }));
  Get<ui::IRootElements>().TransitionDestroy({});
  ASSERT_TRUE(WaitFor(SpinState::WaitingForInput));
  // The widget can no longer finish its presentation, so the amount has to be released without it.
  EXPECT_EQ(Get<PendingConsumables>().GetPendingAmount("FoxFire"), 0);
}

TEST_F(QuestCampaignTest, AWidgetThatIsDestroyedDuringAMilestoneResumesTheBoosters) {
  Join(3, 0);
  server::Player player(server.GetWorld(), ServerAccount());
  server::AddConsumable(player, "FoxFire", 1);
  // Asks the server's inventory, not the client: an item in use has a PausedDate as long as its
  // time stands still.
  const auto isPaused = [&] {
    return bool(server::ConsumablesBlock(player)["Inventory"]["FoxFire"]["TriggeredItems"][0]["PausedDate"]);
  };
  Reopen();
  // Opens the list of boosters and uses the one given above, so there is something running that
  // the milestone can pause.
  for (const char* button : {"Boosters/Toggle", "Rows/FoxFire/Use"}) {
    ASSERT_TRUE(Tap(button));
    RunFor(1);
  }
  Force({"NoWin"});
  ASSERT_TRUE(Tap("SpinButton"));
  // Waits until the prize is visible and the booster is paused, so the widget is destroyed between
  // the pause and the resumption that would follow.
  ASSERT_TRUE(RunUntil([&] { return FindActive("QuestWidget/Prize") && isPaused(); }, 10));
  Get<ui::IRootElements>().TransitionDestroy({});
  EXPECT_TRUE(RunUntil([&] { return !isPaused(); }, 5));
}

TEST_F(QuestCampaignTest, TheReloadCheatReplacesTheSequencesOfTheQuestAndTheJackpots) {
  game = "OwlHours";
  Join(0, 0);
  Reopen();
  // Edited while the program runs, so the new names can come in only through the cheat below. One
  // document belongs to the quest and one to the jackpots of this game.
  documents.EditText("WispTrail", R"("Id":"QuestSymbolWon")", R"("Id":"NewQuestEvent")");
  documents.EditText("OwlHoursJackpots", R"("Id":"JackpotCelebration")", R"("Id":"NewJackpotEvent")");
  InSlot<sequencer::IActionRouter>().StartAction(
      sequencer::EventAction(sequencer::EventActionSystem::Cheat, "ReloadConfig"));
  RunFor(1);
  auto& events = InSlot<sequencer::IEventExecutor>();
  EXPECT_TRUE(events.HasEvent("NewQuestEvent", sequencer::EventSequenceSource::Campaign));
  EXPECT_TRUE(events.HasEvent("NewJackpotEvent"));
  EXPECT_FALSE(events.HasEvent("JackpotCelebration"));
  // The renamed sequences are no longer found under their old names, and a spin must still finish
  // without an error.
  EXPECT_TRUE(SpinWithoutWin());
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(QuestCampaignTest, EachMilestonesAwardIsShownOnce) {
  Join(3, 0);
  Reopen();
  // The client still has 3 points while the server now has 9, with no milestone passed. The next
  // spin makes 10 and passes the first two milestones, at 4 and 10, at once.
  Join(9, 0);
  const Decimal chips = ClientChips();
  EXPECT_THAT(SpinAndReadPrizes(), ElementsAre("5,000", "5,000"));
  // The bet of 1000 goes and two prizes of 5,000 come. A prize credited twice, or just one of
  // them, would give another sum.
  EXPECT_EQ(ClientChips(), chips - 1000 + 10000);
  EXPECT_TRUE(FindActive("Holder/Mill"));
  EXPECT_THAT(SpinAndReadPrizes(), IsEmpty());
  EXPECT_TRUE(MetersReachTheServersBalances());
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(QuestCampaignTest, TheLastMilestoneOffersAReplayWhichStartsOver) {
  Join(29, 3);
  Reopen();
  EXPECT_THAT(SpinAndReadPrizes(), ElementsAre("10,000"));
  EXPECT_EQ(Get<PendingConsumables>().GetPendingAmount("FoxFire"), 0);
  // The dialog opens without a tap once the last milestone is done, and its path already begins
  // anew.
  ASSERT_TRUE(RunUntil([this] { return FindActive("Milestone_0/Next"); }, 5));
  EXPECT_FALSE(FindActive("Reached")) << "each place has its prize again";
  EXPECT_EQ(TextOf("QuestWidget/Word"), "Play again");
  ASSERT_TRUE(Tap("NP-closeButton"));

  Reopen();
  ASSERT_TRUE(RunUntil([this] { return FindActive("Holder/Replay"); }, 5));
  OpenDialog();
  // Shortens the round before it is joined, so the wait of 30 seconds further down covers its
  // whole length.
  server.GetWorld().questRules.duration = std::chrono::seconds(30);
  ASSERT_TRUE(Tap("Frame/Ok"));
  ASSERT_TRUE(RunUntil([this] { return FindActive("Holder/Gate") && FindActive("QuestWidget/Timer"); }, 5));
  RunFor(1);
  ASSERT_TRUE(SpinWithoutWin());
  EXPECT_EQ(Displayed()->State().questCampaignRoundCount, 2);
  // One point in the new round, so a quarter of the way to the first milestone; nothing is carried
  // over from the round before.
  EXPECT_EQ(MeterAngle(), 90);

  ASSERT_TRUE(RunUntil([this] { return FindActive("QuestWidget/Word"); }, 30));
  RunFor(1);
  EXPECT_EQ(TextOf("QuestWidget/Word"), "Play again") << "the second round has run out";
}

TEST_F(QuestCampaignTest, TheDialogShowsThePathAndThePrizesAhead) {
  // Seven points lie halfway between the first milestone at 4 and the second at 10, hence the 0.5
  // on the second meter. Spots count from 0, so Spot0 is the one already reached.
  Join(7, 1);
  Reopen();
  OpenDialog();
  ASSERT_TRUE(Tap("Spot0/Button"));
  RunFor(1);
  EXPECT_FALSE(FindActive("Bubble")) << "it is reached";
  ASSERT_TRUE(Tap("Spot2/Button"));
  RunFor(1);
  EXPECT_EQ(TextOf("Spot2/Chips/Amount"), "5,000");
  // The third place offers chips alone; the fourth adds a booster, whose picture may come a little
  // later and is waited for.
  EXPECT_FALSE(FindActive("Spot2/Booster"));
  ASSERT_TRUE(Tap("Spot3/Button"));
  EXPECT_TRUE(RunUntil([this] { return FindActive("Spot3/Booster/Flask"); }, 1));
  EXPECT_TRUE(FindActive("Milestone_0/Reached") && FindActive("Milestone_1/Next") && FindActive("Marker4"));
  EXPECT_FLOAT_EQ(FindActive("Meter_1/Fill")->LocalScale().x, 0.5f);
  EXPECT_THAT(TextOf("Clock/Timer"), StartsWith("23:59:"));
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(QuestCampaignTest, ASpinThatCompletedTheQuestInTimeCountsThoughItsReplyComesLater) {
  Join(29, 3, 20s);
  Reopen();
  // Kept from before the spin, so the mode checked at the end is that of this quest, whatever is
  // displayed by then.
  const auto quest = Displayed();
  // Measured from the quest's own end, because starting the program may have used up part of the
  // 20 seconds. One second is left for the request, and the delay of 4 seconds brings the reply
  // about three seconds after the end.
  RunFor(TotalSeconds(*quest->State().activeEndTime - clock.UtcNow()) - 1);
  server.Misbehave({.path = "Velkor/LanternMoor/spin", .trouble = Trouble::Delay, .seconds = 4});
  EXPECT_THAT(SpinAndReadPrizes(), ElementsAre("10,000"));
  RunFor(3);
  EXPECT_EQ(quest->Mode(), QuestMode::Completed);
}

TEST_F(QuestCampaignTest, AQuestThatRunsOutDuringASpinOrBehindItsDialogStartsOver) {
  // Without the dialog a spin begins half a second before the end; with it the quest runs out
  // behind the open window. Both must lead to a new round at the first milestone.
  for (const bool opensDialog : {false, true}) {
    Join(7, 1, 15s);
    Reopen();
    const DateTime end = *Displayed()->State().activeEndTime;
    if (opensDialog) OpenDialog();
    RunFor(TotalSeconds(end - clock.UtcNow()) - 0.5);
    if (!opensDialog) ASSERT_TRUE(SpinWithoutWin());
    ASSERT_TRUE(RunUntil([this] { return FindActive("Holder/Gate"); }, 5)) << opensDialog;
    RunFor(2);
    EXPECT_EQ(TextOf("QuestWidget/Word"), "7 days");
    if (opensDialog) ASSERT_TRUE(Tap("Frame/Ok"));
    RunFor(1);
    ASSERT_TRUE(SpinWithoutWin());
    // Of the 7 points nothing is left: the one point is from the first spin of the new round.
    EXPECT_EQ(Displayed()->State().Points(), 1);
    EXPECT_THAT(TakeErrors(), IsEmpty());
  }
}

TEST_F(QuestCampaignTest, TheCountdownNamesTheDaysUntilTwoAreLeft) {
  // Just over 48 hours is rounded up to 3 days. After 20 more seconds less than 48 are left, and
  // the clock takes over from the count of days.
  Join(0, 0, 48h + 20s);
  Reopen();
  RunFor(1);
  EXPECT_EQ(TextOf("QuestWidget/Word"), "3 days");
  RunFor(20);
  EXPECT_THAT(TextOf("QuestWidget/Timer"), StartsWith("47:59:"));
}

TEST_F(QuestCampaignTest, TheDialogRanksThePlayerAmongTheFriends) {
  SignIn();
  Join(0, 0);
  Reopen();
  // Set after the slot has opened and before the dialog does, so the ranks have to be fetched no
  // earlier than that.
  server.GetWorld().questRules.friendsRounds = {{"ben", 2}, {"chiyo", 5}, {"dora", 0}};
  OpenDialog();
  ASSERT_TRUE(RunUntil([this] { return FindActive("Friend3"); }, 5));
  std::string rows;
  for (const std::string row : {"Friend0", "Friend1", "Friend2", "Friend3"})
    rows += fmt::format("{} {}; ", TextOf(row + "/Name"), TextOf(row + "/Rounds/Text"));
  // Sorted by rounds, 5, 2, 0, 0. Between the two with none, the player stands ahead of the
  // friend.
  EXPECT_EQ(rows, "Chiyo Hara 5; Ben Fielding 2; Anna Marsh 0; Dora Lindt 0; ");
}

TEST_F(QuestCampaignTest, AChallengeWildLandsBesideTheWispsAndBothQuestsMove) {
  Join(0, 0);
  server::Player player(server.GetWorld(), ServerAccount());
  // A chance of 1 puts the wild on the spin, so it can be met together with the campaign's wisp.
  // The goal of 20 and the 9 spins leave the challenge unfinished after one spin.
  StartChallenge(
      player, {"z1", "z1_n1", "d1"},
      {.tasks = {{.taskId = "t1", .goal = 20}}, .spins = 9, .minBet = 0, .game = {}, .duration = {}, .wildChance = 1});
  Reopen();
  Force({"NoWin"});
  ASSERT_TRUE(Tap("SpinButton"));
  ASSERT_TRUE(RunUntil(
      [this] { return FindActive("z1_n1_d1_1_ChallengeWildSubSymbol/Body") && FindActive("WispTrail1_1_0/Body"); }));
  ASSERT_TRUE(WaitFor(SpinState::WaitingForInput));
  EXPECT_EQ(Displayed()->State().Points(), 1);
  // Both quests advance from the same reply: the campaign by its one point, the challenge by 3
  // towards its goal, with 8 of 9 spins left.
  const QuestProgress& challenge = *Quests().GetActiveQuest(QuestType::Saga)->State().progress;
  EXPECT_EQ(challenge.tasks[0].counters[0].total, 3);
  EXPECT_EQ(challenge.numSpinsRemaining, 8);
}

/// What fails while a quest passes a milestone, ends and is joined again.
struct QuestFault {
  // Becomes the last part of the test's name, so GoogleTest wants it unique and made of letters,
  // digits or underscores.
  std::string name;
  // Beginning of the path of the request that fails. If it is empty, no request is disturbed and
  // `trouble` has no effect.
  std::string request = {};
  Trouble trouble = Trouble::Status;
  // Id of a document that the client receives empty.
  std::string document = {};
  std::string asset = {};  // the quest's documents name a missing one in its place
};

struct QuestFaultTest : QuestCampaignTest, testing::WithParamInterface<QuestFault> {
  // Replaces each occurrence of `before` in a quest document. It starts from the edited text if
  // there is one, so several replacements add up. Parsing and writing the file's text first gives
  // it one uniform spacing, on which `before` can rely.
  void Replace(const std::string& id, std::string_view before, std::string_view after) {
    std::string text = documents.edited.contains(id)
                           ? documents.edited[id].ToText()
                           : Json::Parse(*ReadFile(fmt::format("content/documents/quests/{}.json", id))).ToText();
    // Continues behind the inserted text. The replacement for "AutoOptIn":true contains that same
    // text, and a search from the old place would find it again without end.
    for (size_t at = 0; (at = text.find(before, at)) != text.npos; at += after.size())
      text.replace(at, before.size(), after);
    documents.edited[id] = Json::Parse(text);
  }
};

TEST_P(QuestFaultTest, TheSlotGoesOn) {
  const QuestFault& fault = GetParam();
  // The ranks among friends are requested for a player who is signed in, so these two cases need
  // the login; the others run without it.
  if (fault.request == "quest/v2/campaign") SignIn();
  // At 29 points the first spin completes the quest, so two spins lead through the milestone, the
  // end and what comes after it.
  Join(29, 2);
  if (!fault.document.empty()) documents.edited[fault.document] = Json();
  // Both documents are searched, since an asset may be named in either of them.
  for (const char* id : {"WispTrail", "QuestWidget"}) {
    if (!fault.asset.empty()) Replace(id, fault.asset, "Missing");
  }
  if (fault.request == "quest/v2/participate")
    Replace("QuestsClientMeta", R"("AutoOptIn":true)", R"("AutoOptIn":true,"AutoReplay":true)");
  // With `times` at 0 the trouble lasts for the whole test, so the slot has to manage without the
  // answer and not just wait for a better one.
  if (!fault.request.empty()) server.Misbehave({.path = fault.request, .trouble = fault.trouble, .times = 0});
  bool wasRequested = false;
  interceptor = [&](const server::HttpRequest& request) {
    // Proves that the fault was met. If the client stopped sending this request, the case would
    // otherwise pass without testing anything.
    wasRequested |= !fault.request.empty() && request.path.starts_with(fault.request);
    return server.Answer(request);
  };
  Reopen();
  // Leaves the quest no time on the server while the client is already in the slot, to bring about
  // the request for its state.
  if (fault.request == "quest/v2/state") Join(29, 2, 0s);

  const Decimal experience = ServerAccount().balances["Experience"];
  for (int spin = 0; spin < 2; ++spin) {
    RunFor(2);
    // A dialog of the quest may or may not have opened, depending on the fault; it would cover the
    // spin button.
    if (FindActive("Frame/NP-closeButton")) ASSERT_TRUE(Tap("Frame/NP-closeButton"));
    RunFor(0.5);
    Force({"NoWin"});
    ASSERT_TRUE(Spin(20)) << spin;
  }
  // Ten points of experience for each of the two spins: both were counted, and neither was counted
  // twice.
  EXPECT_EQ(ServerAccount().balances["Experience"], experience + 20);
  EXPECT_EQ(ClientChips(), ServerChips());
  if (!fault.request.empty()) EXPECT_TRUE(wasRequested);
  // The name put in place of the asset must appear in the log, which shows that the client did try
  // to load it.
  if (!fault.asset.empty()) EXPECT_TRUE(HasLogged("Missing"));
  // The interceptor refers to local variables of this test, so the program is stopped while they
  // still exist.
  StopProgram();
}

// Each row breaks one thing. The requests fail in two ways, by silence and by a refusal, which is
// the default of `trouble`; the rows after them take away a document or an asset.
INSTANTIATE_TEST_SUITE_P(, QuestFaultTest,
                         testing::ValuesIn<std::vector<QuestFault>>({
                             {"SilentJoin", "quest/v2/participate", Trouble::NoAnswer},
                             {"RefusedJoin", "quest/v2/participate"},
                             {"SilentState", "quest/v2/state", Trouble::NoAnswer},
                             {"RefusedState", "quest/v2/state"},
                             {"SilentLeaderboard", "quest/v2/campaign", Trouble::NoAnswer},
                             {"RefusedLeaderboard", "quest/v2/campaign"},
                             {.name = "NoMetaDocument", .document = "QuestsClientMeta"},
                             {.name = "NoFacetDocument", .document = "WispTrail"},
                             {.name = "NoWidgetDocument", .document = "QuestWidget"},
                             {.name = "NoDialogDocument", .document = "QuestDialog"},
                             {.name = "NoSymbol", .asset = "Quests/WispSymbol"},
                             {.name = "NoBadges", .asset = "Quests/Badges"},
                             {.name = "NoWidget", .asset = "Quests/Widget"},
                             {.name = "NoPath", .asset = "QuestDialog/Meter"},
                             {.name = "NoSounds", .asset = "audio/Quest"},
                             {.name = "NoBundle", .asset = "dunmarrow/quests"},
                         }),
                         [](const auto& row) { return row.param.name; });

}  // namespace
}  // namespace velkor::meta
