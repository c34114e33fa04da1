#include "server/slot_machine.h"
#include "tests/server/server_fixture.h"

namespace velkor::server {
namespace {

using testing::AllOf;
using testing::Ge;
using testing::Le;

struct SlotsTest : ServerTest {
  Request Spin(std::string_view bet, std::string_view id = "") {
    Request request = Request::Post("Velkor/LanternMoor/spin", Json::Object({{"CLP", Json::Parse(bet)}}), player);
    if (!id.empty()) request.headers.Set("X-Request-ID", id);
    return request;
  }
  Decimal Credits() { return Ask(Request::Get("balances", player))["Credits"].AsDecimal(); }

  const network::HttpHeaders player = Join();
};

TEST_F(SlotsTest, TheReplyAccountsForEveryChip) {
  Decimal credits = Credits(), won;
  for (int i = 0; i < 30; ++i) {
    const Json reply = Ask(Spin("[1000, 20, 50]"));
    Decimal win;
    for (const Json& line : reply["PaylineWins"].Items()) win = win + line.AsDecimal();
    for (const Json& scatter : reply["ScatterPayWins"].Items()) win = win + scatter["Chips"].AsDecimal();
    for (const Json& delta : reply["Common"]["Balances"]["Deltas"].Items()) {
      if (delta["CurrencyType"] == "Credits" && delta["Reason"] == "LevelUp")
        credits = credits + delta["Amount"].AsDecimal();
    }
    credits = credits - 1000 + win;
    won = won + win;
    EXPECT_EQ(reply["Common"]["Balances"]["Credits"].AsDecimal(), credits);
  }
  EXPECT_GT(won, 0);
  EXPECT_EQ(Credits(), credits);
}

TEST_F(SlotsTest, ALostReplyCostsOneBet) {
  server->Misbehave({.trouble = Trouble::Dropped});
  EXPECT_EQ(Send(Spin("[1000, 20, 50]", "one"))->status, 0);
  const Decimal credits = Credits();
  EXPECT_EQ(Ask(Spin("[1000, 20, 50]", "one"))["Common"]["Balances"]["Credits"].AsDecimal(), credits);
  EXPECT_EQ(Credits(), credits);
}

TEST_F(SlotsTest, WrongBetsCostNothing) {
  for (std::string_view bet : {"[1000, 20, 51]", "[1, 20, 50]", "[-1000, 20, -50]", "[]", "7"}) Ask(Spin(bet), 400);
  EXPECT_EQ(Credits(), 1'000'000);
  server->GetWorld().accounts.Find(accountId)->balances["Credits"] = 49'999;
  Ask(Spin("[50000, 20, 2500]"), 402);
  EXPECT_EQ(Credits(), 49'999);
}

TEST_F(SlotsTest, TheMachineShowsTheLastSpinWhenItIsOpenedAgain) {
  const Json spin = Ask(Spin("[1000, 20, 50]")), state = Ask(Request::Get("Velkor/LanternMoor/state", player));
  EXPECT_EQ(state["LastSpinPaddedSymbols"], spin["Reels"]);
  EXPECT_EQ(state["SymbolsAtIndexPosition"], spin["SymbolsMapping"]);
  Ask(Request::Get("Velkor/..%2FCoupons/state", player), 404);
}

/// One line over strips that hold each symbol once, so that any five symbols can be put on it.
SlotRules OneLine(SlotRules rules) {
  rules.rows = 1;
  rules.lines = {{0, 0, 0, 0, 0}};
  for (auto& strip : rules.strips) strip = rules.symbols;
  return rules;
}

TEST(SlotMachine, PaysTheBestOfWhatWildsCanMean) {
  SlotRules rules = OneLine({.symbols = {"Wild", "Fox", "Owl", "Lantern"},
                             .wild = "Wild",
                             .scatter = "Lantern",
                             .betMultipliers = {},
                             .pays = {{"Fox", {0, 0, 10, 20, 30}}, {"Wild", {0, 0, 15, 100, 1000}}},
                             .scatterPays = {},
                             .lines = {},
                             .strips = std::vector<std::vector<std::string>>(5)});
  const int W = 0, F = 1, O = 2, L = 3;
  const struct {
    std::vector<int> stops;
    int count, pay;
  } kCases[] = {{{F, F, F, O, F}, 3, 10},  {{W, F, W, W, O}, 4, 20},   {{W, W, W, F, O}, 4, 20},
                {{W, W, W, W, F}, 4, 100}, {{W, W, W, W, W}, 5, 1000}, {{W, W, W, L, F}, 3, 15},
                {{F, F, L, F, F}, 0, 0},   {{O, O, O, O, O}, 0, 0}};
  for (const auto& [stops, count, pay] : kCases) {
    const auto wins = SlotResult(rules, stops).LineWins();
    EXPECT_EQ(wins.empty() ? 0 : wins[0].pay, pay) << testing::PrintToString(stops);
    EXPECT_EQ(wins.empty() ? 0 : wins[0].count, count) << testing::PrintToString(stops);
  }
}

TEST_F(ServerTest, LanternMoorGivesBackNinetySixOfAHundredChips) {
  const auto rules = server->GetWorld().Rules<SlotRules>("Slots/LanternMoor");
  const SlotRules line = OneLine(rules);
  const int kinds = static_cast<int>(rules.symbols.size());
  const auto shareOf = [&](size_t reel, const std::string& symbol) {
    return double(std::ranges::count(rules.strips[reel], symbol)) / double(rules.strips[reel].size());
  };

  double given = 0;
  for (int number = 0; number < std::pow(kinds, 5); ++number) {
    std::vector<int> stops;
    double probability = 1;
    for (int reel = 0, rest = number; reel < 5; ++reel, rest /= kinds) {
      stops.push_back(rest % kinds);
      probability *= shareOf(reel, rules.symbols[stops.back()]);
    }
    if (probability == 0) continue;
    for (const LineWin& win : SlotResult(line, stops).LineWins()) given += probability * win.pay;
  }
  given *= double(rules.lines.size()) / rules.costToPlay;

  std::vector<double> scatters{1, 0, 0, 0, 0, 0};  // the probability of each count; a reel shows one at most
  for (size_t reel = 0; reel < 5; ++reel) {
    const double share = shareOf(reel, rules.scatter) * rules.rows;
    for (size_t count = 5; count > 0; --count) scatters[count] += share * (scatters[count - 1] - scatters[count]);
    scatters[0] *= 1 - share;
  }
  for (size_t count = 1; count <= 5; ++count) given += scatters[count] * rules.scatterPays[count - 1];
  EXPECT_THAT(given, AllOf(Ge(0.96), Le(0.97)));
}

}  // namespace
}  // namespace velkor::server
