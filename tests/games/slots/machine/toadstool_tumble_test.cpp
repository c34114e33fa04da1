/*
 * Plays spins of one slot against a test server and checks what the client shows and pays when a
 * win sets off further tumbles. A test names the outcome of the coming spin with Force, starts it,
 * and compares the screen with the latest spin's model and events and with the chip balances.
 * Documents, replies and bindings have to be set up before the slot opens. Tests that look at a
 * moment within a spin tap the button and run until that moment, and the others let Spin finish
 * first.
 */
#include "base/text/number_format.h"
#include "games/core/spins/spin_event_data.h"
#include "games/slots/model/basic_slots_model.h"
#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/reels/slot_symbol_lookup.h"
#include "games/slots/reels/symbols/slot_symbol_view.h"
#include "sequencer/params/event_params.h"
#include "sequencer/playback/event_sequence_signals.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "server/awards.h"
#include "server/inventory.h"
#include "tests/support/edited_documents.h"
#include "tests/support/slot_fixture.h"

namespace velkor::slots {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr int kTumbleBet = 1000;

struct ToadstoolTumbleTest : SlotTest {
  ToadstoolTumbleTest() {
    game = "ToadstoolTumble";
    frameTime = std::chrono::milliseconds(50);
  }

  // Looks the state up at each call, because a test may leave the slot or restart the program, and
  // a reference taken before that would belong to a slot that is gone.
  const TumbleState& Cascade() { return InSlot<LatestSpinSource>().Get().tumbleState; }

