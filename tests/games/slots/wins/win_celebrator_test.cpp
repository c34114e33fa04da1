/*
 * Plays whole spins of a slot with forced outcomes and checks the win celebration: what it
 * displays, how a tap cuts it short, and what remains afterwards. Most tests tap the spin button,
 * wait for the WinCelebration state and then sample the stage while time runs. EditedWinsTest
 * changes the slot's event sequences before the slot opens. The last test leaves the screen out
 * and asks WinCelebrationEvents directly, with a bet and a campaign recorder of its own.
 */
#include "games/slots/wins/win_celebrator.h"

#include "base/text/number_format.h"
#include "framework/event_manager.h"
#include "games/core/i_bet_model.h"
#include "games/core/win_celebration_resolver.h"
#include "games/slots/model/automatic_plays_model.h"
#include "games/slots/model/basic_slots_model.h"
#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/model/params/slots_common_event_params_factory.h"
#include "games/slots/model/view_interfaces.h"
#include "games/slots/wins/win_celebration_events.h"
#include "games/slots/wins/win_event_params.h"
#include "sequencer/campaigns/i_tessivar_controller.h"
#include "sequencer/playback/event_executor.h"
#include "tests/support/edited_documents.h"
#include "tests/support/slot_fixture.h"
#include "ui/dialogs/dialog_waits.h"
#include "ui/navigation/i_main_controller.h"

namespace velkor::slots {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct WinCelebratorTest : SlotTest {
  void SetUp() override { ASSERT_TRUE(OpenSlot()); }

