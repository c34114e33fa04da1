// What opens while a slot plays: see "Who may open now" in `src/ui/README.md`.

#include "engine/device/device.h"
#include "engine/scene/game_object.h"
#include "games/slots/machine/spin/auto_play_controller.h"
#include "games/slots/model/basic_slots_model.h"
#include "sequencer/routing/event_action.h"
#include "sequencer/routing/i_action_router.h"
#include "tests/support/edited_documents.h"
#include "tests/support/slot_fixture.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/dialogs/interruptions.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::slots {
namespace {

using enum SpinState;

// Fixture for questions of order: which panel, dialog, win or bonus game comes first when several
// want the screen. Tests change the game's documents through `documents` before they open the
// slot, and close dialogs themselves.
struct WhoMayOpenTest : SlotTest {
  WhoMayOpenTest() {
    dismissesMessages = false;
    bind = [this](TestModule& module) { documents.Bind(module); };
  }
  // Members of this class are destroyed before the base class's destructor runs, so the program
  // has to stop here, while the documents it was bound to still exist.
  ~WhoMayOpenTest() override { StopProgram(); }

  /// At a level that has boosters.
  void Open(int level = 20) {
    StartProgram();
    ASSERT_TRUE(ArriveHome());
    ServerAccount().level = level;
    StopProgram();
    ASSERT_TRUE(OpenSlot());
  }
  // Returns as soon as the object is active. A false result therefore means that it stayed away
  // for all of `seconds`, which is how tests show that something waits.
  bool Shows(std::string_view names, double seconds) {
    return RunUntil([&] { return FindActive(names); }, seconds);
  }
  bool IsDialogVisible() { return Get<ui::IDialogQueueManager>().IsDialogVisible(); }

  /// Lets a sequence begin with an item that opens a dialog, a moment later, and then triggers the campaigns of
  /// "Asked" in both ways.
  void AskIn(const std::string& document, const std::string& sequence, std::string_view first) {
    const std::string begin = fmt::format(R"({{"Id":"{}","Root":"{}","Items":[)", sequence, first);
    documents.EditText(document, begin,
                       fmt::format(R"({{"Id":"{}","Root":"ask","Items":[{{
      "Id":"ask","DelayMS":150,"NextItems":["{}","trigger","count"],"Method":"ActionRouter","MethodParams":{{
      "EventAction":{{"System":"Dialog","SystemType":"LunetDialog","ActionId":"SampleTourDialog"}}}}}},{{
      "Id":"trigger","Method":"Tessivar","MethodParams":{{"EventName":"Asked"}}}},{{
      "Id":"count","Method":"ActionRouter","MethodParams":{{
      "EventAction":{{"System":"Tessivar","SystemType":"CountOccurrence","ActionId":"Asked"}}}}}},)",
                                   sequence, first));
  }

  EditedDocuments documents{*this};
};

TEST_F(WhoMayOpenTest, WhatIsAskedForComesBeforeABonusGameAndAtOnceWithinIt) {
  Open();
  Force({"FoxHollowHalfWay"});
  ASSERT_TRUE(Tap("SpinButton"));
  ASSERT_TRUE(WaitFor(Spinning));
  // Asked for while the reels spin, so the pay table has to come ahead of the bonus game.
  ASSERT_TRUE(Tap("HelpButton"));
  ASSERT_TRUE(Shows("PayTable/Next", 30));
  EXPECT_TRUE(OpenBonusGames().empty());
  RunFor(1);
  ASSERT_TRUE(Tap("PayTable/NP-closeButton"));

  ASSERT_TRUE(WaitFor(Pause));
  ASSERT_TRUE(RunUntil([&] { return !OpenBonusGames().empty(); }));
  RunFor(3);
  EXPECT_FALSE(FindActive("Boosters/Toggle")->Require<ui::BaseButton>().IsButtonEnabled())
      << "the panel would cover the bonus game";
  // Within the bonus game the same button has to work at once, hence the short limit of three
  // seconds.
  ASSERT_TRUE(Tap("HelpButton"));
  EXPECT_TRUE(Shows("PayTable/Next", 3));
  RunFor(1);
  ASSERT_TRUE(Tap("PayTable/NP-closeButton"));
  // Touches the bonus game at every poll until the machine waits for input. The cast to void
  // discards the result of the touch, and only the state decides.
  ASSERT_TRUE(RunUntil([&] { return static_cast<void>(TouchBonusGame()), IsIn(WaitingForInput); }, 120));
  EXPECT_TRUE(FindActive("Boosters/Toggle")->Require<ui::BaseButton>().IsButtonEnabled());
}

