/*
 * Plays one slot machine through its visible buttons and texts and compares what the player sees
 * with the models and the server's account. A test usually opens the slot, queues outcomes with
 * Force so that the coming spins are known, acts, and then runs frames until a state or an object
 * appears. Anything rebound through bind has to be set before the program starts. Tests that need
 * a dialog to stay open turn dismissesMessages off first.
 */
#include "base/text/number_format.h"
#include "devtools/automation/touch_point.h"
#include "engine/device/device.h"
#include "engine/input/input.h"
#include "framework/event_manager.h"
#include "games/core/i_bet_model.h"
#include "games/slots/model/automatic_plays_model.h"
#include "games/slots/model/basic_slots_model.h"
#include "games/slots/model/free_spins_model.h"
#include "games/slots/model/latest_slots_spin.h"
#include "player/player_progress_manager.h"
#include "sequencer/routing/event_action.h"
#include "sequencer/routing/i_action_router.h"
#include "server/documents.h"
#include "tests/support/recorded_events.h"
#include "tests/support/slot_fixture.h"
#include "tests/support/test_context.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/view_locker_manager.h"
#include "ui/widgets/buttons/scaling_button.h"
#include "ui/widgets/card_slider_page_indicator.h"

#include <algorithm>

namespace velkor::slots {
namespace {

using enum SpinState;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct LanternMoorTest : SlotTest {
  int SpinsPlayed() { return InSlot<BasicSlotsModel>().numSpinsThisSession; }
  Decimal Bet() { return InSlot<games::IBetModel>().TotalBet(); }
  Decimal LastWin() { return InSlot<LatestSpinSource>().Get().totalWinnings; }
  int FreeSpinsLeft() { return InSlot<FreeSpinsModel>().CurrentState().freeSpinsRemaining; }
  /// With chips for any bet. The next spin reaches the level.
  testing::AssertionResult OpenSlotBefore(int level) {
    // The account is reached after a first visit to the lobby and changed only while the program
    // is stopped, so OpenSlot starts with the new values instead of overwriting or missing them.
    StartProgram();
    if (!ArriveHome()) return testing::AssertionFailure() << "the lobby doesn't open";
    server::Account& account = ServerAccount();
    StopProgram();
    account.level = level - 1;
    account.balances["Credits"] = 2'000'000'000;
    // One point short of the threshold at index level - 1. For level 3 the account is put at level
    // 2 with one point less than entry 2 asks for, so a spin that earns a single point is enough.
    account.balances["LevelIndexPoint"] = server.GetWorld().levels.At(level - 1).points - 1;
    return OpenSlot();
  }
};

TEST_F(LanternMoorTest, APaidSpinChargesTheBetAndPaysTheWin) {
  ASSERT_TRUE(OpenSlot());
  EXPECT_EQ(TextOf("BetAmount/Text"), "1,000");
  const Decimal before = ClientChips();
  Force({"SmallWin"});
  ASSERT_TRUE(Spin());

  EXPECT_TRUE(ShowsReply());
  EXPECT_GT(LastWin(), 1000);
  EXPECT_EQ(ClientChips(), before - 1000 + LastWin());
  // Puts the comma after the first digit, which fits wins of four digits only: 1500 becomes
  // "1,500". An outcome that pays 10,000 or more would need another format here.
  EXPECT_EQ(TextOf("Popsicle/Win/Amount"), fmt::format("{},{}", LastWin().ToText()[0], LastWin().ToText().substr(1)));
  EXPECT_EQ(TextOf("SpinButton/Text"), "Spin");
  ASSERT_TRUE(RunUntil([&] { return FindActive("Popsicle/Slider"); }, 5));
  EXPECT_THAT(TextOf("Popsicle/Slider/Text"), HasSubstr(" pays "));
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(LanternMoorTest, ASecondPressStopsTheReelsAThirdJumpsToTheSumAndAFourthEndsIt) {
  ASSERT_TRUE(OpenSlot());
  // The same outcome twice: the first spin is left alone and measured, the second is hurried, so
  // that the two frame counts can be compared.
  Force({"EpicWin", "EpicWin"});
  int start = frames;
  ASSERT_TRUE(Spin());
  const int unhurried = frames - start;

  start = frames;
  ASSERT_TRUE(Tap("SpinButton"));
  EXPECT_EQ(TextOf("SpinButton/Text"), "Stop");
  // Gives the reels a moment to turn, so that the second press falls into the spin and not into
  // its start.
  RunFor(0.3);
  ASSERT_TRUE(Tap("SpinButton"));
  ASSERT_TRUE(WaitFor(WinCelebration, 1.5));
  EXPECT_EQ(TextOf("SpinButton/Text"), "Skip");
  ASSERT_TRUE(RunUntil([&] { return FindActive("BigWin"); }, 5));
  EXPECT_EQ(TextOf("BigWin/Title/Text"), "Big Win!");
  // This press comes while the title still says "Big Win!". It must jump to the last title and the
  // full amount but leave the celebration open, which only the next press ends.
  ASSERT_TRUE(Tap("SpinButton"));
  RunFor(0.5);
  EXPECT_EQ(TextOf("BigWin/Title/Text"), "Epic Win!");
  EXPECT_EQ(ParseNumber(TextOf("BigWin/Amount/Text")), LastWin());
  EXPECT_TRUE(IsIn(WinCelebration));
  ASSERT_TRUE(Tap("SpinButton"));
  ASSERT_TRUE(WaitFor(WaitingForInput, 2));
  EXPECT_FALSE(FindActive("BigWin"));

  // Compares frames rather than seconds of real time, so a slow computer doesn't change the
  // result.
  EXPECT_LT(frames - start, unhurried / 2);
  EXPECT_EQ(SpinsPlayed(), 2);
  EXPECT_TRUE(ShowsReply());
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(LanternMoorTest, AFingerThatGoesDownOnSkipAndUpOnSpinStartsTheNextSpin) {
  ASSERT_TRUE(OpenSlot());
  Force({"SmallWin", "NoWin"});
  ASSERT_TRUE(Tap("SpinButton"));
  ASSERT_TRUE(RunUntil([this] { return TextOf("SpinButton/Text") == "Skip"; }));
  Input& input = engine->scene.System<Input>();
  // The finger goes down during the celebration and stays down while the state changes under it.
  // The press must neither be lost nor act before the finger is lifted.
  input.PressFinger(0, devtools::FindTouchPoint(engine->scene, *FindActive("SpinButton")));
  ASSERT_TRUE(WaitFor(WaitingForInput));
  EXPECT_EQ(TextOf("SpinButton/Text"), "Spin");
  input.LiftFinger(0);
  EXPECT_TRUE(WaitFor(Spinning, 0.1));
}

TEST_F(LanternMoorTest, NoInputStartsASecondSpinDuringTheFirst) {
  ASSERT_TRUE(OpenSlot());
  Force({"SmallWin", "FreeSpins"});
  auto& signals = InSlot<BasicSlotsSignals>();
  int started = 0, shown = 0;
  // Each start must find as many spins finished as were started before it. The third start
  // compares 2 with 2, while a second start during the first spin would compare 1 with 0.
  const Subscription starting =
      Get<SharedSlotSignals>().spinStartedSignal.AddListener([&] { EXPECT_EQ(started++, shown); });
  const Subscription ending = signals.spinStateChangedSignal.AddListener([&](SpinState old, SpinState) {
    // Leaving Spinning counts as shown, whatever state comes next.
    if (old == Spinning) ++shown;
  });

  // A fixed seed gives the same order of inputs in each run, so a failure can be repeated.
  Random random(7);
  Signal<>* const inputs[] = {&signals.inputSpinSignal, &signals.inputSwipeSignal, &signals.inputAutoSpinsSignal};
  ASSERT_TRUE(RunUntil(
      [&] {
        inputs[random.Between(0, 2)]->Dispatch();
        // The two forced spins and the ten free ones make 12 starts, so 14 goes on into ordinary
        // spins.
        return started == 14;
      },
      300));
  // The random inputs may have left automatic play on, and then the machine would go on spinning
  // instead of coming to rest.
  Get<AutomaticPlaysModel>().ChangeSpinMode(SpinMode::Manual);
  ASSERT_TRUE(WaitFor(WaitingForInput, 300));
  EXPECT_EQ(SpinsPlayed(), started);
  EXPECT_EQ(ClientChips(), ServerChips());
  EXPECT_TRUE(ShowsReply());
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(LanternMoorTest, TheBetButtonsStayWithinTheLevelAndRestDuringASpin) {
  ASSERT_TRUE(OpenSlot());
  ASSERT_TRUE(Tap("BetMinusButton"));
  EXPECT_EQ(TextOf("BetAmount/Text"), "500");
  ASSERT_TRUE(Tap("BetMaxButton"));
  EXPECT_EQ(TextOf("BetAmount/Text"), "2,000");
  EXPECT_TRUE(FindActive("BetPlusButton/Lock"));
  // A tap on the locked button must explain itself with the tooltip and leave the bet at 2,000.
  ASSERT_TRUE(Tap("BetPlusButton"));
  RunFor(0.5);
  EXPECT_EQ(Bet(), 2000);
  // Matches "Level" as well as "level".
  EXPECT_THAT(TextOf("BetPlusButton/Tooltip/Text"), HasSubstr("evel"));
  // The signal makes the buttons look at the level again, which must not take the lock away while
  // the level is still too low.
  Get<EventManager>().updatedUserLevelSignal.Dispatch(1);  // as when a level is reached between spins
  EXPECT_TRUE(FindActive("BetPlusButton/Lock"));

  Force({"NoWin"});
  ASSERT_TRUE(Tap("SpinButton"));
  // Whether this tap lands doesn't matter, so its result is dropped. What counts is that the bet
  // is still 2,000 after the spin.
  std::ignore = Tap("BetMinusButton", 0.2);
  ASSERT_TRUE(WaitFor(WaitingForInput));
  EXPECT_EQ(Bet(), 2000);

  ASSERT_TRUE(LeaveSlot());
  ASSERT_TRUE(OpenSlot());
  EXPECT_EQ(Bet(), 2000);
}

TEST_F(LanternMoorTest, ANewLevelUnlocksTheNextBet) {
  // Starts just below the level of the last bet tier, so BetMaxButton first stops short of the
  // highest bet and the spin then unlocks it.
  ASSERT_TRUE(OpenSlotBefore(server.GetWorld().levels.betTiers.back().level));
  ASSERT_TRUE(Tap("BetMaxButton"));
  const Decimal highest = Bet();
  Force({"NoWin"});
  ASSERT_TRUE(Spin());
  // The new level may bring dialogs, and a tap on the bet button would not reach it behind them.
  ASSERT_TRUE(RunUntil([&] { return IsHome() && !Get<ui::IDialogQueueManager>().IsDialogVisible(); }));
  ASSERT_TRUE(Tap("BetPlusButton"));
  EXPECT_GT(Bet(), highest);
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(LanternMoorTest, LogsItsLoadItsSpinsAndItsButtons) {
  analytics::RecordedEvents events;
  bind = [&](TestModule& root) { root.Rebind<analytics::IEventTracker>().To(events).CrossContext(); };
  ASSERT_TRUE(OpenSlot());
  ASSERT_TRUE(Tap("BetMinusButton"));
  Force({"NoWin"});
  ASSERT_TRUE(Spin());
  // The tracker is a local of this test, so the program that is bound to it is stopped while it
  // still exists.
  StopProgram();

  const auto logged = [](std::string_view event, auto... details) {
    // Wants a single line that starts with the event's name and holds every detail. The space
    // after the name keeps "g/s" from matching a longer name that begins alike.
    return testing::Contains(testing::AllOf(testing::StartsWith(std::string(event) + " "), HasSubstr(details)...));
  };
  EXPECT_THAT(events.lines, logged("g/10-gls", R"("g":"LanternMoor")", R"("ci":"LanternMoor")"));
  EXPECT_THAT(events.lines, logged("g/20-glc", R"("tl":)"));
  EXPECT_THAT(events.lines, logged("m/vdb", "Minus"));
  // 500 is the bet after the tap on BetMinusButton, down from 1,000.
  EXPECT_THAT(events.lines, logged("g/s", R"("c0":500)", R"("c1":0)", R"("cn":"g-b")", R"("gm":0)", R"("n":1)"));
}

TEST_F(LanternMoorTest, AutoPlayRunsUntilTheChipsRunOutAndSaysSo) {
  ASSERT_TRUE(OpenSlot());
  // Pays for three bets of 1,000 and leaves 500, which is too little for a fourth.
  ServerChips() = 3500;
  Force({"NoWin", "NoWin", "NoWin"});
  // The dialog has to stay open until the last check looks for it.
  dismissesMessages = false;
  ASSERT_TRUE(Tap("TurboButton"));
  EXPECT_TRUE(FindActive("TurboButton/Auto"));
  ASSERT_TRUE(WaitFor(WaitingForInput));

  EXPECT_EQ(SpinsPlayed(), 3);
  EXPECT_EQ(ClientChips(), 500);
  EXPECT_TRUE(FindActive("TurboButton/Manual"));
  EXPECT_TRUE(RunUntil([&] { return Get<ui::IDialogQueueManager>().IsDialogVisible(); }, 2));
}

TEST_F(LanternMoorTest, AutoPlayOutlastsANewLevelAndEndsWithStop) {
  int level = 0;  // the last that unlocks a machine
  const Json unlocks = server::ContentDocuments::Read("content").byId.At("FeaturesUnlock").json;
  for (const Json& unlock : unlocks["SlotGames"].Items()) level = std::max(level, unlock["LevelMin"].AsInt());
  // The highest LevelMin among the machines is a level that surely unlocks one, so the dialog for
  // it has an award to show.
  ASSERT_TRUE(OpenSlotBefore(level));
  Force({"NoWin", "NoWin", "NoWin"});
  dismissesMessages = false;
  ASSERT_TRUE(Tap("TurboButton"));
  const auto& dialogs = Get<ui::IDialogQueueManager>();
  ASSERT_TRUE(RunUntil([&] { return dialogs.IsDialogVisible(); }, 10));
  EXPECT_TRUE(RunUntil([&] { return FindActive("LevelUpDialog/GameUnlockAward"); }, 3)) << "it waited for a tap";
  // Long enough for automatic play to go on by itself if the open dialog didn't hold it back.
  RunFor(15);
  EXPECT_EQ(SpinsPlayed(), 1) << "the player may be away";
  ASSERT_TRUE(Tap("LevelUpDialog/Ok"));
  ASSERT_TRUE(WaitFor(WaitingForAutoSpin, 5));
  RunFor(1);
  // After the dialog, the next automatic spin must leave a pause in which the views aren't locked,
  // so that buttons can still be tapped.
  EXPECT_TRUE(IsIn(WaitingForAutoSpin) && !Get<ui::ViewLockerManager>().IsLocked()) << "the player may want to leave";
  ASSERT_TRUE(RunUntil([&] { return SpinsPlayed() == 2; }, 5));
  RunFor(0.3);
  EXPECT_EQ(TextOf("SpinButton/Text"), "Stop");
  ASSERT_TRUE(Tap("SpinButton"));
  ASSERT_TRUE(WaitFor(WaitingForInput, 5));
  EXPECT_TRUE(FindActive("TurboButton/Manual"));
  // Three outcomes were forced but only two are used: the stop ended automatic play as well as the
  // reels.
  EXPECT_EQ(SpinsPlayed(), 2);
}

TEST_F(LanternMoorTest, FreeSpinsDoNotTellTheChipsOfALevelBeforeItsDialog) {
  ASSERT_TRUE(OpenSlotBefore(3));
  // One outcome for the paid spin and ten for its free spins. As none of the ten wins, a change of
  // the meter could only come from the level.
  Force({"FreeSpins", "NoWin", "NoWin", "NoWin", "NoWin", "NoWin", "NoWin", "NoWin", "NoWin", "NoWin", "NoWin"});
  dismissesMessages = false;
  ASSERT_TRUE(Tap("SpinButton"));
  ASSERT_TRUE(RunUntil([&] { return FindActive("FreeSpinsCounter"); }, 30));
  // Read once the free spins have begun, when the bet is already off the meter.
  const std::string before = TextOf("ChipMeter/Text");
  ASSERT_TRUE(RunUntil([&] { return FreeSpinsLeft() == 5; }, 60));
  EXPECT_EQ(TextOf("ChipMeter/Text"), before);
  ASSERT_TRUE(RunUntil([&] { return FindActive("LevelUpDialog/Ok"); }, 90));
  // The client's balance already holds the chips of the new level, but the meter must not show
  // them before the dialog is closed.
  EXPECT_NE(TextOf("ChipMeter/Text"), FormatNumber(ClientChips()));
  RunFor(2);
  ASSERT_TRUE(Tap("LevelUpDialog/Ok"));
  RunFor(5);
  EXPECT_EQ(TextOf("ChipMeter/Text"), FormatNumber(ClientChips()));
}

TEST_F(LanternMoorTest, APayTableThatIsAskedForDuringASpinComesAfterItsWinAndAutoPlayWaits) {
  ASSERT_TRUE(OpenSlot());
  Force({"BigWin", "NoWin"});
  dismissesMessages = false;
  ASSERT_TRUE(Tap("TurboButton"));
  ASSERT_TRUE(WaitFor(Spinning));
  ASSERT_TRUE(Tap("HelpButton"));
  ASSERT_TRUE(WaitFor(WinCelebration));
  // The request was made while the reels turned, so the pay table has to stay away until the win
  // has been celebrated.
  EXPECT_FALSE(FindActive("PayTable/Next"));
  EXPECT_TRUE(RunUntil([&] { return FindActive("PayTable/Next"); }, 20));
  // Automatic play is still on, so the count stays at 1 only because the open pay table holds it
  // back.
  RunFor(10);
  EXPECT_EQ(SpinsPlayed(), 1);
  ASSERT_TRUE(Tap("PayTable/NP-closeButton"));
  EXPECT_TRUE(WaitFor(Spinning, 3));
}

TEST_F(LanternMoorTest, AutoPlayKeepsTheScreenAwakeUntilTheSlotCloses) {
  struct RecordingDevice final : Device {
    using Device::Device;
    void KeepAwake(bool value) override { isAwake = value; }
    bool isAwake = false;
  };
  FrameLoop deviceFrames;
  RecordingDevice device(deviceFrames, profile.Path());
  // Locals are destroyed in reverse order, so this stops the program before the device it uses
  // goes away, also when an ASSERT leaves the test early. It has to stay below the device.
  const Subscription stopsBeforeTheDevice([&] { StopProgram(); });
  bind = [&](TestModule& root) { root.Rebind<Device>().To(static_cast<Device&>(device)).CrossContext(); };
  ASSERT_TRUE(OpenSlot());
  ASSERT_TRUE(Tap("TurboButton"));
  EXPECT_TRUE(device.isAwake);

  // Leaves for another slot without turning automatic play off, so the closing of this one has to
  // let the screen sleep again.
  Get<sequencer::IActionRouter>().StartAction(
      sequencer::EventAction(sequencer::EventActionSystem::Game, "", "PedlarsCart"));
  ASSERT_TRUE(RunUntil([&] { return FindActive("Wagon"); }));
  EXPECT_FALSE(device.isAwake);
}

TEST_F(LanternMoorTest, FreeSpinsPlayByThemselvesAndEndWithTheirTotal) {
  ASSERT_TRUE(OpenSlot());
  Force({"FreeSpins", "SmallWin", "NoWin", "NoWin", "NoWin", "NoWin", "NoWin", "NoWin", "NoWin", "NoWin", "OneLine"});
  ASSERT_TRUE(Tap("SpinButton"));
  ASSERT_TRUE(RunUntil([&] { return FindActive("FreeSpinsBanner"); }));
  EXPECT_EQ(TextOf("FreeSpinsBanner/Amount"), "10");
  // Taken after the paid spin was charged. Free spins cost nothing, so the balance grows from here
  // by exactly what the last banner shows.
  const Decimal before = ClientChips();

  ASSERT_TRUE(RunUntil([&] { return FindActive("FreeSpinsCounter"); }));
  // One of the ten has already begun when the counter appears.
  EXPECT_EQ(TextOf("FreeSpinsCounter/Left"), "9");
  ASSERT_TRUE(RunUntil([&] { return FindActive("FreeSpinsBanner"); }, 120));
  RunFor(1.6);
  std::string total = TextOf("FreeSpinsBanner/Amount");
  EXPECT_EQ(TextOf("FreeSpinsCounter/Total"), total);
  EXPECT_NE(TextOf("SpinButton/Text"), "Skip");
  // The text groups its digits and the balance doesn't: "12,500" becomes "12500".
  std::erase(total, ',');
  EXPECT_EQ(total, (ClientChips() - before).ToText());

  ASSERT_TRUE(WaitFor(WaitingForInput));
  // The paid spin and its ten free ones.
  EXPECT_EQ(SpinsPlayed(), 11);
  EXPECT_FALSE(FindActive("FreeSpinsCounter"));
  EXPECT_EQ(TextOf("SpinButton/Text"), "Spin");
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(LanternMoorTest, WhatMerelyWantsAttentionWaitsForTheTotalOfFreeSpins) {
  ASSERT_TRUE(OpenSlot());
  Force({"FreeSpins", "NoWin", "NoWin", "NoWin", "NoWin", "NoWin", "NoWin", "NoWin", "NoWin", "NoWin", "OneLine"});
  ASSERT_TRUE(Tap("SpinButton"));
  ASSERT_TRUE(RunUntil([&] { return FindActive("FreeSpinsCounter"); }));
  // The opening banner has to be gone, or the wait for the closing one below would end at once.
  ASSERT_TRUE(RunUntil([&] { return !FindActive("FreeSpinsBanner"); }));
  sequencer::EventAction offer(sequencer::EventActionSystem::Dialog, "LunetDialog", "LowPremiumDialog");
  offer.isUnasked = true;
  Get<sequencer::IActionRouter>().StartAction(offer);
  const auto& dialogs = Get<ui::IDialogQueueManager>();
  // Stops at whichever comes first, so a dialog that overtakes the total is caught by the next
  // check.
  ASSERT_TRUE(RunUntil([&] { return FindActive("FreeSpinsBanner") || dialogs.IsDialogVisible(); }, 120));
  EXPECT_FALSE(dialogs.IsDialogVisible());
  EXPECT_TRUE(RunUntil([&] { return dialogs.IsDialogVisible(); }, 10));
  EXPECT_FALSE(FindActive("FreeSpinsBanner"));
}

TEST_F(LanternMoorTest, AKilledClientResumesWithTheRightReelsSpinsAndBalance) {
  ASSERT_TRUE(OpenSlot());
  Force({"SmallWin"});
  ASSERT_TRUE(Tap("SpinButton"));
  ASSERT_TRUE(RunUntil([&] { return SpinsPlayed() == 1; }));
  // Kept as a value of its own, because the restart replaces the program that holds the reply.
  const SlotsPlayfield result = InSlot<LatestSpinSource>().Get().finalPlayfield;
  // Starts anew without leaving the slot, as if the client had been killed in the middle of the
  // spin.
  StartProgram();
  ASSERT_TRUE(OpenSlot());
  EXPECT_TRUE(ShowsReply());
  for (const auto cell : InSlot<BasicSlotsModel>().GetAllSymbolCoordinates()) {
    EXPECT_EQ(InSlot<LatestSpinSource>().Get().finalPlayfield.GetVisibleSymbol(cell), result.GetVisibleSymbol(cell));
  }
  EXPECT_EQ(ClientChips(), ServerChips());

  ASSERT_TRUE(Tap("BetMinusButton"));
  Force({"FreeSpins", "NoWin", "NoWin", "NoWin"});
  ASSERT_TRUE(Tap("SpinButton"));
  // The count began again at 0 with the restart, so 4 means the paid spin and three free ones. Ten
  // less three leaves the 7 that the banner must show.
  ASSERT_TRUE(RunUntil([&] { return SpinsPlayed() == 4; }));
  StartProgram();
  ASSERT_TRUE(EnterSlot());
  ASSERT_TRUE(RunUntil([&] { return FindActive("FreeSpinsBanner"); }));
  EXPECT_EQ(TextOf("FreeSpinsBanner/Amount"), "7");
  EXPECT_EQ(Bet(), 500);
  ASSERT_TRUE(WaitFor(WaitingForInput, 600));
  // The remaining free spins aren't forced and may win more of their kind, so 7 is only the least.
  EXPECT_GE(SpinsPlayed(), 7);
  EXPECT_EQ(ClientChips(), ServerChips());
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(LanternMoorTest, AGameThatKeepsFailingLetsThePlayerOut) {
  ASSERT_TRUE(OpenSlot());
  Force({"Reload", "Reload", "Reload"});
  ASSERT_TRUE(Spin());
  ASSERT_TRUE(Spin());
  // Only a tap, since this spin must end in the list of games and not in the slot as the two
  // before it.
  ASSERT_TRUE(Tap("SpinButton"));
  EXPECT_TRUE(RunUntil([&] { return FindActive("ListView"); }));
}

TEST_F(LanternMoorTest, ABadReplyEndsInTheRestartDialogWhichReopensTheGame) {
  ASSERT_TRUE(OpenSlot());
  Force({"Reload"});
  ASSERT_TRUE(Spin());
  // Exactly one message: the player must not be told twice about the same failure.
  EXPECT_THAT(messages, ElementsAre("DIALOG/GENERIC_RESTART_TITLE"));
  // A spin without a usable reply doesn't count as played.
  EXPECT_EQ(SpinsPlayed(), 0);
  EXPECT_EQ(ClientChips(), ServerChips());
  EXPECT_EQ(Get<ui::IDialogQueueManager>().GetAllowedPriority(), ui::DialogPriority::NONE);
  Force({"NoWin"});
  // No OpenSlot before it: the restart itself has to bring the player back into the game.
  EXPECT_TRUE(Spin());
}

TEST_F(LanternMoorTest, AMalformedEventIsLoggedAndSkipped) {
  ASSERT_TRUE(OpenSlot());
  Force({"MalformedEvents"});
  ASSERT_TRUE(Spin());
  EXPECT_THAT(messages, IsEmpty());
  // The one error is the expected one. A second would fail this, as ElementsAre wants the whole
  // list to match.
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Skipping a malformed TransformSymbol event")));
  EXPECT_TRUE(ShowsReply());
  EXPECT_EQ(ClientChips(), ServerChips());
}

TEST_F(LanternMoorTest, ABetIsChargedOnceWhenItsReplyIsLost) {
  ASSERT_TRUE(OpenSlot());
  const Decimal before = ClientChips();
  Force({"NoWin"});
  // Two replies get lost, so the same bet is sent three times. The balance must still fall by
  // 1,000 and not by 3,000.
  server.Misbehave({.path = "Velkor/LanternMoor/spin", .trouble = server::Trouble::Dropped, .times = 2});
  ASSERT_TRUE(Spin());
  EXPECT_EQ(ServerChips(), before - 1000);
  EXPECT_EQ(ClientChips(), before - 1000);
  EXPECT_TRUE(ShowsReply());
}

TEST_F(LanternMoorTest, ThePayTablePagesAndCloses) {
  ASSERT_TRUE(OpenSlot());
  ASSERT_TRUE(Tap("HelpButton"));
  ASSERT_TRUE(RunUntil([&] { return FindActive("PayTable/Next"); }));
  RunFor(1);
  const auto& dots = FindActive("PayTable/Dots")->Require<ui::CardSliderPageIndicator>();
  // Pages count from 1. The last turn goes back, to show that Next is enabled again after the end
  // was reached.
  const std::tuple<std::string_view, int, std::string_view> turns[] = {
      {"Next", 2, "Features"}, {"Next", 3, "Extras"}, {"Next", 4, "Lines"}, {"Previous", 3, "Extras"}};
  const auto isEnabled = [&](std::string_view arrow) {
    return FindActive(arrow)->Require<ui::ScalingButton>().IsButtonEnabled();
  };
  EXPECT_FALSE(isEnabled("PayTable/Previous"));
  for (const auto& [arrow, number, page] : turns) {
    ASSERT_TRUE(Tap(fmt::format("PayTable/{}", arrow)));
    RunFor(1.5);
    EXPECT_EQ(dots.CurrentPage(), number);
    EXPECT_EQ(isEnabled("PayTable/Next"), number < 4);
    // The shown page rests in the middle, within one unit, once the slide has ended.
    EXPECT_NEAR(FindActive(fmt::format("PayTable/Content/{}", page))->Position().x, 0, 1);
  }
  ASSERT_TRUE(Tap("PayTable/NP-closeButton"));
  ASSERT_TRUE(RunUntil([&] { return !FindActive("PayTable") && IsHome(); }));
  EXPECT_TRUE(Spin(600));
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

}  // namespace
}  // namespace velkor::slots
