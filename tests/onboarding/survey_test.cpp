/*
 * Leads a new player through the survey into the slot and checks that a locking hint always lets
 * go of the screen again. Most tests write their own documents with `SetSteps`, start with
 * `AnswerAndEnter`, disturb the second step in some way and end with `IsFree`. The documents have
 * to be set before the start that is to read them. The first step locks as soon as the slot is
 * open, and a spin leads to the second.
 */
#include "games/slots/model/automatic_plays_model.h"
#include "games/slots/model/basic_slots_model.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "server/quests/quest_engine.h"
#include "tests/onboarding/tutorial_fixture.h"
#include "ui/dialogs/dialog_waits.h"
#include "ui/navigation/open_screen.h"

namespace velkor::onboarding {
namespace {

using slots::SpinState;

/// The survey never traps the player.
struct SurveyTest : TutorialTest {
  static std::string Locking(std::string_view target = "SpinButton") {
    return Step(target, 1, R"("LockInterface": true)");
  }
  // Replaces the tutorial with two steps: "First", which always locks the spin button, and
  // "Second", which the test chooses. The dialog's event stays in, as the survey has to open
  // before any step can come.
  void SetSteps(const std::string& second, int secondSpin = 1, std::string_view shroud = "Onboarding/Shroud") {
    SetEvents({{"TutorialSurveyDialog", R"({"EventAction": {"System": "Dialog", "SystemType": "LunetDialog",
                  "ActionId": "TutorialSurveyDialog", "BindingModules": ["tutorialquestioncontroller"]}})"},
               {"ShroudHomeGameCard", ""},
               {"ShroudSpinButton", Locking()},
               {"First", Locking()},
               {"Second", second}},
              shroud);
    // Doubled braces are plain JSON braces to fmt; the single pair takes the spin number.
    Edit("TutorialSurvey", fmt::format(R"({{"SlotGameId": "LanternMoor", "Steps": [{{"TutorialEventId": "First"}},
      {{"TutorialEventId": "Second", "SpinNumber": {}}}]}})",
                                       secondSpin));
  }
  // Forces the outcomes of two spins before the slot opens, then gives the first hint two seconds
  // to appear.
  void AnswerAndEnter(std::string_view button = "Ok", std::string_view firstSpin = "NoWin") {
    StartProgram();
    Force({firstSpin, "NoWin"});
    ASSERT_TRUE(TapInDialog(button));
    ASSERT_TRUE(OpenSlot());
    RunFor(2);
  }
  // Waits first, so that a late lock or shroud is caught too. The lock has its own message,
  // because it is what would trap the player; a left shroud or a tutorial still under way fails as
  // well.
  testing::AssertionResult IsFree() {
    RunFor(2);
    if (IsLocked()) return testing::AssertionFailure() << "The screen is locked.";
    return testing::AssertionResult(!FindActive(kShroud) && !Tutorials().HasTutorial()) << "A shroud is left.";
  }
};

TEST_F(SurveyTest, AutoPlayThatWasTappedWhileTheSlotFadedInWaitsForTheHint) {
  StartProgram();
  Force({"NoWin", "NoWin", "NoWin"});
  ASSERT_TRUE(TapInDialog("Ok"));
  ASSERT_TRUE(Tap("LanternMoor"));
  ASSERT_TRUE(RunUntil([&] {
    const auto& screens = Get<ui::IMainController>();
    // Sends the signal itself at each look until the model plays automatically, since the slot is
    // still fading in. Both pointers are null until the screen has its slot.
    if (auto* slot = ui::FindInScreen<slots::BasicSlotsSignals>(screens)) slot->inputAutoSpinsSignal.Dispatch();
    const auto* mode = ui::FindInScreen<slots::AutomaticPlaysModel>(screens);
    return mode && mode->PlaysAutomatically();
  }));
  ASSERT_TRUE(ShowsCallout("Tap Spin"));
  ASSERT_TRUE(Tap("SpinButton"));
  EXPECT_TRUE(WaitFor(SpinState::Spinning, 3));
}

TEST_F(SurveyTest, AMissingTargetReleasesTheLockOfTheStepBefore) {
  // The slot has no such button, so the second step can't be shown, and the lock of the first must
  // not stay behind.
  SetSteps(Locking("GachaRollButton"));
  AnswerAndEnter();
  ASSERT_TRUE(IsLocked());
  ASSERT_TRUE(Spin());
  EXPECT_TRUE(IsFree());
}

TEST_F(SurveyTest, ATemplateThatIsMissingOrHasNoCircleLocksNothing) {
  // Both steps use the template, so nothing may lock from the moment the slot opens, without any
  // spin.
  for (const char* shroud : {"Onboarding/Missing", "Onboarding/Paw"}) {
    SetSteps(Locking(), 1, shroud);
    AnswerAndEnter();
    EXPECT_TRUE(IsFree()) << shroud;
    EXPECT_FALSE(FindActive("TutorialPaw")) << shroud;
  }
}

TEST_F(SurveyTest, TwoStepsOfOneSpinBothCount) {
  // Gives "Second" the spin 0, which "First" has without naming one. A single spin therefore has
  // to be enough for both.
  SetSteps(Locking(), 0);
  AnswerAndEnter();
  ASSERT_TRUE(Spin());
  RunFor(1);
  TapNothing();
  EXPECT_TRUE(IsFree());
}

TEST_F(SurveyTest, ADialogThatCancelsAStepReleasesTheLock) {
  // The delay leaves a time in which the step already locks but its shroud isn't there yet; the
  // message below opens in just that gap.
  SetSteps(Step("SpinButton", 1, R"("LockInterface": true, "Delay": 5)"));
  AnswerAndEnter();
  ASSERT_TRUE(Spin());
  ASSERT_TRUE(IsLocked());
  ui::ShowMessage(program->Root(), ui::DialogPriority::DEFAULT, "TERMS/TITLE", "TERMS/MESSAGE");
  ASSERT_TRUE(TapInDialog("Ok"));
  EXPECT_TRUE(IsFree());
}