  /// Every cell shows its symbol at full size, in its place.
  void ExpectReelsAtRest() {
    EXPECT_TRUE(ShowsReply());
    const auto& symbols = InSlot<SlotSymbolLookup>();
    for (const SymbolCoordinate cell : InSlot<BasicSlotsModel>().GetAllSymbolCoordinates()) {
      // Names the cell in any failure below, which would otherwise not tell which symbol was
      // wrong.
      SCOPED_TRACE(cell.ToString());
      const GameObject& figure = symbols.GetCurrentSymbol(cell).Require("Figure");
      EXPECT_TRUE(figure.IsActiveInHierarchy());
      // Accepts 0.8 to 1.2, so a figure still shrunken after a burst fails while a small pulse
      // passes.
      EXPECT_NEAR(figure.LocalScale().x, 1, 0.2);
      EXPECT_EQ(symbols.GetSymbol(cell).Object().LocalPosition(), symbols.GetLocalVisibleSymbolPosition(cell));
    }
  }
};

TEST_F(ToadstoolTumbleTest, ACascadeRaisesItsEventsInOrderAndLeavesEverySymbolInItsCell) {
  ASSERT_TRUE(OpenSlot());
  std::vector<std::string> events;
  // Declared after the list it writes to by reference: locals are destroyed in reverse order, so
  // the subscription goes first.
  const Subscription listening =
      InSlot<sequencer::EventSequenceSignals>().startedEventSequence.AddListener([&](const auto& info, const auto&) {
        const std::string& name = info.eventName;
        const bool isOfCascade = name.find("Tumble") != std::string::npos || name.find("Remove") != std::string::npos;
        // Repeats in a row count once, so three symbols bursting together give one "SymbolRemove".
        // Events outside the cascade are not stored and do not split such a run. The second
        // tumble's "RemoveSymbolStart" stays, because "TumbleSymbolEnd" comes before it.
        if (isOfCascade && (events.empty() || events.back() != name)) events.push_back(name);
      });
  const Decimal before = ClientChips();
  Force({"TwoTumbles"});
  ASSERT_TRUE(Spin());

  // The three events between the celebrations form one tumble and appear twice, once for each
  // tumble of the forced outcome.
  EXPECT_THAT(events, ElementsAre("InitialTumbleCelebration", "RemoveSymbolStart", "SymbolRemove", "TumbleSymbolEnd",
                                  "RemoveSymbolStart", "SymbolRemove", "TumbleSymbolEnd", "FinalTumbleCelebration"));
  ExpectReelsAtRest();
  const auto* summary = InSlot<LatestSpinSource>().Events().Find<games::TumblingReelSpinEventData>("TumbleSummary");
  ASSERT_TRUE(summary);
  // The bet is taken once, however many tumbles follow. With 50,000 chips before and 2,500 won in
  // tumbles, the client must end at 51,500.
  EXPECT_EQ(ClientChips(), before - kTumbleBet + summary->tumbleEvent.tumbleSummary->amountWonInTumbles);

  // The next spin reuses the positions whose symbols have burst.
  for (int spin = 0; spin < 2; ++spin) {
    Force({"NoWin"});
    ASSERT_TRUE(Spin());
    ExpectReelsAtRest();
  }
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(ToadstoolTumbleTest, TheLastWinGrowsWithEachTumble) {
  ASSERT_TRUE(OpenSlot());
  // Turns "1,250" into 1250. A text that is no number gives -1, which cannot pass for a real
  // amount.
  const auto lastWin = [this] {
    std::string text = TextOf("Popsicle/Frame/Win/Amount");
    std::erase(text, ',');
    return Decimal::Parse(text).value_or(-1);
  };
  std::vector<Decimal> shown, won;  // when symbols burst, the tumble's reply is already there
  // Samples the shown win at the start of each burst, together with the winnings in the model at
  // that moment.
  const Subscription listening =
      InSlot<sequencer::EventSequenceSignals>().startedEventSequence.AddListener([&](const auto& info, const auto&) {
        if (info.eventName != "RemoveSymbolStart") return;
        shown.push_back(lastWin());
        won.push_back(InSlot<LatestSpinSource>().Get().totalWinnings);
      });
  Force({"TwoTumbles"});
  ASSERT_TRUE(Spin());
  // Guards the indexes below, and fails if a tumble was skipped or raised its event twice.
  ASSERT_EQ(shown.size(), 2);
  EXPECT_GT(won[0], 0);
  // A burst's own win is not on display yet when the burst starts. If the first shows 200 while
  // the model holds 300, the second must show 500. Two unreadable texts would both give -1, but
  // cannot pass, as won[0] is above 0.
  EXPECT_EQ(shown[1], shown[0] + won[0]);
}

TEST_F(ToadstoolTumbleTest, WinsThatAreBigOnlyTogetherGetTheBannerOfTheirSum) {
  ASSERT_TRUE(OpenSlot());
  Force({"LongCascade"});
  // Tap is used here because the banner has to be seen while the spin is still going on.
  ASSERT_TRUE(Tap("SpinButton"));
  ASSERT_TRUE(RunUntil([&] { return FindActive("BigWin"); }, 40));
  const auto* summary = InSlot<LatestSpinSource>().Events().Find<games::TumblingReelSpinEventData>("TumbleSummary");
  ASSERT_TRUE(summary);
  const Decimal sum = summary->tumbleEvent.tumbleSummary->amountWonInTumbles;
  // The sum has to pass 10,000 chips, ten times the bet.
  EXPECT_GT(sum, 10 * kTumbleBet);
  EXPECT_TRUE(RunUntil([&] { return ParseNumber(TextOf("BigWin/Amount/Text")) == sum; }, 10));
  ASSERT_TRUE(WaitFor(SpinState::WaitingForInput));
  EXPECT_EQ(ParseNumber(TextOf("Popsicle/Frame/Win/Amount")), sum);
}

TEST_F(ToadstoolTumbleTest, TheBannerHoldsWhatABoosterHasAddedToEachTumble) {
  ASSERT_TRUE(OpenSlot());
  server::Player player(server.GetWorld(), ServerAccount());
  server::GrantAward(player, {{"Consumable", "FoxFire"}}, "Test");
  server::TriggerConsumable(player, "FoxFire");
  // Read after the booster has started, so that only the spin lies between the two readings.
  const Decimal before = ServerChips();
  Force({"LongCascade"});
  ASSERT_TRUE(Tap("SpinButton"));
  ASSERT_TRUE(RunUntil([&] { return FindActive("BigWin"); }, 40));
  // Takes the win from the server's balance, so it includes what the booster added. From 50,000 to
  // 63,000 with a bet of 1,000 makes 14,000.
  const Decimal credited = ServerChips() - before + kTumbleBet;
  EXPECT_TRUE(RunUntil([&] { return ParseNumber(TextOf("BigWin/Amount/Text")) == credited; }, 10)) << credited;
  ASSERT_TRUE(WaitFor(SpinState::WaitingForInput));
  EXPECT_EQ(ParseNumber(TextOf("Popsicle/Frame/Win/Amount")), credited);
  EXPECT_EQ(ClientChips(), ServerChips());
}

TEST_F(ToadstoolTumbleTest, RefillsMayComeFromBesideTheReels) {
  EditedDocuments documents(*this);
  documents.EditText("ToadstoolTumble", R"("RefillDirection":[0,-1])", R"("RefillDirection":[-1,0])");
  bind = [&](TestModule& module) { documents.Bind(module); };
  ASSERT_TRUE(OpenSlot());
  Force({"TwoTumbles"});
  ASSERT_TRUE(Spin());
  ExpectReelsAtRest();
  EXPECT_THAT(TakeErrors(), IsEmpty());
  // The bind callback refers to the local documents, while the fixture outlives this body, so the
  // program has to stop before they go.
  StopProgram();
}

TEST_F(ToadstoolTumbleTest, AReplyWithOnlyASummaryTumblesNothing) {
  interceptor = [this](const server::HttpRequest& request) {
    // The server answers every request first. Only the events of a spin reply are then replaced,
    // and the rest of that reply stays real.
    server::HttpReply reply = server.Answer(request);
    if (!request.path.ends_with("/spin")) return reply;
    const Json events = Json::Parse(R"([{"Type": "TumblingReel",
        "Value": {"EventId": "TumbleSummary", "TumbleSummary": {"AmountWonInTumbles": 0, "TotalTumbles": 0}}}])");
    reply.body = Json::Parse(reply.body).Set("ReelSpinEvents", events).ToText();
    return reply;
  };
  ASSERT_TRUE(OpenSlot());
  Force({"NoWin"});
  ASSERT_TRUE(Spin());
  ExpectReelsAtRest();
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

struct InterruptedCascadeTest : ToadstoolTumbleTest, testing::WithParamInterface<bool> {};

// Stops the client after the first tumble, either by destroying the program or by going back to
// the lobby. The server keeps the account meanwhile, so its balance shows whether the bet or a win
// was booked twice.
TEST_P(InterruptedCascadeTest, GoesOnWhenTheSlotIsOpenedAgainAndPaysOnce) {
  ASSERT_TRUE(OpenSlot());
  const Decimal before = ServerChips();
  Force({"LongCascade"});
  ASSERT_TRUE(Tap("SpinButton"));
  ASSERT_TRUE(RunUntil([&] { return Cascade().cumulativeTumble == 1; }));

  if (const bool restarts = GetParam(); restarts) {
    program.reset();
  } else {
    Get<sequencer::IActionRouter>().StartAction(
        Get<sequencer::PresetEventActionLoader>().GetActionFromPreset(sequencer::EventActionPreset::Games));
    ASSERT_TRUE(RunUntil([&] { return !SlotContext() && IsHome(); }));
  }
  ASSERT_TRUE(EnterSlot());
  // Checked right after entry: the cascade must still be running, not shown as finished.
  EXPECT_TRUE(Cascade().isTumbling);
  ASSERT_TRUE(WaitFor(SpinState::WaitingForInput));

  const auto* summary = InSlot<LatestSpinSource>().Events().Find<games::TumblingReelSpinEventData>("TumbleSummary");
  ASSERT_TRUE(summary);
  // The client left at one tumble, so a total of five or more means that the cascade went on after
  // the return.
  EXPECT_GE(summary->tumbleEvent.tumbleSummary->totalTumbles, 5);
  EXPECT_EQ(ServerChips(), before - kTumbleBet + summary->tumbleEvent.tumbleSummary->amountWonInTumbles);
  EXPECT_EQ(ClientChips(), ServerChips());
  ExpectReelsAtRest();
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

INSTANTIATE_TEST_SUITE_P(ToadstoolTumble, InterruptedCascadeTest, testing::Bool(),
                         [](const auto& row) { return row.param ? "Restarting" : "Leaving"; });

TEST_F(ToadstoolTumbleTest, TheSumOfACascadeThatGoesOnWaitsForThePayTable) {
  int tumblesLeft = 1, refused = 0;
  interceptor = [&](const server::HttpRequest& request) {
    // The count falls only for tumble requests, since the first condition short-circuits. Starting
    // at 1, the first tumble is answered and brings it to 0, and each later one gets status 500.
    if (!request.path.ends_with("/tumble") || tumblesLeft-- > 0) return server.Answer(request);
    ++refused;
    return server::HttpReply{.status = 500};
  };
  ASSERT_TRUE(OpenSlot());
  Force({"TwoTumbles"});
  ASSERT_TRUE(Tap("SpinButton"));
  ASSERT_TRUE(RunUntil([&] { return refused > 0; }));
  program.reset();
  // Lets one more tumble through after the restart, so that the cascade can go on.
  tumblesLeft = 1;
  dismissesMessages = false;
  ASSERT_TRUE(EnterSlot());
  ASSERT_TRUE(Tap("HelpButton"));
  ASSERT_TRUE(RunUntil([&] { return FindActive("PayTable/Next"); }));
  // Runs the full ten seconds, for the total must stay away as long as the pay table is open.
  EXPECT_FALSE(RunUntil([&] { return FindActive("Cabinet/Total"); }, 10));
  ASSERT_TRUE(Tap("PayTable/NP-closeButton"));
  EXPECT_TRUE(RunUntil([&] { return FindActive("Cabinet/Total"); }, 10));
}

TEST_F(ToadstoolTumbleTest, TheJarCountsFirefliesAndKeepsThemOverAVisitToTheLobby) {
  ASSERT_TRUE(OpenSlot());
  Force({"Firefly"});
  ASSERT_TRUE(Spin());
  const std::string count = std::to_string(InSlot<LatestSpinSource>().Get().freeSpinAccumulatorSymbols);
  // A jar at zero would make the comparison after the visit meaningless.
  EXPECT_NE(count, "0");
  EXPECT_EQ(TextOf("Jar/Body/Count"), count);
  ASSERT_TRUE(LeaveSlot());
  ASSERT_TRUE(OpenSlot());
  EXPECT_EQ(TextOf("Jar/Body/Count"), count);
}

TEST_F(ToadstoolTumbleTest, TheJarKeepsItsFirefliesThroughFreeSpinsUnlessItHasWonThem) {
  // The first pass ends with 3 on the jar, so the 0 of the second is a change and not a starting
  // value.
  for (const auto& [outcome, count] : {std::pair("FreeSpins", "3"), {"FullJar", "0"}}) {
    ASSERT_TRUE(OpenSlot());
    Force({outcome});
    ASSERT_TRUE(Tap("SpinButton"));
    ASSERT_TRUE(WaitFor(SpinState::WaitingForFreeSpin));
    EXPECT_TRUE(RunUntil([&] { return TextOf("Jar/Body/Count") == count; }, 5)) << outcome;
    ASSERT_TRUE(WaitFor(SpinState::WaitingForInput, 200));
    EXPECT_EQ(TextOf("Jar/Body/Count"), count);
  }
}

TEST_F(ToadstoolTumbleTest, TheReelsLandOnWhatBothSubstitutionsReplace) {
  ASSERT_TRUE(OpenSlot());
  Force({"DandelionAndPuffballs"});
  ASSERT_TRUE(Tap("SpinButton"));
  // Catches the moment when the first seed appears. Both symbols must be on the reels then, and
  // others may be there too.
  ASSERT_TRUE(RunUntil([&] { return FindActive("Seed1") != nullptr; }));
  EXPECT_THAT(ShownSymbols(), testing::IsSupersetOf({"Dandelion", "Puffball"}));
  ASSERT_TRUE(WaitFor(SpinState::WaitingForInput));
  ExpectReelsAtRest();
}

}  // namespace
}  // namespace velkor::slots
