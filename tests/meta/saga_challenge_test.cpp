/*
 * Plays the saga's challenges in the client against a server whose state the tests edit and whose
 * replies they delay, refuse or lose. A typical test makes a player while the program is stopped,
 * puts a challenge on the server, opens a slot, ends the challenge with a forced spin or by
 * running out its time, and compares the dialogs that follow, in order, with a list.
 * `CreatePlayer` must come first, since it sets the `accountId` by which the server helpers find
 * the player. One test needs no client and checks only the arithmetic of the mean progress.
 */
#include "analytics/events/bi_event_details.h"
#include "base/text/number_format.h"
#include "framework/event_manager.h"
#include "framework/prefs/player_prefs.h"
#include "games/core/i_bet_model.h"
#include "games/slots/model/automatic_plays_model.h"
#include "games/slots/model/basic_slots_signals.h"
#include "games/slots/model/free_spins_model.h"
#include "games/slots/model/slot_hooks.h"
#include "meta/saga/challenge/saga_quest_dialogs_flow.h"
#include "meta/saga/model/challenge_progress.h"
#include "sequencer/routing/event_action.h"
#include "sequencer/routing/i_action_router.h"
#include "tests/meta/saga_challenge_fixture.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"
#include "ui/effects/line_builders.h"
#include "ui/navigation/i_main_controller.h"