TEST_F(WhoMayOpenTest, ADialogOfTheMachineItselfComesBeforeTheFirstFreeSpin) {
  Json slot = server::ContentDocuments::Read("content").byId.At(game).json, sequences = Json::Array();
  for (const Json& sequence : Json(slot["EventSequences"]).Items()) {
    // Drops the slot's own sequence of this name, so the one appended below is the only one left.
    if (sequence["Id"].AsText("") != "InitialFreeSpinCelebration") sequences.Append(sequence);
  }
  sequences.Append(Json::Parse(R"({"Id": "InitialFreeSpinCelebration", "Root": "ask", "Items": [
    {"Id": "ask", "Method": "ActionRouter", "MethodParams": {
      "EventAction": {"System": "Dialog", "SystemType": "LunetDialog", "ActionId": "SampleTourDialog"}}}]})"));
  documents.edited[game] = slot.Set("EventSequences", sequences);
  ASSERT_TRUE(OpenSlot());
  Force({"FreeSpins"});
  ASSERT_TRUE(Tap("SpinButton"));
  ASSERT_TRUE(RunUntil([&] { return IsDialogVisible(); }, 30));
  // Still one spin when the dialog appears, which is the paid one, so no free spin has started
  // behind it.
  EXPECT_EQ(InSlot<BasicSlotsModel>().numSpinsThisSession, 1);
}

TEST_F(WhoMayOpenTest, AWinWaitsUntilThePlayerHasReadThePanelOrTapsSpin) {
  Open();
  for (const char* closing : {"Boosters/Close", "SpinButton"}) {
    Force({"BigWin"});
    ASSERT_TRUE(Tap("TurboButton"));
    ASSERT_TRUE(WaitFor(Spinning));
    ASSERT_TRUE(Tap("Boosters/Toggle"));
    // Time enough for the reels to stop. The state is still Spinning afterwards because the win
    // waits for the panel.
    RunFor(20);
    ASSERT_TRUE(FindActive("Boosters/Panel")) << closing;
    EXPECT_TRUE(IsIn(Spinning));
    ASSERT_TRUE(Tap(closing));
    EXPECT_TRUE(WaitFor(WinCelebration, 3)) << closing;
    EXPECT_FALSE(FindActive("Boosters/Panel"));
    // Ends auto play, which would otherwise start another spin instead of coming to rest for the
    // next pass.
    InSlot<AutoPlayController>().SetManual();
    ASSERT_TRUE(WaitFor(WaitingForInput));
  }
}

TEST_F(WhoMayOpenTest, ADrawerThatABonusGameCoversDoesNotKeepItFromEnding) {
  documents.AddDrawer(game);
  ASSERT_TRUE(OpenSlot());
  Force({"FoxHollowHalfWay"});
  ASSERT_TRUE(Tap("SpinButton"));
  ASSERT_TRUE(Shows("BonusBanner", 30));
  // Opened between the banner and the bonus game, which then covers the drawer so that the player
  // cannot close it.
  ASSERT_TRUE(Tap("Drawer"));
  ASSERT_TRUE(RunUntil([&] { return !OpenBonusGames().empty(); }));
  EXPECT_TRUE(RunUntil([&] { return static_cast<void>(TouchBonusGame()), IsIn(WaitingForInput); }, 120));
}

