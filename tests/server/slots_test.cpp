/*
 * Plays slots through the server's requests and follows the player's credits: a bet is charged
 * once, a win is paid, and a refused request costs nothing. The fixture joins a player and builds
 * requests with that player's headers, and replies are compared with the balance and the machine's
 * state, which are asked for separately. Cheats make rare outcomes, such as free spins, certain.
 */
#include "tests/server/server_fixture.h"
#include "tests/support/temporary_folder.h"

namespace velkor::server {
namespace {

struct SlotsTest : ServerTest {
  Request Spin(std::string_view bet, std::string_view id = "") {
    Request request = Request::Post("Velkor/LanternMoor/spin", Json::Object({{"CLP", Json::Parse(bet)}}), player);
    if (!id.empty()) request.headers.Set("X-Request-ID", id);
    return request;
  }
  Request Cheat(std::string_view outcome, std::string_view bet = "[1000, 20, 50]") {
    return Request::Post("Velkor/LanternMoor/cheat", Json::Object({{"CLP", Json::Parse(bet)}, {"CHEAT", outcome}}),
                         player);
  }
  Json State() { return Ask(Request::Get("Velkor/LanternMoor/state", player)); }
  // Lines and scatters both belong to a win. A tumbling chain pays over several replies, of which
  // this counts one.
  static Decimal WinOf(const Json& reply) {
    Decimal win;
    for (const Json& line : reply["PaylineWins"].Items()) win += line.AsDecimal();
    for (const Json& scatter : reply["ScatterPayWins"].Items()) win += scatter["Chips"].AsDecimal();
    return win;
  }
  Decimal Credits() { return Ask(Request::Get("balances", player))["Credits"].AsDecimal(); }