namespace velkor::meta {
namespace {

using sequencer::EventAction;
using sequencer::EventActionSystem;
using slots::SpinState;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// These serve both as the names that `OpenDialog` returns and as the first part of the paths that
// are tapped, such as "SagaChallengeDialog/Ok".
const std::string kChallenge = "SagaChallengeDialog", kComplete = "SagaCompleteDialog", kWalk = "SagaMiniMapDialog";

// Adds the steps that several tests share. The helpers that return nothing use ASSERT, which
// leaves only the helper itself, so a test runs on after a failed step in one of them.
struct ChallengeTest : SagaChallengeTest {
  void OpenChallengeDialog() {
    ASSERT_TRUE(OpenSlot());
    ASSERT_TRUE(Tap("SagaWidget/Tasks"));
    ASSERT_TRUE(WaitForDialog(kChallenge));
  }
  /// Wins or fails the node's challenge with a spin, which still turns.
  void EndChallenge(const std::string& node, bool isWon = true) {
    // The challenge must be on the server before the slot opens. It has a single spin, so the
    // losing spin below ends it either way: a goal of 1 is then reached, a goal of 2 is not.
    StartShortChallenge(node, isWon);
    ASSERT_TRUE(OpenSlot());
    ASSERT_TRUE(StartLosingSpin());
  }
  /// Ends a challenge in that slot with a spin of the first outcome.
  void PlayLastSpin(const std::string& slot, std::initializer_list<std::string_view> outcomes, bool isWon = true) {
    // `game` is set before the slot is opened, so that `OpenSlot` leads to this one. Outcomes
    // after the first are left for the spins that the first one wins.
    game = slot;
    CreatePlayer();
    StartShortChallenge("z1_n1", isWon);
    ASSERT_TRUE(OpenSlot());
    Force(outcomes);
    ASSERT_TRUE(Tap("SpinButton"));
  }
  // The condition also acts: it touches the bonus game on every check until a dialog takes taps.
  // That dialog isn't closed here, so `ReadDialogsOfSpin` still lists it first.
  Names ReadDialogsAfterBonusGame() {
    EXPECT_TRUE(RunUntil([this] {
      TouchBonusGame();
      return !OpenDialog().empty();
    }));
    return ReadDialogsOfSpin();
  }
  // `duration` is hours, minutes and seconds, so "00:00:20" is twenty seconds. No number of spins
  // is set and the goal is 5, so in tests that play one spin at most only the time can end it.
  void StartTimedChallenge(const std::string& duration) {
    const Json task = Json::Object({{"TaskId", "t1"}, {"Type", "Spin"}, {"Goal", 5}});
    server::Player player = ServerPlayer();
    server::StartChallenge(
        player, IdOf("z1_n1"),
        Read<server::ChallengeRules>(Json::Object({{"Duration", duration}, {"Tasks", Json::Array({task})}})));
  }
  // False during a transition, even if the current action already names the wanted screen. A true
  // result therefore means that the player has arrived.
  bool IsOn(EventActionSystem system) {
    const auto& screens = Get<ui::IMainController>();
    return !screens.IsTransitioning() && screens.GetCurrentAction()->system == system;
  }
  // Waits for the screen first and for the slot's input second, because only a slot that waits for
  // input can take the next spin. A wrong or missing game is reported by name.
  testing::AssertionResult ArriveInGame(const std::string& name) {
    game = name;
    const auto& screens = Get<ui::IMainController>();
    const auto isThere = [&] { return IsOn(EventActionSystem::Game) && screens.GetCurrentAction()->actionId == name; };
    if (!RunUntil(isThere, 20)) return testing::AssertionFailure() << "The game isn't " << name;
    return WaitFor(SpinState::WaitingForInput);
  }
  // In degrees, where 360 is a finished challenge. The widget must be active when this is called.
  float MeterAngle() { return FindActive("SagaWidget/Meter")->Require<ui::SpriteWheelWedge>().Angle(); }
};

TEST_F(ChallengeTest, APlayerWalksFromTheLobbyCardToTheEndOfAZone) {
  CreatePlayer();
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  // Drops the errors of the start, so that the check at the end covers only the walk itself.
  TakeErrors();
  ASSERT_TRUE(TapCard("ElementCard"));
  ASSERT_TRUE(Tap("SagaMapFrame/z1_n1"));
  ASSERT_TRUE(TapIn(kChallenge, "Ok"));

  // The game that each node of the first zone must lead to. The first two share a slot, so the
  // walk covers both staying in a game and moving to another.
  const std::pair<std::string, std::string> kWay[] = {{"z1_n1", "LanternMoor"},
                                                      {"z1_n2", "LanternMoor"},
                                                      {"z1_n3", "OwlHours"},
                                                      {"z1_n4", "ToadstoolTumble"},
                                                      {"z1_n5", "MoonWheel"}};
  // Declared outside the loop because the dialogs of the last node, which also ends the zone, are
  // compared after it.
  Names dialogs;
  for (const auto& [node, slot] : kWay) {
    SCOPED_TRACE(node);
    ASSERT_TRUE(ArriveInGame(slot));
    ASSERT_EQ(RunningOnServer(), node + " d1");
    EXPECT_FALSE(FindActive("SagaWidget/Warning"));
    server::Player player = ServerPlayer();
    // Fills the tasks on the server directly, so one losing spin is enough to complete a challenge
    // with its real rules.
    server::FillChallengeTasks(player);
    ASSERT_TRUE(StartLosingSpin());
    // The condition is checked before a dialog is noted, so the challenge dialog ends the reading
    // without being listed or closed. It is still open for the tap that starts the next node.
    dialogs = ReadDialogsUntil([this] { return OpenDialog() == kChallenge; });
    if (node != "z1_n5") EXPECT_THAT(dialogs, ElementsAre(kComplete, kWalk));
    ASSERT_TRUE(Tap(kChallenge + "/Ok"));
  }
  EXPECT_THAT(dialogs, ElementsAre(kComplete, "SagaZoneCompleteDialog", "AwardDialog", "SagaZoneUnlockDialog", kWalk));
  ASSERT_TRUE(WaitFor(SpinState::WaitingForInput));
  EXPECT_EQ(RunningOnServer(), "z2_n1 d1");
  EXPECT_EQ(ClientChips(), ServerChips());
  EXPECT_TRUE(FindActive("SagaWidget/Map"));
  EXPECT_EQ(Get<PlayerPrefs>().GetInt(PlayerPrefsKey::saga_challenge_FTUE_Index), 2);
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(ChallengeTest, AWonChallengeHasItsResultThoughTheFirstReplyToItsLastSpinIsLost) {
  CreatePlayer();
  // Set before the spin, because `EndChallenge` returns only once the reels turn. The result must
  // then come from a later reply to the same spin.
  LoseReplyOnce("/spin");
  EndChallenge("z1_n1");
  EXPECT_TRUE(WaitForDialog(kComplete));
}

TEST_F(ChallengeTest, AChallengeThatIsWonBeforeTheLateReplyToItsStartHasItsPrize) {
  documents.edited["SagaClientOptions"] = Json::Object({{"AutoStartOnSession", true}});  // nobody waits for it
  CreatePlayer();
  // The start is held back for three seconds. One second later the server already runs the
  // challenge, as filling its tasks requires, while the client still waits for the answer.
  server.Misbehave({.path = "saga/z1/z1_n1/d1", .trouble = server::Trouble::Delay, .seconds = 3});
  ASSERT_TRUE(OpenSlot());
  RunFor(1);
  server::Player player = ServerPlayer();
  server::FillChallengeTasks(player);
  ASSERT_TRUE(StartLosingSpin());
  ASSERT_TRUE(WaitForDialog(kComplete));
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(ChallengeTest, TheLateReplyToPlayInterruptsNoSpin) {
  CreatePlayer({"z1_n1", "z1_n2"});
  OpenChallengeDialog();
  // Play must lead to OwlHours, and the answer takes five seconds. Meanwhile neither the close
  // button nor the spin button may react, or a spin could begin that the change of game would cut
  // off.
  server.Misbehave({.path = "saga/z1/z1_n3/d1", .trouble = server::Trouble::Delay, .seconds = 5});
  ASSERT_TRUE(Tap(kChallenge + "/Ok"));
  EXPECT_FALSE(Tap(kChallenge + "/NP-closeButton", 1));
  EXPECT_FALSE(Tap("SpinButton", 1));
  EXPECT_TRUE(ArriveInGame("OwlHours"));
}

TEST_F(ChallengeTest, ALevelOfTheLastSpinIsShownBeforeTheResultThatLeadsAwayFromTheSlot) {
  for (const bool isWon : {true, false}) {
    CreatePlayer({}, 19);
    // One point short of what the level needs, so the last spin of the challenge also raises the
    // level from 19 to 20.
    server.GetWorld().accounts.Find(accountId)->balances["LevelIndexPoint"] =
        server.GetWorld().levels.At(19).points - 1;
    EndChallenge("z1_n1", isWon);
    // The level's dialog has to stay open to be listed, so messages aren't dismissed while the
    // dialogs are read. The setting is restored before the next round goes through the start
    // again.
    dismissesMessages = false;
    // Two endings are needed: a won challenge goes on to the walk, while a failed one goes
    // straight to the challenge dialog. Neither is listed, as the reading stops on it.
    EXPECT_THAT(ReadDialogsUntil([this] { return OpenDialog() == kWalk || OpenDialog() == kChallenge; }),
                ElementsAre("LevelUpDialog", isWon ? kComplete : "SagaFailedDialog"));
    dismissesMessages = true;
    StopProgram();
  }
}

TEST_F(ChallengeTest, TheResultWaitsForAPanelThatIsOpenedDuringTheWin) {
  PlayLastSpin("LanternMoor", {"BigWin"});
  ASSERT_TRUE(WaitFor(SpinState::WinCelebration));
  ASSERT_TRUE(Tap("Boosters/Toggle"));
  // Far longer than the result would need to appear. The panel must still be open after it, and
  // the tap on the spin button then clears the way for the result.
  RunFor(20);
  EXPECT_TRUE(FindActive("Boosters/Panel"));
  ASSERT_TRUE(Tap("SpinButton"));
  EXPECT_TRUE(WaitForDialog(kComplete));
}

TEST_F(ChallengeTest, ABonusGameOfTheLastSpinIsPlayedBeforeTheResult) {
  PlayLastSpin("OwlHours", {"NightMail"});
  ASSERT_TRUE(RunUntil([&] { return FindActive("BonusBanner"); }, 10));
  EXPECT_EQ(TextOf("BonusBanner/Amount"), "Night Mail");
  ASSERT_TRUE(WaitFor(SpinState::Pause));
  // Nothing touches the bonus game in these five seconds, so it stays unfinished and the result
  // must stay hidden.
  RunFor(5);
  EXPECT_EQ(OpenDialog(), "");
  // The challenge dialog is listed here because `ReadDialogsOfSpin` closes it and reads on until
  // the slot waits for input and no dialog is left.
  EXPECT_THAT(ReadDialogsAfterBonusGame(), ElementsAre(kComplete, kWalk, kChallenge));
}

TEST_F(ChallengeTest, ABonusGameWithItsOwnScreenIsPlayedBeforeTheResult) {
  for (const bool isWon : {true, false}) {
    SCOPED_TRACE(isWon);
    PlayLastSpin("Belfry", {"GlyphwellPickerStage4"}, isWon);
    // An empty list shows that no dialog came between the spin and the bonus game's screen.
    EXPECT_THAT(ReadDialogsUntil([&] { return FindActive("Glyphwell"); }), IsEmpty());
    RunFor(3);
    // The client's balance already holds the prize at this point, but the meter must not show it
    // before the result does. A failed challenge has no prize, so there is nothing to compare.
    if (isWon) EXPECT_NE(TextOf("ChipMeter/Text"), FormatNumber(ClientChips())) << "The prize has been counted.";
    // Compares plain lists rather than matchers, because `ElementsAre` with three names and with
    // two are different types and can't be the two sides of one conditional.
    EXPECT_EQ(ReadDialogsAfterBonusGame(),
              isWon ? Names({kComplete, kWalk, kChallenge}) : Names({"SagaFailedDialog", kChallenge}));
    StopProgram();
  }
}

TEST_F(ChallengeTest, TheResultAndItsChipsFollowTheFreeSpinsThatTheLastSpinWon) {
  // The ten outcomes after the first win nothing, so a change of the meter during the free spins
  // could only come from the prize.
  PlayLastSpin("LanternMoor",
               {"FreeSpins", "NoWin", "NoWin", "NoWin", "NoWin", "NoWin", "NoWin", "NoWin", "NoWin", "NoWin", "NoWin"});
  ASSERT_TRUE(RunUntil([&] { return FindActive("FreeSpinsCounter"); }, 30));
  const std::string before = TextOf("ChipMeter/Text");
  const auto& freeSpins = InSlot<slots::FreeSpinsModel>();
  // Stops when the next spin is no longer free. An empty list means that no dialog interrupted the
  // free spins.
  EXPECT_THAT(ReadDialogsUntil([&] { return !freeSpins.CurrentState().NextSpinIsFree(); }), IsEmpty());
  EXPECT_EQ(TextOf("ChipMeter/Text"), before);
  // The widget may tell that the challenge is over before the dialog does. Only the dialog and the
  // chips have to wait.
  EXPECT_EQ(TextOf("SagaWidget/Plate/Text"), "Done!");
  EXPECT_THAT(ReadDialogsOfSpin(), ElementsAre(kComplete, kWalk, kChallenge));
  // Gives the meter time to count up to the new balance before the two are compared.
  RunFor(2);
  EXPECT_EQ(TextOf("ChipMeter/Text"), FormatNumber(ClientChips()));
}

TEST_F(ChallengeTest, AResultThatWaitsForFreeSpinsIsStillCompleteWhenThePlayerHasStartedTheNextChallenge) {
  PlayLastSpin("LanternMoor", {"FreeSpins"});
  const auto& freeSpins = InSlot<slots::FreeSpinsModel>();
  // Waits for the last free spin, so the result of the first challenge is still pending when the
  // second one starts.
  ASSERT_TRUE(RunUntil([&] { return freeSpins.CurrentState().freeSpinsRemaining == 1; }, 120));
  TakeErrors();
  Get<SagaChallengeStarter>().JoinAndPlay({{"z1", "z1_n2"}, "d1"}, "popup");
  ASSERT_TRUE(WaitForDialog(kComplete));
  // The amount counts up from zero, so it is read after three seconds. It would stay at "0" if
  // starting the second challenge had replaced the prize of the first.
  RunFor(3);
  EXPECT_NE(TextOf(kComplete + "/Total/Chips/Amount"), "0");
  // No challenge dialog follows, in contrast to the usual sequence, because the next challenge
  // runs already.
  EXPECT_THAT(ReadDialogsOfSpin(), ElementsAre(kComplete, kWalk));
  EXPECT_EQ(RunningOnServer(), "z1_n2 d1");
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(ChallengeTest, AResultThatWaitsForFreeSpinsFollowsThePlayerToAnotherScreen) {
  // Two other games and the lobby, so the waiting result is tried both where there is a slot and
  // where there is none.
  for (const EventAction& screen : {EventAction(EventActionSystem::Game, "BasicSlots", "OwlHours"),
                                    EventAction(EventActionSystem::Game, "BasicDice", "LuckyDice"),
                                    EventAction(EventActionSystem::Lobby2, "Lobby", "Home")}) {
    SCOPED_TRACE(screen.actionId);
    PlayLastSpin("LanternMoor", {"FreeSpins"});
    ASSERT_TRUE(RunUntil([&] { return FindActive("FreeSpinsCounter"); }, 30));
    // Leaves while the free spins still run, so their end can't be what brings up the result.
    Get<sequencer::IActionRouter>().StartAction(screen);
    ASSERT_TRUE(WaitForDialog(kComplete));
    EXPECT_TRUE(IsOn(screen.system));
    StopProgram();
  }
}

TEST_F(ChallengeTest, AChallengeThatIsFinishedIsNotOfferedNext) {
  CreatePlayer({"z1_n1"});
  server::Player player = ServerPlayer();
  // The second node is completed at its last difficulty. After the first node the offer must
  // therefore skip it and show "Challenge 3".
  server::Journey(player).MarkCompleted({"z1", "z1_n2", "d3"});
  EndChallenge("z1_n1");
  ASSERT_TRUE(TapIn(kComplete, "Ok"));
  ASSERT_TRUE(WaitForDialog(kChallenge));
  EXPECT_EQ(TextOf(kChallenge + "/NP-titleText"), "Challenge 3");
}

TEST_F(ChallengeTest, TheFirstChallengeBeginsWithTheLevelThatUnlocksTheSaga) {
  // Lowers the level that unlocks the saga from 5 to 2, so that a player of level 1 gets there
  // with a few spins.
  documents.EditText("FeaturesUnlock", R"("Key":"Saga","LevelMin":5)", R"("Key":"Saga","LevelMin":2)");
  CreatePlayer({}, 1);
  ASSERT_TRUE(OpenSlot());
  // The number of spins that a level takes isn't fixed here, so the server's level ends the loop.
  // The limit of 20 keeps it finite, and the checks below fail if the level wasn't reached.
  for (int spin = 0; spin < 20 && ServerAccount().level == 1; ++spin) {
    EXPECT_FALSE(FindActive("SagaWidget/Tasks"));
    ASSERT_TRUE(StartLosingSpin());
    ReadDialogsOfSpin();
  }
  RunFor(1);
  EXPECT_EQ(RunningOnServer(), "z1_n1 d1");
  // Ten spins are left, so the spin that brought the level wasn't counted as part of the new
  // challenge.
  EXPECT_EQ(TextOf("SagaWidget/Plate/Text"), "10 spins left");
  EXPECT_FALSE(FindActive("SagaWidget/Map"));
}

TEST_F(ChallengeTest, TheAutomaticStartOfASessionIsTriedOnceAndLeavesTheWidgetUsable) {
  documents.edited["SagaClientOptions"] = Json::Object({{"AutoStartOnSession", true}});
  CreatePlayer();
  server.Misbehave({.path = "saga/z1/z1_n1/d1", .trouble = server::Trouble::Status, .times = 0, .status = 400});
  // Both visits belong to one run of the program. The failed start must neither show a message nor
  // take away the button that opens the challenge by hand.
  for (int visit = 0; visit < 2; ++visit) {
    ASSERT_TRUE(OpenSlot());
    RunFor(5);
    EXPECT_EQ(RunningOnServer(), "");
    EXPECT_TRUE(FindActive("SagaWidget/Tasks"));
    ASSERT_TRUE(LeaveSlot());
  }
  EXPECT_THAT(messages, IsEmpty()) << "the player hasn't asked for it";
  server.GetWorld().misbehaviours.Clear();
  // A new run is a new session, so the automatic start is tried again, and without the refusal it
  // succeeds.
  StopProgram();
  ASSERT_TRUE(OpenSlot());
  RunFor(1);
  EXPECT_EQ(RunningOnServer(), "z1_n1 d1");
}

TEST(ChallengeProgressTest, ATaskWithoutAGoalCountsAsNotBegun) {
  QuestProgress progress;
  // Without tasks there is nothing to divide by, and the mean is 0.
  EXPECT_EQ(MeanShareDone(progress), 0);
  // The shares are 1/2, 4/3 held down to 1, and 0 for the goal of zero, so the mean is (0.5 + 1 +
  // 0) / 3 = 0.5. Without the limit it would be about 0.61.
  for (const auto& [total, goal] : {std::pair(1, 2), {4, 3}, {0, 0}}) {
    QuestTaskCounter& counter = progress.tasks.emplace_back().counters.emplace_back();
    counter.total = total;
    counter.goal = goal;
  }
  EXPECT_FLOAT_EQ(MeanShareDone(progress), 0.5f);
}

TEST_F(ChallengeTest, TheWidgetAndTheDialogShowTheProgress) {
  CreatePlayer();
  OpenChallengeDialog();
  ASSERT_TRUE(Tap(kChallenge + "/Ok"));
  ASSERT_TRUE(StartLosingSpin());
  ASSERT_TRUE(WaitFor(SpinState::WaitingForInput));
  RunFor(1);
  // Read from the model instead of assumed, because the spin may bring more than one point. At
  // least one is required, or a meter that never moves would pass.
  const int points = Get<SagaQuestModel>().GetSagaTaskCurrentPoint("t1");
  ASSERT_GE(points, 1);
  // With one point of five the meter stands at 72 degrees, with two at 144.
  EXPECT_NEAR(MeterAngle(), 360.f * static_cast<float>(points) / 5, 0.1);
  EXPECT_EQ(TextOf("SagaWidget/Plate/Text"), "9 spins left");

  ASSERT_TRUE(Tap("SagaWidget/Tasks"));
  ASSERT_TRUE(WaitForDialog(kChallenge));
  EXPECT_EQ(TextOf("Task0/Count"), fmt::format("{}/5", points));
  // Play on the running challenge must only close the dialog. The points are compared again below
  // to show that it didn't start over.
  ASSERT_TRUE(Tap(kChallenge + "/Ok"));  // goes on with it
  EXPECT_THAT(ReadDialogsOfSpin(), IsEmpty());
  EXPECT_EQ(Get<SagaQuestModel>().GetSagaTaskCurrentPoint("t1"), points);
}

TEST_F(ChallengeTest, TheWidgetWarnsOfABetBelowTheMinimum) {
  CreatePlayer();
  server::Player player = ServerPlayer();
  server::Journey(player).Start({"z1", "z1_n1", "d3"}, true);
  ASSERT_TRUE(OpenSlot());
  bool wasWarned = false;
  // Lowers the bet step by step and expects the warning exactly when the total is under 1000. The
  // loop stops at the first such bet, at which the minus button isn't tapped again.
  for (int step = 0; step < 10 && !wasWarned; ++step) {
    wasWarned = InSlot<games::IBetModel>().TotalBet() < 1000;
    EXPECT_EQ(bool(FindActive("SagaWidget/Warning")), wasWarned);
    if (!wasWarned) ASSERT_TRUE(Tap("BetMinusButton"));
    RunFor(0.3);
  }
  ASSERT_TRUE(wasWarned);
  // The loop stopped just under the minimum, so one step up is enough to reach it again.
  ASSERT_TRUE(Tap("BetPlusButton"));
  EXPECT_FALSE(FindActive("SagaWidget/Warning"));
}

TEST_F(ChallengeTest, ASpinThatReachesTheMinimumBetIsReportedAsPartOfTheChallenge) {
  CreatePlayer();
  server::Player player = ServerPlayer();
  server::Journey(player).Start({"z1", "z1_n1", "d3"}, true);
  ASSERT_TRUE(OpenSlot());
  analytics::AWSBIEventDetails spin;
  // Listens before the spin begins and keeps a copy of the details, because the listener gets them
  // only by reference.
  const Subscription watching = InSlot<slots::SlotHooks>().describeSpin.AddListener(
      [&spin](const analytics::AWSBIEventDetails& details) { spin = details; });
  ASSERT_TRUE(StartLosingSpin());
  ReadDialogsOfSpin();
  EXPECT_EQ(spin.isInSagaChallengeMode, true);
  EXPECT_EQ(spin.sagaDifficultyId, "d3");
  EXPECT_TRUE(spin.tasksProgressionInformation && spin.tasksProgressionInformation->Contains("t2"));
}

TEST_F(ChallengeTest, TabsAndArrowsFollowTheProgress) {
  CreatePlayer({"z1_n1"});
  OpenChallengeDialog();
  // The dialog opens on the second node. The third isn't reachable yet, so there is no arrow
  // forward.
  EXPECT_FALSE(FindActive(kChallenge + "/Next"));
  ASSERT_TRUE(Tap(kChallenge + "/Previous"));
  EXPECT_EQ(TextOf(kChallenge + "/NP-titleText"), "Challenge 1");
  EXPECT_FALSE(FindActive(kChallenge + "/Previous"));
  // With "d1" completed, the dialog selects the next difficulty, and the one after that is locked.
  EXPECT_TRUE(FindActive("Tabs/d1/Finished") && FindActive("Tabs/d2/Selected") && FindActive("Tabs/d3/Locked"));

  // A locked difficulty can be looked at but not played, so its page has no Play button. A
  // finished one can be played again, as the tap on "d1" shows.
  ASSERT_TRUE(Tap("Tabs/d3"));
  EXPECT_FALSE(FindActive("Tabs/d2/Selected"));
  EXPECT_FALSE(FindActive(kChallenge + "/Ok"));
  ASSERT_TRUE(Tap("Tabs/d1"));
  ASSERT_TRUE(Tap(kChallenge + "/Ok"));
  RunFor(2);
  EXPECT_EQ(RunningOnServer(), "z1_n1 d1");
}

TEST_F(ChallengeTest, PlayJoinsWhatIsShownWhenAnArrowInterruptsAPage) {
  CreatePlayer({"z1_n1"});
  // Makes one part of the page appear two seconds late, so the taps below fall while a page is
  // still being built.
  documents.EditText(kChallenge, R"("Id":"chips")", R"("Id":"chips","DelayMS":2000)");
  OpenChallengeDialog();
  RunFor(3);
  ASSERT_TRUE(Tap(kChallenge + "/Previous"));  // builds "d2" of the first node
  ASSERT_TRUE(Tap(kChallenge + "/Next"));
  // Play is tapped before the second node's page is complete. It must neither start that node nor
  // the first node's "d2", whose page was interrupted.
  ASSERT_TRUE(Tap(kChallenge + "/Ok"));
  RunFor(3);
  EXPECT_EQ(RunningOnServer(), "") << "Play counted before the page was complete.";
  EXPECT_EQ(TextOf(kChallenge + "/NP-titleText"), "Challenge 2");
  EXPECT_TRUE(FindActive("Tabs/d1/Selected"));
  ASSERT_TRUE(Tap(kChallenge + "/Ok"));
  RunFor(2);
  EXPECT_EQ(RunningOnServer(), "z1_n2 d1");
}

TEST_F(ChallengeTest, AChallengeWithProgressIsGivenUpOnlyAfterTheWarning) {
  // The warning is itself a message, so it must not be dismissed before the test can answer it.
  dismissesMessages = false;
  CreatePlayer({"z1_n1"});
  StartShortChallenge("z1_n2");
  OpenChallengeDialog();
  ASSERT_TRUE(Tap(kChallenge + "/Previous"));
  ASSERT_TRUE(Tap(kChallenge + "/Ok"));
  // The running challenge has no spin behind it yet, so the change to the first node happens
  // without a question.
  RunFor(3);
  EXPECT_EQ(OpenDialog(), "") << "There was nothing to lose.";
  EXPECT_EQ(RunningOnServer(), "z1_n1 d2");

  // Gives the running challenge some progress, which makes the next change worth a warning.
  Force({"SmallWin"});
  ASSERT_TRUE(Spin());
  ASSERT_TRUE(Tap("SagaWidget/Tasks"));
  ASSERT_TRUE(WaitForDialog(kChallenge));
  ASSERT_TRUE(Tap(kChallenge + "/Next"));
  ASSERT_TRUE(Tap(kChallenge + "/Ok"));
  ASSERT_TRUE(TapIn("RainbowGenericDialog", "NP-cancelButton"));
  // After the refusal the dialog returns to the node that was being looked at, not to the one that
  // still runs.
  ASSERT_TRUE(WaitForDialog(kChallenge));
  EXPECT_EQ(RunningOnServer(), "z1_n1 d2");
  EXPECT_EQ(TextOf(kChallenge + "/NP-titleText"), "Challenge 2");

  ASSERT_TRUE(Tap(kChallenge + "/Ok"));
  ASSERT_TRUE(WaitForDialog("RainbowGenericDialog"));
  // Another dialog is queued while the warning is open. Confirming the warning closes the saga's
  // dialogs and starts the challenge, but this one must still be shown.
  ui::GenericDialog gift;
  gift.message = "A gift!";
  Get<ui::ILegacyDialogFactory>().ShowDialog(ui::DialogPriority::DEFAULT, gift);
  ASSERT_TRUE(TapIn("RainbowGenericDialog", "Ok"));
  ASSERT_TRUE(WaitForDialog("GenericDialog")) << "What waited was lost.";
  Get<ui::IDialogQueueManager>().CloseCurrentDialog(true);
  RunFor(3);
  EXPECT_EQ(RunningOnServer(), "z1_n2 d1");
  EXPECT_EQ(OpenDialog(), "");
  EXPECT_EQ(TextOf("SagaWidget/Number"), "2");
}

TEST_F(ChallengeTest, ADialogThatIsAskedForDuringTheLastSpinDoesNotHideTheResult) {
  dismissesMessages = false;
  CreatePlayer({"z1_n1"});
  EndChallenge("z1_n2");
  // The reels still turn at this moment. The result must come before the challenge dialog that was
  // asked for.
  ASSERT_TRUE(Tap("SagaWidget/Tasks"));
  ASSERT_TRUE(TapIn(kComplete, "Ok"));
  ASSERT_TRUE(WaitForDialog(kChallenge));
  EXPECT_EQ(RunningOnServer(), "");
}

TEST_F(ChallengeTest, WhoeverLeavesFreeSpinsForAChallengeReadsThatTheyWait) {
  CreatePlayer({"z1_n1", "z1_n2"});
  ASSERT_TRUE(OpenSlot());
  Force({"FreeSpins"});
  ASSERT_TRUE(Tap("SpinButton"));
  // The third node belongs to another game, so starting it would leave these free spins behind.
  // That is what the note in the dialog is about.
  ASSERT_TRUE(RunUntil([&] { return FindActive("FreeSpinsCounter"); }));
  ASSERT_TRUE(Tap("SagaWidget/Tasks"));
  ASSERT_TRUE(WaitForDialog(kChallenge));
  EXPECT_TRUE(FindActive(kChallenge + "/GameWaits"));
  ASSERT_TRUE(TapIn(kChallenge, "Ok"));
  ASSERT_TRUE(ArriveInGame("OwlHours"));
  ASSERT_TRUE(Tap("SagaWidget/Tasks"));
  ASSERT_TRUE(WaitForDialog(kChallenge));
  // Here no free spins are left behind, so the same dialog must not show the note.
  EXPECT_FALSE(FindActive(kChallenge + "/GameWaits"));
}

TEST_F(ChallengeTest, ContinueLeadsToTheGameThatTheChallengeNames) {
  CreatePlayer({"z1_n1", "z1_n2"});
  StartShortChallenge("z1_n3");
  ASSERT_TRUE(OpenSlot());
  // The challenge runs, but the open slot isn't its game. Play on it moves the player instead of
  // starting it anew.
  EXPECT_EQ(TextOf("SagaWidget/Warning/Text"), "Other game");
  ASSERT_TRUE(Tap("SagaWidget/Tasks"));
  ASSERT_TRUE(TapIn(kChallenge, "Ok"));
  ASSERT_TRUE(ArriveInGame("OwlHours"));
  EXPECT_FALSE(FindActive("SagaWidget/Warning"));
  EXPECT_EQ(OpenDialog(), "");
}

TEST_F(ChallengeTest, PlayDoesNotKeepTheDialogOpenOverTheBonusGameWhoseResultItWaitsFor) {
  game = "OwlHours";
  CreatePlayer({"z1_n1"});
  // This challenge fails with the very spin that opens the bonus game, so its result can't be
  // shown until that game is over.
  StartShortChallenge("z1_n2", false);
  ASSERT_TRUE(OpenSlot());
  Force({"NightMail"});
  ASSERT_TRUE(Tap("SpinButton"));
  ASSERT_TRUE(RunUntil([&] { return !OpenBonusGames().empty(); }));
  RunFor(3);
  ASSERT_TRUE(Tap("SagaWidget/Tasks"));
  ASSERT_TRUE(WaitForDialog(kChallenge));
  ASSERT_TRUE(Tap(kChallenge + "/Previous"));
  RunFor(2);
  // Play has to wait for the pending result, and the result waits for the bonus game below the
  // dialog. If the dialog stayed open, the player couldn't reach that game and neither wait would
  // end.
  ASSERT_TRUE(Tap(kChallenge + "/Ok"));
  RunFor(3);
  EXPECT_EQ(OpenDialog(), "");
}

TEST_F(ChallengeTest, PlayWorksAgainAfterARefusal) {
  CreatePlayer();
  OpenChallengeDialog();
  server.Misbehave({.path = "saga/z1/z1_n1/d1", .trouble = server::Trouble::Status, .times = 0, .status = 400});
  ASSERT_TRUE(Tap(kChallenge + "/Ok"));
  RunFor(5);
  EXPECT_EQ(RunningOnServer(), "");
  EXPECT_THAT(messages, ElementsAre("DIALOG/REQUEST_FAILED_TITLE"));
  server.GetWorld().misbehaviours.Clear();
  // `TapIn` waits until the dialog takes taps again, so this also shows that the refusal hasn't
  // left it blocked.
  ASSERT_TRUE(TapIn(kChallenge, "Ok"));
  RunFor(2);
  EXPECT_EQ(RunningOnServer(), "z1_n1 d1");
}

TEST_F(ChallengeTest, FriendsAreRankedWithThePlayer) {
  std::optional<server::HttpReply> latest;
  // Until `latest` is set the server answers as usual. From then on only the leaderboard's
  // requests get the prepared reply.
  interceptor = [&](const server::HttpRequest& request) {
    return latest && request.path.ends_with("leaderboard/batch") ? *latest : server.Answer(request);
  };
  // The sign-in comes before `CreatePlayer`, which then takes over the account that is signed in.
  SignIn();
  CreatePlayer({"z1_n1"});
  OpenChallengeDialog();
  ASSERT_TRUE(Tap(kChallenge + "/Previous"));
  ASSERT_TRUE(RunUntil([this] { return FindActive("Leaderboard/Row4"); }, 5));
  EXPECT_THAT(TextOf("Leaderboard/Row1/Name"), HasSubstr("Chiyo"));
  EXPECT_TRUE(FindActive("Leaderboard/Row4/Self"));
  ASSERT_TRUE(Tap(kChallenge + "/Next"));
  RunFor(1);
  EXPECT_TRUE(FindActive("Leaderboard/Row2"));
  // The player has completed only the first node, so the second node's ranking has no row for
  // them.
  EXPECT_FALSE(FindActive("Leaderboard/Row3") || FindActive("Leaderboard/Self"));

  const server::HttpReply benHasWon{200, {{"Content-Type", "application/json"}}, R"({"Code": "Success",
      "NodeLeaderboards": {"z1_n2": [{"ExternalPlayerId": 1002, "HighScore": 9}]}})"};
  // Reopening the dialog asks for the ranking again. After the first reply a friend leads it, and
  // after the failed one that row must still be there.
  for (const server::HttpReply& reply : {benHasWon, server::HttpReply{400}}) {  // the second leaves what was there
    latest = reply;
    Get<ui::IDialogQueueManager>().DismissAllDialogs();
    RunFor(1);
    ASSERT_TRUE(Tap("SagaWidget/Tasks"));
    ASSERT_TRUE(WaitForDialog(kChallenge));
    EXPECT_TRUE(RunUntil([this] { return TextOf("Leaderboard/Row1/Name").starts_with("Ben"); }, 5));
  }
}

TEST_F(ChallengeTest, AFailureOffersTheSameChallengeAgain) {
  CreatePlayer({"z1_n1"});
  EndChallenge("z1_n1", false);
  ASSERT_TRUE(WaitForDialog("SagaFailedDialog"));
  // The spin counted as one of the two that the goal asks for, hence 50%.
  EXPECT_THAT(TextOf("SagaFailedDialog/Message"), HasSubstr("You were 50% of the way"));
  ASSERT_TRUE(TapIn("SagaFailedDialog", "Ok"));
  ASSERT_TRUE(TapIn(kChallenge, "Ok"));
  ASSERT_TRUE(WaitFor(SpinState::WaitingForInput));
  EXPECT_EQ(RunningOnServer(), "z1_n1 d1");
  // The second attempt gets the ten spins of the node's own rules, not the single spin of the
  // challenge that was put on the server.
  EXPECT_EQ(TextOf("SagaWidget/Plate/Text"), "10 spins left");
}

TEST_F(ChallengeTest, AutomaticPlayGoesOnWithTheChallengeThatThePlayerStarts) {
  CreatePlayer({"z1_n1"});
  StartShortChallenge("z1_n1", false);
  ASSERT_TRUE(OpenSlot());
  Force({"NoWin"});
  // This button starts automatic play, so the last spin begins without the spin button, and the
  // one after the dialogs must begin without any button.
  ASSERT_TRUE(Tap("TurboButton"));
  ASSERT_TRUE(TapIn("SagaFailedDialog", "Ok"));
  ASSERT_TRUE(TapIn(kChallenge, "Ok"));
  EXPECT_TRUE(WaitFor(SpinState::Spinning, 5));
}

TEST_F(ChallengeTest, AfterAWonChallengeAutomaticPlayLeavesAMomentToStopIt) {
  CreatePlayer({"z1_n1"});
  StartShortChallenge("z1_n2");
  ASSERT_TRUE(OpenSlot());
  Force({"NoWin", "NoWin"});
  ASSERT_TRUE(Tap("TurboButton"));
  ASSERT_TRUE(TapIn(kComplete, "Ok"));
  ASSERT_TRUE(TapIn(kChallenge, "NP-closeButton"));
  ASSERT_TRUE(WaitFor(SpinState::WaitingForAutoSpin, 2));
  // The wait is meant to run out: for two seconds no spin may begin, which leaves time for the tap
  // below to end automatic play.
  EXPECT_FALSE(WaitFor(SpinState::Spinning, 2));
  ASSERT_TRUE(Tap("SpinButton", 0));
  EXPECT_TRUE(WaitFor(SpinState::WaitingForInput, 1));
}

TEST_F(ChallengeTest, SeveralTapsOnCollectDoNotStartTheNextChallenge) {
  // Short frames bring the taps close together, as a quick finger would.
  frameTime = std::chrono::milliseconds(20);
  CreatePlayer();
  EndChallenge("z1_n1");
  ASSERT_TRUE(TapIn(kComplete, "Ok"));
  // "Ok" without a dialog's name can match the button of the next dialog too, which is the danger
  // here. A tap that finds nothing is no failure, so the results are dropped.
  for (int tap = 0; tap < 10; ++tap) static_cast<void>(Tap("Ok", 0));
  ASSERT_TRUE(WaitForDialog(kChallenge));
  RunFor(2);
  EXPECT_EQ(RunningOnServer(), "");
}

TEST_F(ChallengeTest, ReplayOffersTheSameChallengeAndNothingElse) {
  CreatePlayer();
  EndChallenge("z1_n1");
  ASSERT_TRUE(TapIn(kComplete, "Replay"));
  ASSERT_TRUE(WaitForDialog(kChallenge));
  EXPECT_TRUE(FindActive("Tabs/d1/Selected") && FindActive("Tabs/d1/Finished"));
  // The walk is missing from the list, because a replay leads to no new node.
  EXPECT_THAT(ReadDialogsOfSpin(), ElementsAre(kChallenge));
  RunFor(1);
  EXPECT_EQ(TextOf("SagaWidget/Plate/Text"), "Walk on");
}

TEST_F(ChallengeTest, TheZonesAwardIsShownBeforeItsLastChallengeIsReplayed) {
  CreatePlayer({"z1_n1", "z1_n2", "z1_n3", "z1_n4"});
  EndChallenge("z1_n5");
  ASSERT_TRUE(TapIn(kComplete, "Replay"));
  // Replay asks for the challenge dialog, but the zone's award has to come first. The reading
  // stops on the challenge dialog and leaves it open for the last check.
  EXPECT_THAT(ReadDialogsUntil([this] { return OpenDialog() == kChallenge; }),
              ElementsAre("SagaZoneCompleteDialog", "AwardDialog", "SagaZoneUnlockDialog"));
  EXPECT_TRUE(FindActive("Tabs/d1/Selected") && FindActive("Tabs/d1/Finished"));
}

TEST_F(ChallengeTest, TheZonesAwardFollowsThePlayerToTheMap) {
  CreatePlayer({"z1_n1", "z1_n2", "z1_n3", "z1_n4"});
  EndChallenge("z1_n5");
  ASSERT_TRUE(TapIn(kComplete, "Map"));
  // At 100 ms a frame this is 15 seconds. The end is a time rather than a dialog, so a dialog that
  // comes unexpectedly late is listed too.
  const int end = frames + 150;
  EXPECT_THAT(ReadDialogsUntil([&] { return frames > end; }),
              ElementsAre("SagaZoneCompleteDialog", "AwardDialog", "SagaZoneUnlockDialog", kWalk));
  EXPECT_TRUE(IsOn(EventActionSystem::SagaMap) && IsHome());
}

TEST_F(ChallengeTest, ABoosterNodesAwardWaitsUntilTheMapIsShown) {
  CreatePlayer({"z1_n1", "z1_n2", "z1_n3", "z1_n4", "z1_n5", "z2_n1"});
  EndChallenge("z2_n2");
  ASSERT_TRUE(TapIn(kComplete, "Map"));
  ASSERT_TRUE(WaitForDialog("PrizeDialog"));
  // `IsOn` is false during a transition, so the prize must not have opened while the screens were
  // still changing.
  EXPECT_TRUE(IsOn(EventActionSystem::SagaMap));
}

TEST_F(ChallengeTest, TheWidgetAndTheNextChallengesDialogLeadToTheMap) {
  CreatePlayer();
  StartShortChallenge("z1_n1");
  ASSERT_TRUE(OpenSlot());
  TakeErrors();
  ASSERT_TRUE(StartLosingSpin());
  ReadDialogsUntil([this] { return OpenDialog() == kChallenge; });
  ASSERT_TRUE(Tap(kChallenge + "/Map"));
  ASSERT_TRUE(RunUntil([this] { return IsOn(EventActionSystem::SagaMap) && IsHome(); }, 20));

  ASSERT_TRUE(OpenSlot());
  ASSERT_TRUE(Tap("SagaWidget/Map"));
  ASSERT_TRUE(Tap("SagaMapFrame/z1_n2"));
  ASSERT_TRUE(WaitForDialog(kChallenge));
  // The dialog was opened from the map, so it offers no way there.
  EXPECT_FALSE(FindActive(kChallenge + "/Map"));
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(ChallengeTest, AChallengeThatRunsOutOfTimeFailsWithoutASpin) {
  CreatePlayer();
  StartTimedChallenge("00:00:20");
  ASSERT_TRUE(OpenSlot());
  // Twenty seconds run out within the thirty that `WaitForDialog` allows.
  ASSERT_TRUE(WaitForDialog("SagaFailedDialog"));
  ASSERT_TRUE(TapIn("SagaFailedDialog", "Ok"));
  ASSERT_TRUE(TapIn(kChallenge, "NP-closeButton"));
  RunFor(2);
  EXPECT_EQ(TextOf("SagaWidget/Plate/Text"), "Walk on");
  EXPECT_TRUE(Spin());
}

TEST_F(ChallengeTest, AResultWhoseReplyComesAfterThePlayerHasLeftTheSlotIsShown) {
  for (const bool isWon : {true, false}) {
    CreatePlayer();
    // The reply to the spin comes three seconds late, which leaves time to go to another slot
    // before the client knows the result.
    server.Misbehave({.path = "Velkor/LanternMoor/spin", .trouble = server::Trouble::Delay, .seconds = 3});
    EndChallenge("z1_n1", isWon);
    Get<sequencer::IActionRouter>().StartAction(EventAction(EventActionSystem::Game, "BasicSlots", "OwlHours"));
    EXPECT_TRUE(WaitForDialog(isWon ? kComplete : "SagaFailedDialog"));
    StopProgram();
  }
}

TEST_F(ChallengeTest, AFailureFollowsThePlayerWhoLeavesBeforeItsDialogHasOpened) {
  // Two steps between the end of the time and the open dialog. Leaving at either one must not lose
  // the failure.
  const std::pair<const char*, std::function<bool()>> moments[] = {
      {"the widget shows it", [this] { return TextOf("SagaWidget/Plate/Text") == "Over"; }},
      {"its dialog loads", [this] { return Get<ui::IDialogQueueManager>().IsDialogDue(); }}};
  for (const auto& [name, hasCome] : moments) {
    SCOPED_TRACE(name);
    CreatePlayer();
    StartTimedChallenge("00:00:20");
    ASSERT_TRUE(OpenSlot());
    ASSERT_TRUE(RunUntil(hasCome, 30));
    Get<sequencer::IActionRouter>().StartAction(EventAction(EventActionSystem::Lobby2, "Lobby", "Home"));
    EXPECT_TRUE(WaitForDialog("SagaFailedDialog"));
    EXPECT_TRUE(IsOn(EventActionSystem::Lobby2));
    StopProgram();
  }
}

TEST_F(ChallengeTest, AResultThatLeadsToTheMapWhileItStillOpensIsNotShownThereAgain) {
  CreatePlayer();
  EndChallenge("z1_n1");
  const auto& dialogs = Get<ui::IDialogQueueManager>();
  ASSERT_TRUE(RunUntil([&] { return dialogs.CurrentDialog() && FindActive(kComplete + "/Map"); }, 30));
  RunFor(0.2);
  // Guards the test itself: if the dialog had already finished opening, the tap below would no
  // longer check what it is meant to.
  ASSERT_TRUE(dialogs.CurrentDialog()->IsOpening());
  // Uses `Tap` rather than `TapIn`, which would wait until the dialog is open.
  ASSERT_TRUE(Tap(kComplete + "/Map"));
  ASSERT_TRUE(RunUntil([this] { return IsOn(EventActionSystem::SagaMap); }, 20));
  RunFor(3);
  EXPECT_NE(OpenDialog(), kComplete);
}

TEST_F(ChallengeTest, ASpinThatBeginsWhileTheFailuresDialogLoadsIsPlayedFirst) {
  // The time between a dialog being due and being visible is short, and frames of 100 ms could
  // step over it.
  frameTime = std::chrono::milliseconds(5);
  CreatePlayer();
  StartTimedChallenge("00:00:20");
  ASSERT_TRUE(OpenSlot());
  const auto& dialogs = Get<ui::IDialogQueueManager>();
  ASSERT_TRUE(RunUntil([&] { return dialogs.IsDialogDue() && !dialogs.IsDialogVisible(); }, 30));
  Force({"NoWin"});
  // Sends the signal straight to the slot, so the spin begins in this moment and doesn't depend on
  // finding the button.
  InSlot<slots::BasicSlotsSignals>().inputSpinSignal.Dispatch();
  ASSERT_TRUE(WaitFor(SpinState::Spinning));
  EXPECT_TRUE(WaitForDialog("SagaFailedDialog"));
}

TEST_F(ChallengeTest, WhileAFailureWaitsForAPanelSpinClosesItAndPaysForNothing) {
  CreatePlayer();
  StartTimedChallenge("00:00:20");
  ASSERT_TRUE(OpenSlot());
  ASSERT_TRUE(Tap("Boosters/Toggle"));
  // Longer than the challenge's twenty seconds, so the failure is due but held back by the panel.
  RunFor(25);
  ASSERT_TRUE(FindActive("Boosters/Panel"));
  EXPECT_THAT(TextOf("SpinButton/Text"), HasSubstr("Continue"));
  ASSERT_TRUE(Tap("SpinButton"));
  EXPECT_TRUE(WaitForDialog("SagaFailedDialog"));
  // The slot still waits for input, so the tap closed the panel without starting a spin.
  EXPECT_TRUE(IsIn(SpinState::WaitingForInput));
}

TEST_F(ChallengeTest, OneThatRunsOutOfTimeDuringTheSpinFailsAfterItsBonusGame) {
  for (const auto& [slot, outcome] : {std::pair("OwlHours", "NightMail"), {"Belfry", "GlyphwellPickerStage4"}}) {
    SCOPED_TRACE(slot);
    game = slot;
    CreatePlayer();
    StartTimedChallenge("00:10:00");
    ASSERT_TRUE(OpenSlot());
    Force({outcome});
    ASSERT_TRUE(Tap("SpinButton"));
    RunFor(1);
    // Moves the clock past the ten minutes while the reels turn, so the time runs out during the
    // spin without playing that long.
    clock.Advance(std::chrono::minutes(10));
    ASSERT_TRUE(RunUntil([this] {
      TouchBonusGame();
      return OpenDialog() == "SagaFailedDialog";
    }));
    ASSERT_TRUE(Tap("SagaFailedDialog/Ok"));
    EXPECT_TRUE(WaitForDialog(kChallenge));
    StopProgram();
  }
}

TEST_F(ChallengeTest, ABoosterNodeShowsItsBoostersAndTheLastNodeTheFinalDialog) {
  CreatePlayer({"z1_n1", "z1_n2", "z1_n3", "z1_n4", "z1_n5", "z2_n1", "z2_n3"});
  EndChallenge("z2_n2");
  EXPECT_THAT(ReadDialogsOfSpin(), ElementsAre(kComplete, "PrizeDialog", kChallenge));

  StopProgram();
  // The server's records are changed while the program is stopped, so the client finds the later
  // zones completed when it starts again.
  server::Player player = ServerPlayer();
  for (const char* zone : {"z2", "z3", "z4"}) server::Journey(player).MarkCompleted({zone, "", "d1"});
  for (const char* node : {"z5_n1", "z5_n2", "z5_n3", "z5_n4"}) server::Journey(player).MarkCompleted(IdOf(node));
  EndChallenge("z5_n5");
  // With the last node completed there is nothing to walk to and nothing to offer, so a final
  // dialog takes the place of both.
  EXPECT_THAT(ReadDialogsOfSpin(),
              ElementsAre(kComplete, "SagaZoneCompleteDialog", "AwardDialog", "SagaCompleteAllDialog"));
}

TEST_F(ChallengeTest, WhileSpinningAutomaticallyTheOptionsNeedNoTap) {
  for (const bool isWon : {true, false}) {
    documents.edited["SagaClientOptions"] = Json::Parse(R"({"AutoDismissSuccessDialog": 1, "AutoStartAfterSuccess": 1,
        "AutoDismissFailureDialog": 1, "AutoRetryAfterFailure": 1})");
    CreatePlayer();
    EndChallenge("z1_n1", isWon);
    // Switched on while the last spin turns, so the dialogs that follow are already those of
    // automatic play.
    Get<slots::AutomaticPlaysModel>().ChangeSpinMode(slots::SpinMode::Auto);
    ASSERT_TRUE(WaitForDialog(isWon ? kComplete : "SagaFailedDialog"));
    // A won challenge goes on to the next node and a failed one starts again, in both cases
    // without a tap.
    EXPECT_TRUE(RunUntil([&] { return RunningOnServer() == (isWon ? "z1_n2 d1" : "z1_n1 d1"); }, 10));
  }
}

TEST_F(ChallengeTest, ARestartEndsTheDialogs) {
  for (const bool signsOut : {false, true}) {
    SCOPED_TRACE(signsOut);
    CreatePlayer();
    EndChallenge("z1_n1");
    ASSERT_TRUE(WaitForDialog(kComplete));
    auto& events = Get<EventManager>();
    signsOut ? events.restartAppWithLoadAndStartup.Dispatch([] { return TaskHandle(); })
             : events.restartAppWithStartup.Dispatch();
    const int end = frames + 150;
    // The open result may still be read once before the restart takes effect, so it is allowed but
    // not required. The walk or the next challenge would mean that the dialogs had outlived the
    // restart.
    EXPECT_THAT(ReadDialogsUntil([&] { return frames > end; }), testing::IsSubsetOf({kComplete}));
    EXPECT_TRUE(IsHome());
  }
}

}  // namespace
}  // namespace velkor::meta