TEST_F(SurveyTest, AStepWhoseSpinWasFreeComesAfterTheFreeSpins) {
  SetSteps(Locking());
  AnswerAndEnter("Ok", "FreeSpins");
  // The spin takes its free spins along, hence the 120 seconds. The second hint may come only
  // after them, and needs a paid spin of its own.
  ASSERT_TRUE(Spin(120));
  ASSERT_TRUE(ShowsShroud(1));
  Force({"NoWin"});
  ASSERT_TRUE(Spin());
  EXPECT_TRUE(IsFree());
}

TEST_F(SurveyTest, FreeSpinsThatANewPlayerHasLeftAreNotHeldUp) {
  SetSteps(Locking());
  AnswerAndEnter("Ok", "FreeSpins");
  ASSERT_TRUE(Tap("SpinButton"));
  ASSERT_TRUE(WaitFor(SpinState::WaitingForFreeSpin));
  ServerAccount().balances["Experience"] = 0;  // as if they were a gift
  StartProgram();
  ASSERT_TRUE(TapInDialog("Ok"));
  // The free spins have to play to their end without a tap, although the survey has begun anew;
  // only then is the hint due.
  ASSERT_TRUE(EnterSlot());
  ASSERT_TRUE(WaitFor(SpinState::WaitingForInput, 120));
  ASSERT_TRUE(ShowsShroud(1));
  Force({"NoWin"});
  ASSERT_TRUE(Spin());
  EXPECT_TRUE(IsFree());
}

TEST_F(SurveyTest, ALockingStepWithAMaskTargetStillTakesItsSpin) {
  // The mask target invites a tap to go on, but the step still has to let the spin through.
  SetSteps(Step("SpinButton", 1, R"("LockInterface": true, "MaskTargets": [{"Id": "TapToGoOn", "Anchor": "LowerCenter",
    "Prefab": {"Bundle": "dunmarrow/onboarding", "Asset": "Onboarding/TapToGoOn"}, "Scale": {"x": 1, "y": 1}}])"));
  AnswerAndEnter();
  ASSERT_TRUE(Spin());
  ASSERT_TRUE(ShowsShroud(1));
  ASSERT_TRUE(Spin());
  EXPECT_TRUE(IsFree());
}

TEST_F(SurveyTest, ALockingStepEndsForTheChallengeWhoseFailureWaitsForIt) {
  SetSteps(Locking());
  AnswerAndEnter();
  server::Player player{server.GetWorld(), ServerAccount()};
  server::StartChallenge(player, {"z1", "z1_n1", "d1"}, Read<server::ChallengeRules>(Json::Parse(R"({
    "Duration": "00:00:30", "Tasks": [{"TaskId": "t1", "Type": "Spin", "Goal": 5}]})")));
  // The challenge was started on the server behind the client's back, so only a new start brings
  // it into the slot.
  AnswerAndEnter();  // anew
  ASSERT_TRUE(ShowsShroud(1));
  // Outlasts the 30 seconds of the challenge while the hint is locking. Its failure is held back
  // until the tap below ends the step, and then both saga dialogs have to open and close before
  // the player can spin on.
  RunFor(40);
  ASSERT_TRUE(Tap("SpinButton"));
  EXPECT_TRUE(TapInDialog("SagaFailedDialog/Ok"));
  EXPECT_TRUE(TapInDialog("SagaChallengeDialog/NP-closeButton"));
  RunFor(1);
  EXPECT_TRUE(Spin());
}

TEST_F(SurveyTest, AChangeOfScreenReleasesTheLock) {
  SetSteps(Locking());
  AnswerAndEnter();
  ASSERT_TRUE(IsLocked());
  Get<sequencer::IActionRouter>().StartAction(sequencer::EventActionPreset::Home);
  ASSERT_TRUE(ReachesLobby());
  RunFor(3);
  EXPECT_TRUE(IsFree());
}

TEST_F(SurveyTest, APlayerWhoCannotPayForTheSpinMayLeave) {
  SetSteps(Locking());
  AnswerAndEnter();
  ASSERT_TRUE(IsLocked());
  // Lowers the credits so far that the tap on the spin button opens a dialog instead of turning
  // the reels. The step can't get its spin then, and closing the dialog has to set the player
  // free.
  Receive(R"({"Balances": {"Credits": 50}})");
  ASSERT_TRUE(Tap("SpinButton"));
  ASSERT_TRUE(RunUntil([this] { return Get<ui::IDialogQueueManager>().IsDialogVisible(); }, 10));
  Get<ui::IDialogQueueManager>().DismissAllDialogs();
  EXPECT_TRUE(IsFree());
  EXPECT_TRUE(LeaveSlot());
}

TEST_F(SurveyTest, AfterDecliningATapEndsALockingIntro) {
  SetSteps(Locking());
  // Whoever declines gets a locking hint too, but a tap beside the button ends it; no spin is
  // asked for.
  AnswerAndEnter("Decline");
  ASSERT_TRUE(IsLocked());
  TapNothing();
  EXPECT_TRUE(IsFree());
}

TEST_F(SurveyTest, WithoutItsDocumentsASlotJustPlays) {
  // Without documents there is no survey to answer, so the slot is opened directly.
  Remove("TutorialMeta");
  Remove("TutorialSurvey");
  ASSERT_TRUE(OpenSlot());
  ASSERT_TRUE(Spin());
  EXPECT_TRUE(IsFree());
}

}  // namespace
}  // namespace velkor::onboarding