  network::HttpHeaders player = Join();
};

TEST_F(SlotsTest, TheReplyAccountsForEveryChip) {
  Decimal credits = Credits(), won;
  int freeSpins = 0;
  for (int i = 0; i < 40; ++i) {
    // This has to be asked before the spin; afterwards the state tells about the next one.
    const bool isFree = bool(State()["FreeSpinStates"]);
    freeSpins += isFree;
    const Json reply = Ask(i == 5 ? Cheat("FreeSpins") : Spin("[1000, 20, 50]"));
    const Decimal win = WinOf(reply);
    for (const Json& delta : reply["Common"]["Balances"]["Deltas"].Items()) {
      // A new level pays credits too, and they aren't part of the spin's win.
      if (delta["CurrencyType"] == "Credits" && delta["Reason"] == "LevelUp")
        credits = credits + delta["Amount"].AsDecimal();
    }
    credits = credits - (isFree ? 0 : 1000) + win;
    won = won + win;
    EXPECT_EQ(reply["Common"]["Balances"]["Credits"].AsDecimal(), credits);
  }
  EXPECT_GT(won, 0);
  EXPECT_GE(freeSpins, 10);
  EXPECT_EQ(Credits(), credits);
}

TEST_F(SlotsTest, ANewPlayersFirstTwoSpinsWinTheSecondMore) {
  for (const std::string game : {"LanternMoor", "OwlHours", "ToadstoolTumble"}) {
    SCOPED_TRACE(game);
    player = Join();
    std::vector<Decimal> won;
    for (int spin = 0; spin < 2; ++spin) {
      Decimal credits = Credits();
      Json reply = Ask(
          Request::Post("Velkor/" + game + "/spin", Json::Object({{"CLP", Json::Parse("[1000, 20, 50]")}}), player));
      // The win isn't complete until the chain has ended, so the credits are compared only after
      // the last tumble.
      while (reply["TumblingReelState"])
        reply = Ask(Request::Post("Velkor/" + game + "/tumble", Json::Object(), player));
      // Adding the bet back turns the difference into the win: 5000 credits more than before mean
      // that 6000 were won.
      won.push_back(Credits() - credits + 1000);
    }
    EXPECT_GT(won[0], 4000);
    EXPECT_GT(won[1], std::max(won[0], Decimal(10'000)));
  }
}

TEST_F(SlotsTest, ALostReplyCostsOneBet) {
  server->Misbehave({.trouble = Trouble::Dropped});
  EXPECT_EQ(Send(Spin("[1000, 20, 50]", "one"))->status, 0);
  // The lost spin is already settled in this balance, so the repeated id must bring back its
  // stored reply and change nothing.
  const Decimal credits = Credits();
  EXPECT_EQ(Ask(Spin("[1000, 20, 50]", "one"))["Common"]["Balances"]["Credits"].AsDecimal(), credits);
  EXPECT_EQ(Credits(), credits);
}

TEST_F(SlotsTest, WrongBetsCostNothing) {
  // The chips have to be the product of the other two numbers, as in 20 * 50 = 1000, and positive.
  for (std::string_view bet : {"[1000, 20, 51]", "[1, 20, 50]", "[1000, 1, 50]", "[-1000, 20, -50]", "[]", "7"})
    Ask(Spin(bet), 400);
  EXPECT_EQ(Credits(), server->GetWorld().levels.firstCredits);
  server->GetWorld().accounts.Find(accountId)->balances["Credits"] = 49'999;
  Ask(Spin("[50000, 20, 2500]"), 402);
  EXPECT_EQ(Credits(), 49'999);
  EXPECT_TRUE(State()["LastSpinPaddedSymbols"].IsMissing());
}

TEST_F(SlotsTest, TheMachineShowsTheLastSpinWhenItIsOpenedAgain) {
  const Json spin = Ask(Spin("[1000, 20, 50]")), state = Ask(Request::Get("Velkor/LanternMoor/state", player));
  EXPECT_EQ(state["LastSpinPaddedSymbols"], spin["Reels"]);
  EXPECT_EQ(state["SymbolsAtIndexPosition"], spin["SymbolsMapping"]);
  // The encoded slash makes the game's name ../Coupons, which is no slot machine.
  Ask(Request::Get("Velkor/..%2FCoupons/state", player), 404);
}

TEST_F(SlotsTest, FreeSpinsAndTheLastRequestSurviveARestartOfTheServer) {
  const TemporaryFolder data;
  server.emplace(GameServer::Options{.data = data.Path()}, clock);
  const Json account = Ask(Request::Post("users/device", Json::Object({{"DeviceId", "device"}})));
  player = StartSession(account);
  Ask(Cheat("FreeSpins", "[2000, 20, 100]"));
  const Json spin = Ask(Spin("[2000, 20, 100]", "one"));

  // Emplacing ends the running server before the next one starts, so the new one knows only what
  // the old one has written to the folder.
  server.emplace(GameServer::Options{.data = data.Path()}, clock);
  player = StartSession(account);
  // The same id gets the same reply even now, not another free spin, so the remaining spins and
  // the credits still match it below.
  EXPECT_EQ(Ask(Spin("[2000, 20, 100]", "one")), spin);
  EXPECT_EQ(State()["FreeSpinStates"], spin["FreeSpinStates"]);
  EXPECT_EQ(State()["FreeSpinStates"][0]["RequiredWagers"], 100);
  EXPECT_EQ(Credits(), spin["Common"]["Balances"]["Credits"].AsDecimal());
}

TEST_F(SlotsTest, OutcomesCanBeForcedByName) {
  // The limits are chips for a bet of 1000 and leave no gap between the wins: a big one is more
  // than 10 and up to 25 times the bet.
  const struct {
    const char* name;
    int least, most;
  } kWins[] = {{"NoWin", 0, 0},
               {"NearMiss", 0, 0},
               {"SmallWin", 1001, 4000},
               {"MediumWin", 4001, 10'000},
               {"BigWin", 10'001, 25'000},
               {"HugeWin", 25'001, 50'000},
               {"EpicWin", 50'001, INT_MAX}};
  for (const auto& [name, least, most] : kWins)
    EXPECT_THAT(WinOf(Ask(Cheat(name))), testing::AllOf(testing::Ge(least), testing::Le(most))) << name;
  EXPECT_EQ(Ask(Cheat("Stops 1 2 3 4 5"))["Stops"], Json::Parse("[1, 2, 3, 4, 5]"));

  // The outcomes are used up in order, one for each spin.
  Ask(Request::Post("control/slots/LanternMoor", Json::Parse(R"({"Outcomes": ["TwoLinesAndScatter", "FreeSpins"]})")));
  const Json first = Ask(Spin("[1000, 20, 50]"));
  EXPECT_EQ(first["Paylines"].Size(), 2);
  EXPECT_EQ(first["ScatterPayWins"][0]["Pos"].Size(), 3);
  EXPECT_EQ(Ask(Spin("[1000, 20, 50]"))["FreeSpinStates"][0]["OriginalTotalFreeSpins"], 15);
}

TEST_F(SlotsTest, AFullClockRulesOutNoForcedOutcome) {
  const auto cheat = [this](const char* outcome) {
    return Ask(Request::Post("Velkor/OwlHours/cheat",
                             Json::Object({{"CLP", Json::Parse("[1000, 20, 50]")}, {"CHEAT", outcome}}), player));
  };
  // Strike fills the hour again for each outcome. The spin after a full hour tends to win, which
  // makes outcomes without a win the hard case.
  for (const char* outcome : {"NoWin", "NightMail"}) {
    EXPECT_EQ(cheat("Strike")["VelkorCounterStates"]["Hour"], 12);
    EXPECT_EQ(WinOf(cheat(outcome)), 0) << outcome;
  }
}

TEST_F(SlotsTest, WhatCannotBePlayedCostsNothing) {
  Ask(Cheat("NoSuchOutcome"), 400);
  Ask(Cheat("Stops 1 2"), 400);
  // An unknown outcome or too few stops are refused with 400, but these two come back as replies
  // with a ResultCode.
  EXPECT_EQ(Ask(Cheat("Reload"))["ResultCode"], 2);
  EXPECT_EQ(Ask(Request::Post("Velkor/LanternMoor/tumble", Json::Object(), player))["ResultCode"], 2);
  EXPECT_EQ(Credits(), server->GetWorld().levels.firstCredits);
}

// The three failures differ: a body that isn't JSON, readable JSON with an unknown event, and no
// reply from Send at all.
TEST_F(SlotsTest, RepliesCanBeForcedToFail) {
  EXPECT_THROW(Json::Parse(Send(Cheat("BrokenReply"))->body), JsonError);
  EXPECT_EQ(Ask(Cheat("MalformedEvents"))["ReelSpinEvents"][0]["Type"], "NoSuchEvent");
  EXPECT_FALSE(Send(Cheat("SlowReply")));
}

}  // namespace
}  // namespace velkor::server