  // The slot must be ready to take a tap. A failed assertion here ends only this helper, and the
  // calling test runs on.
  void SpinToCelebration(std::string_view outcome) {
    Force({outcome});
    ASSERT_TRUE(Tap("SpinButton"));
    ASSERT_TRUE(WaitFor(SpinState::WinCelebration));
  }
  std::string TotalWin() { return FormatNumber(InSlot<LatestSpinSource>().Get().totalWinnings); }
  // The frames' container itself stays active all the time and is dereferenced here; only its
  // children come and go.
  bool IsStageEmpty() {
    return !FindActive("Wins/BigWin") && !FindActive("Wins/Amount") && !FindActive("Wins/Dim") &&
           FindActive("Wins/Frames")->Children().empty();
  }
};

TEST_F(WinCelebratorTest, EachTierCountsUpToTheWinUnderItsTitleAndLeavesNothingBehind) {
  const std::pair<const char*, const char*> kTiers[] = {
      {"OneLine", ""}, {"MediumWin", ""}, {"BigWin", "Big Win!"}, {"HugeWin", "Huge Win!"}, {"EpicWin", "Epic Win!"}};
  for (const auto& [outcome, expectedTitle] : kTiers) {
    SCOPED_TRACE(outcome);
    SpinToCelebration(outcome);
    // Declared inside the loop, so that the title of one tier can't pass for that of the next. The
    // two lowest tiers never show the title object and leave it empty.
    std::string title, amount;
    // The texts are gone once the slot waits for input, so they are copied at each check while
    // they are on screen. The last copy of the amount is where the counting stopped, and that must
    // be the full win.
    ASSERT_TRUE(RunUntil([&] {
      if (FindActive("Wins/BigWin")) title = TextOf("BigWin/Title/Text");
      if (FindActive("Wins/Amount")) amount = TextOf("Wins/Amount/Text");
      return IsIn(SpinState::WaitingForInput);
    }));
    EXPECT_EQ(title, expectedTitle);
    EXPECT_EQ(amount, TotalWin());
    EXPECT_TRUE(IsStageEmpty());
    EXPECT_TRUE(RunUntil([&] { return FindActive("Lines/LineAmount"); }, 1));
  }
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(WinCelebratorTest, TheSpinButtonSkipsAnEpicWinAtAnyMoment) {
  // At the first three moments the amount is still being presented: one tap jumps to the full
  // amount at normal scale, and a second tap ends the celebration. At 7.3 seconds a single tap is
  // enough.
  for (const double seconds : {0.1, 1.0, 3.5, 7.3}) {
    SpinToCelebration("EpicWin");
    RunFor(seconds);
    ASSERT_TRUE(Tap("SpinButton"));
    if (seconds < 7) {
      RunFor(0.1);
      EXPECT_EQ(TextOf("BigWin/Amount/Text"), TotalWin());
      EXPECT_FLOAT_EQ(FindActive("BigWin/Amount")->LocalScale().y, 1) << seconds;
      ASSERT_TRUE(Tap("SpinButton"));
    }
    EXPECT_TRUE(WaitFor(SpinState::WaitingForInput, 0.5)) << seconds;
    EXPECT_TRUE(IsStageEmpty()) << seconds;
    // Cutting the presentation short must not cost the player any chips: client and server still
    // agree.
    EXPECT_EQ(ClientChips(), ServerChips());
  }
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(WinCelebratorTest, InTurboModeABigWinIsShortButListenersLearnItsTier) {
  std::vector<std::string> tiers;
  // push_back returns nothing, so the comma operator is used to hand back an empty TaskHandle
  // after it.
  const Subscription listener = Get<SharedSlotSignals>().winCelebrationSignal.AddListener(
      [&](const WinEventParams& win) { return tiers.push_back(win.winCelebrationTier), TaskHandle(); });
  Get<AutomaticPlaysModel>().ChangeSpinMode(SpinMode::Turbo);
  SpinToCelebration("BigWin");
  // Nobody taps here: in turbo mode the next spin starts by itself, within 1.5 seconds. The tiers
  // are read right then, so only the first win is in the list.
  EXPECT_TRUE(WaitFor(SpinState::Spinning, 1.5));
  EXPECT_THAT(tiers, ElementsAre("Big"));
}

TEST_F(WinCelebratorTest, ASlotThatIsBeingLeftStaysInExit) {
  InSlot<BasicSlotsModel>().SetCurrentSpinState(SpinState::Exit);
  // Even with a win to celebrate, the call must not overwrite the Exit state.
  InSlot<WinCelebrator>().CelebrateWin({.winningCombinations = {}, .totalWinnings = 5, .scatterTotalWinnings = 0});
  EXPECT_TRUE(IsIn(SpinState::Exit));
}

TEST_F(WinCelebratorTest, ADialogThatACelebrationHoldsBackWaitsForTheLobbyWhenTheSlotIsLeft) {
  dismissesMessages = false;
  SpinToCelebration("EpicWin");
  // The way back to the lobby begins before the message is requested. By the time the dialog is
  // found, the transition must be over and the lobby's list on screen.
  Get<EventManager>().transitionToPreviousSignal.Dispatch();
  ui::ShowMessage(program->Root(), ui::DialogPriority::DEFAULT, "title", "message");
  ASSERT_TRUE(RunUntil([this] { return FindActive("GenericDialog"); }));
  EXPECT_FALSE(Get<ui::IMainController>().IsTransitioning());
  EXPECT_TRUE(FindActive("ListView"));
  EXPECT_EQ(ClientChips(), ServerChips());
}

/// With other event sequences than the sample edition's.
struct EditedWinsTest : SlotTest {
  EditedWinsTest() {
    bind = [this](TestModule& module) { documents.Bind(module); };
  }
  /// Without JSON the slot has no such sequence.
  void ReplaceSequence(std::string_view id, std::string_view json = {}) {
    // Starts from the document that was read, not from an earlier edit, and then assigns the whole
    // entry. A second call in the same test would therefore replace the first one's result.
    Json slot = server::ContentDocuments::Read("content").byId.At(game).json, sequences = Json::Array();
    for (const Json& sequence : slot["EventSequences"].Items()) {
      if (sequence["Id"].AsText() != id) sequences.Append(sequence);
    }
    // The id is set here, so the JSON that a test passes needs none.
    if (!json.empty()) sequences.Append(Json::Parse(json).Set("Id", id));
    documents.edited[game] = slot.Set("EventSequences", sequences);
  }

  EditedDocuments documents{*this};
};

TEST_F(EditedWinsTest, ASequenceOfASkippedWinMayTakeNoTime) {
  // Its only item switches an object on and has no duration, so the sequence is over as soon as it
  // starts.
  ReplaceSequence("WinCelebrationSkipped", R"({"Root": "sum", "Items": [
      {"Id": "sum", "Method": "SetActive", "MethodParams": {"Target": "Wins/BigWin", "Active": true}}]})");
  ASSERT_TRUE(OpenSlot());
  Force({"BigWin"});
  ASSERT_TRUE(Tap("SpinButton"));
  ASSERT_TRUE(WaitFor(SpinState::WinCelebration));
  RunFor(1);
  ASSERT_TRUE(Tap("SpinButton"));
  RunFor(1);
  // Were the stage cleared after the sequence instead of before it, the object would be off by
  // now.
  EXPECT_TRUE(FindActive("Wins/BigWin")) << "the end of the celebration hides it first";
}

TEST_F(EditedWinsTest, ABonusGameThatIsntAnnouncedLeavesNoFramesOnTheReels) {
  ReplaceSequence("TransitionToBonusGameStarted");
  ASSERT_TRUE(OpenSlot());
  Force({"FoxHollow"});
  ASSERT_TRUE(Spin(120));
  EXPECT_THAT(FindActive("Wins/Frames")->Children(), IsEmpty());
}

struct RecordedCampaigns final : sequencer::ITessivarController {
  TaskHandle TriggerEvent(std::string_view name, bool) override { return triggered.emplace_back(name), TaskHandle(); }
  std::vector<std::string> triggered;
};

// The bet is changed between cases, after the events object was built with a reference to this
// model, and each case must be judged by the bet of that moment.
struct FixedBet final : games::IBetModel {
  Decimal TotalBet() const override { return bet; }
  Decimal bet;
};

TEST_F(WinCelebratorTest, TheTierFollowsTheBetAndHigherTiersTriggerMoreCampaignEvents) {
  RecordedCampaigns campaigns;
  FixedBet bets;
  WinCelebrationEvents events(InSlot<games::WinCelebrationResolver>(), bets, Get<AutomaticPlaysModel>(),
                              InSlot<LatestSpinSource>(), InSlot<ISlotSymbolLookup>(),
                              InSlot<SlotsCommonEventParamsFactory>(), InSlot<sequencer::IEventExecutor>(), campaigns);
  // The limits belong to the lower tier: with a bet of 100, a win of 1000 is still Medium and 1001
  // is Big; 5000 is still Huge and 5001 is Epic. No win has no tier, and a win without a bet is
  // Minimum, so nothing may divide by the bet.
  const struct {
    int bet, win;
    const char* tier;
    size_t triggers;
  } kCases[] = {{100, 0, "", 0},       {0, 0, "", 0},          {0, 9000, "Minimum", 0}, {100, 1000, "Medium", 0},
                {100, 1001, "Big", 1}, {100, 5000, "Huge", 2}, {100, 5001, "Epic", 3}};
  for (const auto& [bet, win, tier, triggers] : kCases) {
    bets.bet = bet;
    campaigns.triggered.clear();
    EXPECT_EQ(events.GetWinCelebrationTier(win), tier);
    // Takes the expected tier, not the computed one, so a wrong tier doesn't blur the count of
    // triggers.
    events.TriggerCampaigns(tier);
    EXPECT_EQ(campaigns.triggered.size(), triggers) << tier;
  }
  // The list is cleared at the start of each case, so this is the last one: an Epic win triggers
  // the events of Big and Huge before its own.
  EXPECT_THAT(campaigns.triggered,
              ElementsAre("SlotsBigWinDisplayed", "SlotsHugeWinDisplayed", "SlotsEpicWinDisplayed"));
}

}  // namespace
}  // namespace velkor::slots