TEST_F(WhoMayOpenTest, ABonusGameOpensItsOwnDialogButAnOfferWaits) {
  showsLobbyPrompts = true;  // with campaigns
  // The campaign answers the "Asked" event that AskIn raises, so the offer is requested during the
  // bonus game's own intro.
  documents.edited["TessivarEvents"] =
      Json::Parse(R"({"Conditions": {}, "Actions": {"Offer": {"Preset": "LowPremiumDialog"}},
      "Campaigns": {"Offer": {"Enabled": true, "Triggers": ["Asked"], "Actions": ["Offer"]}}})");
  AskIn("FoxHollow", "StageIntro", "prompt");
  ASSERT_TRUE(OpenSlot());
  Force({"FoxHollowHalfWay"});
  ASSERT_TRUE(Tap("SpinButton"));
  ASSERT_TRUE(WaitFor(Pause));
  ASSERT_TRUE(Shows("SampleTourDialog", 10));
  ASSERT_TRUE(IsIn(Pause));
  RunFor(1);
  Get<ui::IDialogQueueManager>().CloseCurrentDialog(true);
  // The offer has been requested by now and must stay away while the bonus game goes on.
  EXPECT_FALSE(Shows("LowPremiumDialog", 3));
  // One step of play: touches the game, closes the tour dialog that each stage's intro brings
  // again, and returns the offer once it shows, which ends the polling.
  const auto play = [&] {
    TouchBonusGame();
    if (FindActive("SampleTourDialog")) Get<ui::IDialogQueueManager>().CloseCurrentDialog(true);  // of the next stage
    return FindActive("LowPremiumDialog");
  };
  ASSERT_TRUE(RunUntil(play, 120));
  // The offer has just appeared, so this state proves that it came only after the bonus game had
  // ended.
  EXPECT_TRUE(IsIn(WaitingForInput)) << EnumName(InSlot<BasicSlotsModel>().CurrentSpinState());
}

TEST_F(WhoMayOpenTest, AButtonInAPanelOpensWhatTheGameHasQueuedByItself) {
  using enum sequencer::EventActionSystem;
  for (const auto& [system, type, shown] :
       {std::tuple(Inbox, "", "InboxDialog"), {Pellaq, "OpenPellaqDialog", "Cards/card7"}}) {
    SCOPED_TRACE(shown);
    // Gives the panel's store button the same action that the game queues by itself below.
    documents.EditText("BoosterInventory", R"({"Preset":"FelganStoreDialog"})",
                       fmt::format(R"({{"System":"{}","SystemType":"{}"}})", EnumName(system), type));
    Open();
    ASSERT_TRUE(Tap("Boosters/Toggle"));
    ASSERT_TRUE(Shows("Boosters/Panel", 3));
    sequencer::EventAction unasked(system, type);
    // Marks the request as the game's own, so it has to wait behind the open panel. The tap on the
    // button then asks for the same dialog and must open it.
    unasked.isUnasked = true;
    Get<sequencer::IActionRouter>().StartAction(unasked);
    EXPECT_FALSE(Shows(shown, 2));
    ASSERT_TRUE(Tap("Panel/Body/Store"));
    ASSERT_TRUE(Shows(shown, 3));
    RunFor(1);
    Get<ui::IDialogQueueManager>().CloseCurrentDialog(true);
    EXPECT_TRUE(RunUntil([&] { return !IsDialogVisible(); }, 3));
    // Two requests were made for one dialog. If the queued one were still there, it would open a
    // second time within these three seconds.
    EXPECT_FALSE(RunUntil([&] { return IsDialogVisible(); }, 3)) << "it comes once";
  }
}

TEST_F(WhoMayOpenTest, AButtonInAPanelOpensItsDialogHoweverItsSequenceAsksForIt) {
  showsLobbyPrompts = true;  // with campaigns
  documents.edited["TessivarEvents"] =
      Json::Parse(R"({"Conditions": {}, "Actions": {"Store": {"Preset": "FelganStoreDialog"}},
      "Campaigns": {"More": {"Enabled": true, "Triggers": ["More"], "Actions": ["Store"]}}})");
  // Three ways to the same store: directly through the router, by an event that triggers the
  // campaign, and by counting an occurrence of that event.
  for (const char* request : {R"("ActionRouter","MethodParams":{"EventAction":{"Preset":"FelganStoreDialog"}})",
                              R"("Tessivar","MethodParams":{"EventName":"More"})",
                              R"("ActionRouter","MethodParams":{"EventAction":
           {"System":"Tessivar","SystemType":"CountOccurrence","ActionId":"More"}})"}) {
    SCOPED_TRACE(request);
    // The button now plays the sequence added below. Its 150 ms delay separates the request from
    // the tap, and it must still count as asked for by the player.
    documents.EditText("BoosterInventory", R"("Actions":[{"Preset":"FelganStoreDialog"}])",
                       R"("EventSequenceIdToPlay":"More")");
    Json& panel = documents.edited["BoosterInventory"];
    Json sequences = panel["EventSequences"];
    panel.Set("EventSequences",
              sequences.Append(Json::Parse(fmt::format(
                  R"({{"Id":"More","Root":"ask","Items":[{{"Id":"ask","DelayMS":150,"Method":{}}}]}})", request))));
    Open();
    ASSERT_TRUE(Tap("Boosters/Toggle"));
    ASSERT_TRUE(Shows("Boosters/Panel", 3));
    RunFor(1);
    ASSERT_TRUE(Tap("Panel/Body/Store"));
    EXPECT_TRUE(Shows("BoosterStore", 3));
    // Nothing taps the panel's close button, so the panel has to give way to the store by itself.
    EXPECT_TRUE(RunUntil([&] { return !FindActive("Boosters/Panel"); }, 3));
  }
}

