// No bet rises unless the player or the slot's document raises it.

#include "framework/event_manager.h"
#include "games/core/i_bet_model.h"
#include "games/slots/machine/slot_bet_controller.h"
#include "games/slots/model/bets/last_bet.h"
#include "player/player_progress_manager.h"
#include "tests/support/slot_fixture.h"

namespace velkor::slots {
namespace {

using testing::StartsWith;

struct BetsTest : SlotTest {
  Decimal Bet() { return InSlot<games::IBetModel>().TotalBet(); }
  // Waits for the banner to appear, and returns an empty text if it doesn't, so that the
  // comparison in the test fails.
  std::string FreeSpinsMessage() {
    return RunUntil([this] { return FindActive("FreeSpinsBanner/Body/Message"); })
               ? TextOf("FreeSpinsBanner/Body/Message")
               : "";
  }
};

TEST_F(BetsTest, ANewPlayerBeginsWithTheUsualBet) {
  server::World& world = server.GetWorld();
  // Set before the slot opens, so that the player starts with the credits from the rules. The
  // expected bet is that of level 1.
  world.levels.firstCredits = world.ReadRules("Levels")["FirstCredits"].AsDecimal();
  ASSERT_TRUE(OpenSlot());
  EXPECT_EQ(Bet(), world.levels.At(1).bet);
}

TEST_F(BetsTest, ARicherPlayerComesBackToTheSameBetInEverySlot) {
  ASSERT_TRUE(OpenSlot());
  ASSERT_EQ(Bet(), 1000) << "suits a new player's chips";
  // One step down from 1,000 is 500, and this choice must outlast the new chips and level in all
  // five slots.
  ASSERT_TRUE(Tap("BetMinusButton"));
  ServerChips() = 100'000'000;
  ServerAccount().level = 30;
  // The server's values were changed behind the program's back, so it has to start anew to read
  // them.
  StopProgram();
  for (const char* slot : {"LanternMoor", "MoonWheel", "Belfry", "ToadstoolTumble", "OwlHours"}) {
    game = slot;
    ASSERT_TRUE(OpenSlot());
    EXPECT_EQ(Bet(), 500) << slot;
    ASSERT_TRUE(LeaveSlot());
  }

  ASSERT_TRUE(OpenSlot());
  ASSERT_TRUE(Tap("BetMaxButton"));
  const Decimal highest = Bet();
  EXPECT_GT(highest, 1000);
  ASSERT_TRUE(LeaveSlot());
  ASSERT_TRUE(OpenSlot());
  EXPECT_EQ(Bet(), highest);
}

TEST_F(BetsTest, AfterFreeSpinsOfAHigherBetThePlayersLastOneHolds) {
  ASSERT_TRUE(OpenSlot());
  Force({"FreeSpins"});
  ASSERT_TRUE(Tap("SpinButton"));
  ASSERT_TRUE(WaitFor(SpinState::WaitingForFreeSpin));
  // Leaves the free spins won at 1,000 waiting, while the player goes on to lower the bet in
  // another slot.
  StopProgram();
  game = "OwlHours";
  ASSERT_TRUE(OpenSlot());
  ASSERT_TRUE(Tap("BetMinusButton"));
  ASSERT_TRUE(LeaveSlot());

  game = "LanternMoor";
  ASSERT_TRUE(EnterSlot());
  // The waiting free spins keep the bet they were won at. Once they are over, the 500 chosen in
  // the other slot holds.
  EXPECT_EQ(Bet(), 1000);
  EXPECT_THAT(FreeSpinsMessage(), StartsWith("At 1,000 a spin"));
  ASSERT_TRUE(WaitFor(SpinState::WaitingForInput, 200));
  EXPECT_EQ(Bet(), 500);
}

TEST_F(BetsTest, FreeSpinsSayAtWhichBetTheyArePlayedUnlessItIsThePlayersOwn) {
  constexpr const char* kMoth = "Stops 10 1 2 3 4";
  ASSERT_TRUE(OpenSlot());
  Force({"FreeSpins"});
  ASSERT_TRUE(Tap("SpinButton"));
  EXPECT_EQ(FreeSpinsMessage(), "The fair pays for these spins");
  ASSERT_TRUE(WaitFor(SpinState::WaitingForInput, 200));

  ASSERT_TRUE(Tap("BetMinusButton"));
  // Four moths are collected at 500 and the fifth, at 1,000, sets off the free spins. They are
  // played at 500, which now differs from the player's bet, so the banner has to say so.
  for (int moths = 0; moths < 4; ++moths) {
    Force({kMoth});
    ASSERT_TRUE(Spin());
  }
  ASSERT_TRUE(Tap("BetPlusButton"));
  ASSERT_EQ(Bet(), 1000);
  Force({kMoth});
  ASSERT_TRUE(Tap("SpinButton"));
  EXPECT_THAT(FreeSpinsMessage(), StartsWith("At 500 a spin"));
}

TEST_F(BetsTest, WhoeverBetsLessElsewherePlaysTheFreeSpinsOfADearerSlotAtItsLowestBet) {
  ASSERT_TRUE(OpenSlot());
  InSlot<LastBet>().Set(100);
  Get<SharedSlotSignals>().paidSpinsStartedSignal.Dispatch();
  // 100 is below what this slot offers, so it shows its lowest bet, 200. Free spins at 200 then
  // count as the player's own, and the banner names no bet.
  EXPECT_EQ(Bet(), 200);
  Force({"FreeSpins"});
  ASSERT_TRUE(Tap("SpinButton"));
  EXPECT_EQ(FreeSpinsMessage(), "The fair pays for these spins");
}

TEST_F(BetsTest, SlotsOfOtherCostsShowTheClosestBetAndLeaveThePlayersOwn) {
  interceptor = [this](const server::HttpRequest& request) {
    server::HttpReply reply = server.Answer(request);
    // With a cost of 15 this slot can't offer 1,000. It shows 750, which is 15 * 50, and after the
    // reduction 375, which is 15 * 25.
    if (request.path == "Velkor/OwlHours/state") reply.body = Json::Parse(reply.body).Set("CostToPlay", 15).ToText();
    return reply;
  };
  const auto betIn = [this](const char* slot) {
    game = slot;
    EXPECT_TRUE(OpenSlot());
    const Decimal bet = Bet();
    EXPECT_EQ(InSlot<SlotBetController>().BetOfPaidSpins(), bet);
    EXPECT_TRUE(LeaveSlot());
    return bet;
  };
  EXPECT_EQ(betIn("LanternMoor"), 1000);
  EXPECT_EQ(betIn("OwlHours"), 750);
  // The 750 was only shown: had it been stored as the player's bet, 1,000 wouldn't come back here.
  EXPECT_EQ(betIn("LanternMoor"), 1000);

  game = "OwlHours";
  ASSERT_TRUE(OpenSlot());
  Get<player::PlayerProgressManager>().SetCreditsBalance(400);
  Get<EventManager>().reduceBetSignal.Dispatch();
  // Unlike the adjustment to the slot's cost, a reduction for lack of chips does carry over to the
  // next slot.
  EXPECT_EQ(Bet(), 375);
  ASSERT_TRUE(LeaveSlot());
  EXPECT_EQ(betIn("LanternMoor"), 200) << "all that the wallet could pay";
}

TEST_F(BetsTest, ChipsThatArriveBeforeTheBetIsLoweredDontRaiseIt) {
  ASSERT_TRUE(OpenSlot());
  // The wallet can still pay 1,000, so the signal alone changes nothing. With 300 chips the bet
  // falls to 200, and that becomes the last bet too.
  Get<EventManager>().reduceBetSignal.Dispatch();
  EXPECT_EQ(Bet(), 1000);
  Get<player::PlayerProgressManager>().SetCreditsBalance(300);
  Get<EventManager>().reduceBetSignal.Dispatch();
  EXPECT_EQ(Bet(), 200);
  EXPECT_EQ(InSlot<LastBet>().Get(), 200);
}

TEST_F(BetsTest, ADocumentRaisesTheBetOnlyInItsSlot) {
  ASSERT_TRUE(OpenSlot());
  InSlot<SlotBetController>().ChooseForSlot(99);
  const Decimal highest = Bet();
  ASSERT_GT(highest, 1000);
  // The start of paid spins doesn't undo the document's choice, but leaving the slot does, as the
  // last bet was never changed.
  Get<SharedSlotSignals>().paidSpinsStartedSignal.Dispatch();
  EXPECT_EQ(Bet(), highest);
  ASSERT_TRUE(LeaveSlot());
  ASSERT_TRUE(OpenSlot());
  EXPECT_EQ(Bet(), 1000);
}

TEST_F(BetsTest, ABetThatADocumentHasRaisedDoesntComeBackOnceItWasLowered) {
  ASSERT_TRUE(OpenSlot());
  InSlot<SlotBetController>().ChooseForSlot(99);
  Get<player::PlayerProgressManager>().SetCreditsBalance(300);
  Get<EventManager>().reduceBetSignal.Dispatch();
  // The chips are back, but the reduction has ended the document's choice, so the start of paid
  // spins doesn't restore it.
  Get<player::PlayerProgressManager>().SetCreditsBalance(1'000'000);
  Get<SharedSlotSignals>().paidSpinsStartedSignal.Dispatch();
  EXPECT_EQ(Bet(), 200);
}

TEST_F(BetsTest, ABetThatADocumentHasLoweredStaysLowWhenChipsArriveBeforeItIsReduced) {
  ASSERT_TRUE(OpenSlot());
  InSlot<SlotBetController>().ChooseForSlot(0);
  const Decimal lowest = Bet();
  ASSERT_LT(lowest, 1000);
  Get<EventManager>().reduceBetSignal.Dispatch();
  EXPECT_EQ(Bet(), lowest);
  // The document's low bet holds in the slot, while the player's own stays at 1,000.
  EXPECT_EQ(InSlot<LastBet>().Get(), 1000);
}

TEST_F(BetsTest, WhoeverGetsAGiftInPlaceOfASpinKeepsTheBet) {
  ASSERT_TRUE(OpenSlot());
  // This first visit, with enough chips, leaves 1,000 as the last bet. Both amounts below are too
  // small to pay for a spin at it.
  ASSERT_TRUE(LeaveSlot());
  for (const int chips : {0, 700}) {
    ServerChips() = chips;
    // Clears what the first round left on the account, before the second one asks for a gift
    // again.
    ServerAccount().areas.Remove("TriggeredAwards");
    StopProgram();
    ASSERT_TRUE(OpenSlot());
    ASSERT_TRUE(Tap("SpinButton"));
    ASSERT_TRUE(RunUntil([this] { return ServerChips() > 1000; }, 10)) << chips;
    EXPECT_EQ(Bet(), 1000) << chips;
  }
}

TEST_F(BetsTest, EachAccountHasItsOwnLastBet) {
  ASSERT_TRUE(OpenSlot());
  ASSERT_TRUE(LeaveSlot());
  // The first account has left a last bet of 1,000. The new one must not take it over, and gets a
  // bet that fits its 300,000 chips.
  ServerChips() = 300'000;
  Get<player::PlayerProgressManager>().SetAccountId("another");
  ASSERT_TRUE(OpenSlot());
  EXPECT_EQ(Bet(), 200) << "suits this account's chips";
}

}  // namespace
}  // namespace velkor::slots
