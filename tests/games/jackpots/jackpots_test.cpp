/*
 * Plays slots with shared jackpots in the whole client and compares what the counters show with
 * what the server's pools hold and pay. The interceptor notes the query of each progressive/state
 * request, so tests can tell when the counters were refreshed. Counters are read as text from the
 * scene, while wins and chips are read from the server's world. The recurring rules are that a win
 * pays at least the amount shown, and that a counter does not fall unless somebody has won.
 */
#include "base/random.h"
#include "base/text/number_format.h"
#include "games/core/i_bet_model.h"
#include "games/jackpots/pools/progressives_meta_model.h"
#include "server/players/people.h"
#include "tests/support/slot_fixture.h"

#include <algorithm>

namespace velkor::jackpots {
namespace {

using testing::AllOf;
using testing::Ge;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Le;

struct JackpotsTest : SlotTest {
  JackpotsTest() {
    game = "OwlHours";
    frameTime = std::chrono::milliseconds(100);
    interceptor = [this](const server::HttpRequest& request) {
      if (request.path.ends_with("progressive/state")) refreshes.push_back(request.query);
      return server.Answer(request);
    };
  }

  server::JackpotPools& Pools() { return server.GetWorld().jackpots; }
  // Text that is no number gives -1, so tests that need a real amount also check that it is above
  // 0.
  Decimal Shown(std::string_view names) { return ParseNumber(TextOf(names)).value_or(-1); }
  bool Appears(std::string_view names) {
    return RunUntil([&] { return FindActive(names) != nullptr; }, 20);
  }

  /// Within the sample edition's bounds, and what the pool has grown by since the last reply.
  auto IsNearValueOf(std::string_view pool, int betMultiplier) {
    // The pool holds the value for a multiplier of 1. With 1,000 in the pool and a multiplier of
    // 50, anything from 45,000 to 50,000 passes.
    const Decimal value = Pools().Value(pool) * betMultiplier;
    return AllOf(Ge(value * 9 / 10), Le(value));
  }

  /// Reaches all bets, and can pay them.
  void BecomeRich() {
    ASSERT_TRUE(OpenSlot());
    ServerAccount().level = 100;
    ServerChips() = 1'000'000'000'000;
    // The next OpenSlot() starts the client anew, with the level and chips set here.
    StopProgram();
  }
  /// Long enough for the counter to move on, and for a refresh now and then.
  void WaitAtRandom() {
    // Longer frames get through up to 100 seconds faster. Afterwards the frame time is the
    // constructor's again, whatever the test had set.
    frameTime = std::chrono::milliseconds(500);
    RunFor(random.Between(0, 100));
    frameTime = std::chrono::milliseconds(100);
  }
  Decimal LastWin(std::string_view pool) {
    // The first entry is the latest win.
    return Pools().Report("nobody", "", {})[pool]["LastWinners"][0]["WinAmount"].AsDecimal();
  }