TEST_F(WhoMayOpenTest, ATapOnADrawerOpensItsDialogEachTime) {
  documents.AddDrawer(game);
  AskIn("SampleElementDrawer", "Expand", "slide");
  ASSERT_TRUE(OpenSlot());
  // The second round shows that closing the dialog leaves the drawer ready to ask for it again.
  for (int i = 0; i < 2; ++i) {
    ASSERT_TRUE(Tap("Drawer"));
    ASSERT_TRUE(RunUntil([&] { return IsDialogVisible(); }, 3)) << i;
    RunFor(1);
    Get<ui::IDialogQueueManager>().CloseCurrentDialog(true);
    RunFor(1);
  }
  // A whole spin afterwards shows that neither drawer nor dialog still holds up the machine.
  EXPECT_TRUE(Spin());
}

TEST_F(WhoMayOpenTest, ANewLevelWaitsForAPanelAlsoAfterASpinThatWinsNothing) {
  Open(9);  // the next two levels bring higher bets
  for (const auto& [outcome, state] : {std::pair("NoWin", Spinning), std::pair("BigWin", WinCelebration)}) {
    // Leaves the account one point short of the next level, so the coming spin is enough to reach
    // it. If the level needs 5,000 points, it gets 4,999. The level is read in each pass because
    // the first pass raises it.
    ServerAccount().balances["LevelIndexPoint"] = server.GetWorld().levels.At(ServerAccount().level).points - 1;
    Force({outcome});
    ASSERT_TRUE(Tap("SpinButton"));
    // Without a win the panel is opened while the reels spin, and with a big win during its
    // celebration.
    ASSERT_TRUE(WaitFor(state));
    ASSERT_TRUE(Tap("Boosters/Toggle"));
    RunFor(20);
    EXPECT_TRUE(FindActive("Boosters/Panel")) << outcome;
    // This tap closes the panel rather than starting a spin, and the level dialog may come only
    // then.
    ASSERT_TRUE(Tap("SpinButton"));
    ASSERT_TRUE(Shows("LevelUpDialog/Ok", 3)) << outcome;
    RunFor(1);
    ASSERT_TRUE(Tap("LevelUpDialog/Ok"));
    ASSERT_TRUE(WaitFor(WaitingForInput));
  }
}

TEST_F(WhoMayOpenTest, WhileAWinWaitsForAPanelSpinClosesItAndDialogsOpen) {
  Open();
  for (const char* tapped : {"SpinButton", "HelpButton"}) {
    Force({"BigWin"});
    ASSERT_TRUE(Tap("SpinButton"));
    ASSERT_TRUE(WaitFor(Spinning));
    ASSERT_TRUE(Tap("SpinButton")) << "stops the reels, and is disabled then";
    ASSERT_TRUE(Tap("Boosters/Toggle"));
    RunFor(10);
    ASSERT_TRUE(FindActive("Boosters/Panel"));
    ASSERT_TRUE(Tap(tapped));
    // Compared as text, since == on two char pointers would compare addresses.
    if (tapped == std::string_view("HelpButton")) {
      ASSERT_TRUE(Shows("PayTable/Next", 3));
      RunFor(1);
      // The pay table opens over the waiting win, which must not start its celebration behind it.
      EXPECT_TRUE(IsIn(Spinning));
      ASSERT_TRUE(Tap("PayTable/NP-closeButton"));
    }
    EXPECT_TRUE(WaitFor(WinCelebration, 3)) << tapped;
    ASSERT_TRUE(WaitFor(WaitingForInput));
  }
}

TEST_F(WhoMayOpenTest, SpinSaysContinueWhileAJackpotWaitsForAPanel) {
  // Has to be set before Open, which loads the slot named here.
  game = "OwlHours";
  Open();
  Force({"MoonJackpot"});
  ASSERT_TRUE(Tap("SpinButton"));
  ASSERT_TRUE(WaitFor(Spinning));
  // Waits for the stage of the spin in which the button is off, so the label checked below belongs
  // to the waiting jackpot.
  ASSERT_TRUE(RunUntil([&] { return !FindActive("SpinButton")->Require<ui::BaseButton>().IsButtonEnabled(); }, 30));
  ASSERT_TRUE(Tap("Boosters/Toggle"));
  RunFor(10);
  ASSERT_TRUE(FindActive("Boosters/Panel"));
  EXPECT_THAT(TextOf("SpinButton/Text"), testing::HasSubstr("Continue"));
  ASSERT_TRUE(Tap("SpinButton"));
  EXPECT_TRUE(Shows("JackpotBanner", 3));
  EXPECT_TRUE(WaitFor(WaitingForInput));
}

TEST_F(WhoMayOpenTest, WhatWasAskedForBeforeAPanelComesAfterTheWinThatWaitsForThePanel) {
  Open();
  Force({"BigWin"});
  ASSERT_TRUE(Tap("SpinButton"));
  ASSERT_TRUE(WaitFor(Spinning));
  ASSERT_TRUE(Tap("HelpButton"));
  ASSERT_TRUE(Tap("Boosters/Toggle"));
  RunFor(10);
  EXPECT_TRUE(FindActive("Boosters/Panel"));
  ASSERT_TRUE(Tap("SpinButton"));
  ASSERT_TRUE(WaitFor(WinCelebration, 3));
  // Checked as the celebration begins: the pay table was asked for before the panel opened, yet
  // the win goes first.
  EXPECT_FALSE(FindActive("PayTable/Next"));
  EXPECT_TRUE(Shows("PayTable/Next", 30));
}

TEST_F(WhoMayOpenTest, ABonusGameShowsItsWinBeforeADialogThatHasWaitedForAPanel) {
  ASSERT_TRUE(OpenSlot());
  Force({"FoxHollowHalfWay"});
  ASSERT_TRUE(Tap("SpinButton"));
  ASSERT_TRUE(WaitFor(Pause));
  ASSERT_TRUE(RunUntil([&] { return !OpenBonusGames().empty(); }));
  Get<sequencer::IActionRouter>().StartAction(
      sequencer::EventAction(sequencer::EventActionSystem::Dialog, "LunetDialog", "SampleTourDialog"));
  // The test stands in for a panel: the subscriptions returned by Open keep the interruption open
  // until they are cleared.
  auto& interruptions = Get<ui::Interruptions>();
  Subscriptions panel = interruptions.Open();  // while the dialog loads
  // Plays the bonus game until it is held up by the open interruption.
  ASSERT_TRUE(RunUntil([&] { return static_cast<void>(TouchBonusGame()), interruptions.IsWaitingForPlayer(); }, 120));
  panel.Clear();
  // Releasing the panel frees both the win and the dialog. The dialog must stay away for the first
  // second, as the win is shown before it.
  EXPECT_FALSE(Shows("SampleTourDialog", 1));
  EXPECT_TRUE(Shows("SampleTourDialog", 30));
}

TEST_F(WhoMayOpenTest, DialogsOpenWhenTheNextFreeSpinFailsForLackOfANetwork) {
  configure = [](AppConfig& config) { config.networkEndpoint = "https://example.invalid/"; };
  ASSERT_TRUE(OpenSlot());
  Force({"FreeSpins"});
  ASSERT_TRUE(Tap("SpinButton"));
  // Going offline only once a free spin is due lets the paid spin succeed, and the request for the
  // free spin is what fails.
  ASSERT_TRUE(RunUntil([&] { return IsIn(WaitingForFreeSpin); }));
  Get<Device>().SetOnline(false);
  // The failed free spin must bring the machine back to waiting for input, for otherwise later
  // dialogs would be held back.
  ASSERT_TRUE(WaitFor(WaitingForInput));
  ASSERT_TRUE(RunUntil([&] { return IsDialogVisible(); }));
  RunFor(1);
  Get<ui::IDialogQueueManager>().CloseCurrentDialog(true);
  ASSERT_TRUE(RunUntil([&] { return !IsDialogVisible(); }));
  ASSERT_TRUE(IsIn(WaitingForInput));
  // With the network back, the pay table has to open, which shows that the failure left no block
  // on dialogs.
  Get<Device>().SetOnline(true);
  ASSERT_TRUE(Tap("HelpButton"));
  EXPECT_TRUE(Shows("PayTable/Next", 5));
}

}  // namespace
}  // namespace velkor::slots