  std::vector<std::string> refreshes;
  // The fixed seed makes the waits the same in each run.
  Random random{1};
};

TEST_F(JackpotsTest, EveryWinOnTheReelsPaysWhatItsCounterShowed) {
  BecomeRich();
  ASSERT_TRUE(OpenSlot());
  for (int win = 0; win < 36; ++win) {
    const bool isMoon = win % 2 == 0;
    const std::string pool = isMoon ? "MoonPot" : "OwlPot";
    SCOPED_TRACE(fmt::format("{} {}", win, pool));
    // MoonPot is locked at the lowest bets, so its index runs from 2 to 14, and that of OwlPot
    // from 0 to 14. Each pool has 18 turns, enough to go through its bets: win 34 gives 2 + 17 %
    // 13 = 6.
    InSlot<games::IBetModel>().SetBetlineIndex(isMoon ? 2 + win / 2 % 13 : win / 2 % 15);
    WaitAtRandom();
    // As 5 is odd, these wins of others fall on both pools in turn. The client has had no time to
    // hear of them, so the counter may still show the amount from before.
    if (win % 5 == 0) Pools().LetSomebodyWin(pool, true);
    Force({isMoon ? "MoonJackpot" : "OwlJackpot"});
    const Decimal shown = Shown(fmt::format("Jackpots/{}/Amount", pool));
    ASSERT_TRUE(Spin());
    EXPECT_GT(shown, 0);
    // The pool may have grown since the counter was read, so more than the amount shown is fine,
    // but less is not.
    EXPECT_GE(LastWin(pool), shown);
  }
}

TEST_F(JackpotsTest, EveryWinOnTheWheelPaysWhatItsCounterShowed) {
  // Must be set before BecomeRich(), which opens the game.
  game = "MoonWheel";
  BecomeRich();
  ASSERT_TRUE(OpenSlot());
  for (int bet = 0; bet < 15; ++bet) {
    SCOPED_TRACE(bet);
    InSlot<games::IBetModel>().SetBetlineIndex(bet);
    Force({"GreatWheelJackpot"});
    ASSERT_TRUE(Tap("SpinButton"));
    ASSERT_TRUE(Tap("BonusSpin", 30));
    // Once this slice reads JACKPOT the next tap on BonusSpin can win the pool, and the random
    // wait falls between the two.
    ASSERT_TRUE(RunUntil([this] { return FindActive("Wheel/7/Amount") && TextOf("Wheel/7/Amount") == "JACKPOT"; }));
    WaitAtRandom();
    // Another player empties the pool right before the counter is read, and the amount still on
    // display must be paid nevertheless.
    if (bet % 5 == 0) Pools().LetSomebodyWin("MoonPot", true);
    const Decimal shown = Shown("Jackpots/MoonPot/Amount");
    ASSERT_TRUE(Tap("BonusSpin"));
    ASSERT_TRUE(WaitFor(slots::SpinState::WaitingForInput));
    EXPECT_GT(shown, 0);
    EXPECT_GE(LastWin("MoonPot"), shown);
  }
}

TEST_F(JackpotsTest, ACounterTappedDuringASpinOpensItsHelpAfterIt) {
  ASSERT_TRUE(OpenSlot());
  Force({"NoWin"});
  ASSERT_TRUE(Tap("SpinButton"));
  ASSERT_TRUE(WaitFor(slots::SpinState::Spinning));
  ASSERT_TRUE(Tap("Jackpots/OwlPot"));
  // The help must not open over the running spin, but the tap must not be lost either.
  RunFor(0.5);
  EXPECT_FALSE(FindActive("OwlHoursJackpotHelp"));
  EXPECT_TRUE(Appears("OwlHoursJackpotHelp"));
}

TEST_F(JackpotsTest, ACounterTappedWhileThePlayerLeavesOpensNothing) {
  ASSERT_TRUE(OpenSlot());
  ASSERT_TRUE(Tap("BackButton"));
  // The game is already closing, and the help must not appear within the 20 seconds that Appears()
  // waits.
  ASSERT_TRUE(Tap("Jackpots/OwlPot"));
  EXPECT_FALSE(Appears("OwlHoursJackpotHelp"));
}

TEST_F(JackpotsTest, ACounterNeverFallsWithoutAWinner) {
  ASSERT_TRUE(OpenSlot());
  auto& bets = InSlot<games::IBetModel>();
  WaitAtRandom();
  Decimal shown = Shown("Jackpots/OwlPot/Amount");
  // A lower bet shows a smaller amount by right, so the counter is compared only after a return to
  // index 2.
  for (const int lower : {0, 1, 0}) {
    bets.SetBetlineIndex(lower);
    RunFor(0.2);
    bets.SetBetlineIndex(2);
    RunFor(0.2);
    EXPECT_GE(Shown("Jackpots/OwlPot/Amount"), shown);
    shown = Shown("Jackpots/OwlPot/Amount");
  }
  ASSERT_TRUE(LeaveSlot());
  // A new visit must not start the counter below what the player has seen before.
  ASSERT_TRUE(OpenSlot());
  EXPECT_GE(Shown("Jackpots/OwlPot/Amount"), shown);
}

Task<> CoCreateCardsCounter(ProgressivesMetaModel& model) {
  const std::vector<Ref<GameObject>> counters = co_await model.CoGetLobbyWidgetInstances("OwlHours");
  // The instance gets a name of its own and is made active, so that the test can find it by path.
  counters.at(0)->SetName("CardsCounter");
  counters.at(0)->SetActive(true);
}

TEST_F(JackpotsTest, CardsShowThePlayersHighestBetAndTheGameItsOwn) {
  ASSERT_TRUE(OpenSlot());
  // The game's counter uses the chosen bet, with a multiplier of 50 at first and 25 at index 1.
  // Counters on cards use 100, the highest bet open to the player, whatever is chosen in the game.
  EXPECT_THAT(Shown("Jackpots/MoonPot/Amount"), IsNearValueOf("MoonPot", 50));
  EXPECT_FALSE(FindActive("MoonPot/Locked"));
  Get<CoroutineRunner>().Start(CoCreateCardsCounter(Get<ProgressivesMetaModel>()));
  ASSERT_TRUE(Appears("CardsCounter"));
  EXPECT_THAT(Shown("CardsCounter/Amount"), IsNearValueOf("MoonPot", 100)) << "as on a level-up's card";

  InSlot<games::IBetModel>().SetBetlineIndex(1);
  RunFor(0.2);
  EXPECT_THAT(Shown("Jackpots/OwlPot/Amount"), IsNearValueOf("OwlPot", 25));
  EXPECT_TRUE(FindActive("MoonPot/Locked"));

  ASSERT_TRUE(LeaveSlot());
  ASSERT_TRUE(Appears("Card/Jackpots/OwlPot"));
  EXPECT_THAT(Shown("Card/Jackpots/OwlPot/Amount"), IsNearValueOf("OwlPot", 100)) << "the highest bet of level 1";
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(JackpotsTest, AllCountersShareOneRefreshWhichBringsTheNewsOfAWin) {
  ASSERT_TRUE(OpenSlot());
  // Opening the game may ask for the pools too, and those requests don't count here.
  refreshes.clear();
  frameTime = std::chrono::milliseconds(500);
  Pools().LetSomebodyWin("MoonPot", true);
  // The win is not asked about at once: nothing may be sent for 60 seconds, and the news has to
  // follow within the next 40.
  RunFor(60);
  EXPECT_THAT(refreshes, IsEmpty());
  ASSERT_TRUE(RunUntil([this] { return FindActive("Jackpots/News") != nullptr; }, 40));
  EXPECT_THAT(TextOf("Jackpots/News/Text"), HasSubstr("Somebody has won"));
  RunFor(55);
  // One request names both pools, and no second one has followed in the 55 seconds since the news.
  EXPECT_THAT(refreshes, testing::ElementsAre("pools=MoonPot&pools=OwlPot"));
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(JackpotsTest, ARefreshDuringASpinNeverMakesACounterFall) {
  ASSERT_TRUE(OpenSlot());
  refreshes.clear();
  bool isRequested = false;
  Subscriptions requests;
  for (const char* id : {"MoonPot", "OwlPot"}) {
    const auto pool = Get<ProgressivesMetaModel>().GetProgressivePoolModel(id);
    // A pool gives this signal when its counter nears the highest value it may show, and a refresh
    // is then sent after the batch time.
    requests += pool->NearUpperBoundSignal().AddListener([&](const std::string&) { isRequested = true; });
  }
  frameTime = std::chrono::milliseconds(500);
  ASSERT_TRUE(RunUntil([&] { return isRequested; }, 40));
  // Stops two seconds before the refresh is due, so that it goes out while the spin below is
  // running.
  RunFor(ProgressivesMetaModel::kUpdateRequestBatchSeconds - 2);

  frameTime = std::chrono::milliseconds(100);
  const Decimal chips = ServerChips();
  Force({"JackpotMiss"});
  ASSERT_TRUE(Tap("SpinButton"));
  // The chips change when the server has handled the spin. The refresh must not have been sent by
  // then.
  ASSERT_TRUE(RunUntil([&] { return ServerChips() != chips; }, 2));
  ASSERT_THAT(refreshes, IsEmpty());
  // The refresh will bring a clearly larger pool than the spin's own reply knew of.
  Pools().Grow("MoonPot", 5000);

  std::vector<Decimal> shown;
  // Notes the amount at each check until the spin is over, so that even a short dip would break
  // the ascending order.
  const auto recordUntilIdle = [&] {
    shown.push_back(Shown("Jackpots/MoonPot/Amount"));
    return IsIn(slots::SpinState::WaitingForInput);
  };
  ASSERT_TRUE(RunUntil(recordUntilIdle, 20));
  ASSERT_EQ(refreshes.size(), 1u);
  EXPECT_GT(shown.front(), 0);
  EXPECT_TRUE(std::ranges::is_sorted(shown));

  // The next refresh counts again.
  frameTime = std::chrono::milliseconds(500);
  // The growth must show up in the end, or a counter that had merely stopped would pass as well.
  EXPECT_TRUE(RunUntil([&] { return Shown("Jackpots/MoonPot/Amount") > shown.back() * 3 / 2; }, 100));
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(JackpotsTest, AWinOnTheReelsIsCelebratedCreditedOnceAndListed) {
  ASSERT_TRUE(OpenSlot());
  const Decimal before = ServerChips();
  Force({"OwlJackpot"});
  ASSERT_TRUE(Tap("SpinButton"));
  ASSERT_TRUE(Appears("JackpotBeams/OwlPot/Reel5"));
  ASSERT_TRUE(Appears("JackpotBanner"));
  // The bet of 1000 is added back: from 100,000 to 149,000 chips means a win of 50,000.
  const Decimal won = ServerChips() - before + 1000;
  EXPECT_GT(won, 50'000);
  // For a moment the banner and the counter must both show exactly the amount won.
  ASSERT_TRUE(
      RunUntil([&] { return Shown("JackpotBanner/Amount/Text") == won && Shown("Jackpots/OwlPot/Amount") == won; }, 5));

  ASSERT_TRUE(WaitFor(slots::SpinState::WaitingForInput));
  // The client had to add the win once. A second credit, by the reply and by the celebration,
  // would show here.
  EXPECT_EQ(ClientChips(), before - 1000 + won);
  EXPECT_EQ(Shown("Popsicle/Win/Amount"), won);
  // After the celebration the counter goes back to the pool, which has started again.
  EXPECT_THAT(Shown("Jackpots/OwlPot/Amount"), IsNearValueOf("OwlPot", 50));

  ASSERT_TRUE(Tap("Jackpots/OwlPot"));
  ASSERT_TRUE(Appears("Help/Body/Winner4"));
  RunFor(0.5);
  EXPECT_EQ(Shown("Winner0/Amount"), won);
  EXPECT_EQ(TextOf("Winner0/Name"), "A visitor");
  // The list comes with ids of the other winners, and the name shown must be the one that the
  // provider gives for the id.
  const std::string other = Get<ProgressivesMetaModel>().GetRecentWiners("").at(1).facebookId;
  EXPECT_EQ(TextOf("Winner1/Name"), server::FindPerson(other)->Name()) << "asked of the sign-in provider";
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(JackpotsTest, WinnersKeepTheirNamesWhenTheProviderDoesNotNameThem) {
  for (const auto trouble : {server::Trouble::Status, server::Trouble::NoAnswer}) {
    // The provider first answers with an error and then not at all. In both cases the name that
    // came with the winners must remain.
    server.Misbehave({.path = "partner/users", .trouble = trouble, .times = 0, .status = 500});
    ASSERT_TRUE(OpenSlot());
    const std::string name = Get<ProgressivesMetaModel>().GetRecentWiners("").at(0).firstName;
    ASSERT_TRUE(Tap("Jackpots/OwlPot"));
    EXPECT_TRUE(RunUntil([&] { return FindActive("Winner0") && TextOf("Winner0/Name") == name; }, 5)) << name;
    StopProgram();
    server.Behave();
  }
  // The failed requests may have logged errors, which are expected and are therefore taken away.
  TakeErrors();
}

TEST_F(JackpotsTest, AWinSurvivesClosingTheProgramDuringItsCelebration) {
  ASSERT_TRUE(OpenSlot());
  Force({"MoonJackpot"});
  ASSERT_TRUE(Tap("SpinButton"));
  ASSERT_TRUE(Appears("JackpotBanner"));
  // The server has paid by the time the banner appears, so closing the program now can cost the
  // player only the celebration.
  const Decimal paid = ServerChips();
  StopProgram();
  ASSERT_TRUE(OpenSlot());
  EXPECT_FALSE(FindActive("JackpotBanner"));
  EXPECT_EQ(ClientChips(), paid);
  EXPECT_EQ(ServerChips(), paid);
}

TEST_F(JackpotsTest, ANearMissAnticipatesAndPaysNothing) {
  ASSERT_TRUE(OpenSlot());
  const Decimal before = ServerChips();
  Force({"JackpotMiss"});
  ASSERT_TRUE(Tap("SpinButton"));
  ASSERT_TRUE(Appears("JackpotBeams/OwlPot/Reel5"));
  // Also stops at a banner, so that a wrong celebration is noticed and not waited out.
  EXPECT_TRUE(RunUntil([this] { return FindActive("JackpotBanner") || IsIn(slots::SpinState::WaitingForInput); }, 20));
  EXPECT_FALSE(FindActive("JackpotBanner") || FindActive("JackpotBeams/OwlPot/Reel5"));
  // Only the bet is gone.
  EXPECT_EQ(ClientChips(), before - 1000);
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(JackpotsTest, UnknownAndMalformedPoolsBreakNothing) {
  ASSERT_TRUE(OpenSlot());
  auto& meta = Get<ProgressivesMetaModel>();
  // The first update has text for an amount and the second names a pool that no game uses. Neither
  // may disturb the pools already known.
  meta.UpdateProgressiveState(Json::Parse(R"({"MoonPot": {"Jackpot": "much"}})"));
  meta.UpdateProgressiveState(Json::Parse(R"({"Stranger": {"Jackpot": 9}})"));
  EXPECT_FALSE(meta.IsStandalonePool("OwlPot"));
  EXPECT_EQ(meta.GetProgressivePoolDisplayValue("OwlPot", 0), "");
  ASSERT_TRUE(LeaveSlot());
  RunFor(1);
  meta.UpdateProgressiveState(Json::Parse(R"({"Stranger": {"Jackpot": 1234}})"));
  // A pool without a config still shows its plain amount, and the lack is logged as an error.
  EXPECT_EQ(meta.GetProgressivePoolDisplayValue("Stranger", 0), "1,234");
  EXPECT_THAT(TakeErrors(), testing::Contains(HasSubstr("Cannot find progressive pool meta config with id: Stranger")));
  ASSERT_TRUE(OpenSlot());
  // OwlPot must work as before after all these updates.
  EXPECT_THAT(Shown("Jackpots/OwlPot/Amount"), IsNearValueOf("OwlPot", 50));
}

}  // namespace
}  // namespace velkor::jackpots
