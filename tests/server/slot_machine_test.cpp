/*
 * Spins machines built from small hand-written rules and compares pays, saved states and replies
 * with figures that can be worked out by hand. RulesWith turns strips of letters into rules, and
 * WinsOf evaluates their grid without a machine, so a wrong win can be told from a wrong
 * mechanism. Tests that carry a `saved` Json build a new machine for each spin, in the order Load,
 * Spin, reply, Save, so whatever has to last must be in that Json.
 */
#include "server/slots/slot_machine.h"

#include "base/files.h"
#include "base/random.h"
#include "base/reflect/record_check.h"
#include "server/slots/forced_outcome.h"
#include "server/slots/slot_replies.h"
#include "tests/support/test_content.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace velkor::server {
namespace {

using testing::ElementsAre;
using testing::Field;
using testing::HasSubstr;
using testing::ThrowsMessage;

/// Rules whose symbols are letters: W is wild, S the scatter. Each text is a strip, so stops of 0 show them as written.
SlotRules RulesWith(const std::vector<std::string>& strips, std::string_view overrides) {
  // Symbols are numbered by their place in this list: in the replies below, A is 0, D is 3, W is 4
  // and S is 5. A list of pays starts with a single symbol, so three As pay 10, four 20 and five
  // 30.
  Json json = Json::Parse(R"({"Symbols": ["A", "B", "C", "D", "W", "S"], "Wild": "W", "Scatter": "S", "Rows": 1,
      "CostToPlay": 10, "BetMultipliers": [1, 5], "Lines": [[0, 0, 0, 0, 0]], "ScatterPays": [0, 0, 2],
      "Pays": {"A": [0, 0, 10, 20, 30], "B": [0, 0, 3], "W": [0, 0, 15, 100, 1000]}})");
  Json list = Json::Array();
  for (const std::string& strip : strips) {
    Json names = Json::Array();
    for (char letter : strip) names.Append(std::string(1, letter));
    list.Append(names);
  }
  json.Set("Strips", list);
  // Overrides come last and replace a whole key, so a test can replace even the strips, and an
  // empty Lines leaves no line at all.
  for (const auto& [key, value] : Json::Parse(overrides).Members()) json.Set(key, value);
  return SlotRules::Parse(json);
}

/// The pay and the number of cells of each win.
using Summary = std::vector<std::pair<Pay, size_t>>;
// No machine is involved, so the pays are those of a bet of 1, before any mechanism has changed
// the grid.
Summary WinsOf(const SlotRules& rules) {
  Summary summary;
  for (const Win& win : FindWins(rules, Grid(rules, rules.strips, std::vector<int>(rules.strips.size()))))
    summary.emplace_back(win.pay, win.cells.size());
  return summary;
}

TEST(SlotMechanisms, SubstitutionsAndMultipliersChangeThePay) {
  struct Case {
    std::vector<std::string> strips;
    std::string_view mechanisms;
    Pay pay;
  };
  // Wild multipliers multiply each other, but only within the win: A W W pays 10 * 3 * 3 = 90, and
  // the wild on the last reel adds nothing. The scatter multiplier needs both scatters: 10 becomes
  // 50 with two and stays 10 with one.
  const Case kCases[] = {
      {{"D", "A", "D", "B", "B"}, R"({"MysterySymbol": {"Symbol": "D", "Becomes": ["A"]}})", 10},
      {{"A", "B", "W", "C", "A"}, R"({"ConnectSymbols": {"Symbol": "A"}})", 30},
      {{"D", "B", "A", "C", "S"}, R"({"RandomWilds": {"Source": "D", "Counts": [4]}})", 15},
      {{"A", "W", "W", "B", "W"}, R"({"WildMultipliers": {"Multipliers": [3]}})", 90},
      {{"A", "A", "A", "S", "S"}, R"({"ScatterMultiplier": {"Scatters": 2, "Multipliers": [5]}})", 50},
      {{"A", "A", "A", "B", "S"}, R"({"ScatterMultiplier": {"Scatters": 2, "Multipliers": [5]}})", 10},
  };
  for (const auto& [strips, mechanisms, pay] : kCases) {
    const SlotRules rules = RulesWith(strips, fmt::format(R"({{"Mechanisms": {}}})", mechanisms));
    Random random(1);
    EXPECT_EQ(SlotMachine(rules, random).Spin(1).TotalPay(), pay) << mechanisms;
  }
}

// A D lands on each spin, the free one too. The second paid spin reaches the goal and still
// reports 2. The free spin reports 0 although it shows a D, and the next paid spin counts from 1
// again.
TEST(SlotMechanisms, PaidSpinsFillTheAccumulatorWhichAwardsFreeSpinsAndStartsAgain) {
  const SlotRules rules = RulesWith({"D", "B", "C", "B", "C"}, R"({"Mechanisms": {"FreeSpins": {},
      "Accumulator": {"Symbol": "D", "Goal": 2, "Spins": 1}}})");
  Random random(1);
  Json saved;
  for (const auto& [isFree, count] : {std::pair{false, 1}, {false, 2}, {true, 0}, {false, 1}}) {
    SlotMachine machine(rules, random);
    machine.Load(saved);
    EXPECT_EQ(machine.Spin(1).isFree, isFree);
    EXPECT_EQ(RoundReply(machine)["FreeSpinAccumulatorSymbols"].AsInt(), count);
    saved = machine.Save();
  }
}

// The three Ds are collected at bets of 1, 2 and 10, which average about 4.3. Both free spins are
// played at 5, the nearest allowed multiplier, whatever bet is asked for.
TEST(SlotMechanisms, TheAccumulatorsFreeSpinsAreWorthTheAverageBetOfItsSymbols) {
  const SlotRules rules = RulesWith({"D", "A", "A", "A", "C"}, R"({"BetMultipliers": [1, 2, 5, 10], "Mechanisms": {
      "FreeSpins": {}, "Accumulator": {"Symbol": "D", "Goal": 3, "Spins": 2}}})");
  Random random(1);
  Json saved;
  for (const auto& [bet, played] : {std::pair{1, 1}, {2, 2}, {10, 10}, {10, 5}, {10, 5}, {10, 10}}) {
    SlotMachine machine(rules, random);
    machine.Load(saved);
    EXPECT_EQ(machine.Spin(bet).betMultiplier, played);
    saved = machine.Save();
  }
}

// A C pays as itself when it lands, then holds its cell as a wild for two spins, so that A A W
// pays 10 whatever the reel shows. The C of the third spin lands under the held wild and renews
// it: 1 spin remains instead of 0.
TEST(SlotMechanisms, AStickySymbolTransformsCountsDownAndIsRenewed) {
  const SlotRules rules =
      RulesWith({"A", "A", "CDB", "B", "B"},
                R"({"Mechanisms": {"StickySymbols": {"Symbol": "C", "TurnsInto": "W", "Reels": [2], "Spins": 2}}})");
  // The stop of the middle reel, then the pay and the remaining spins; -1 without a sticky symbol.
  const std::tuple<int, Pay, int> kSpins[] = {{0, 0, 2}, {1, 10, 1}, {0, 10, 1}, {2, 10, 0}, {1, 0, -1}};
  Random random(1);
  Json saved;
  for (const auto& [stop, pay, remaining] : kSpins) {
    SlotMachine machine(rules, random);
    machine.Load(saved);
    EXPECT_EQ(machine.Spin(1, {0, 0, stop, 0, 0}).TotalPay(), pay);
    Json reply = Json::Object();
    machine.Report(reply);
    const Json& state = reply["StickySymbolState"]["Values"][2][0];
    EXPECT_EQ(state["RemainingSpins"].AsInt(-1), remaining);
    EXPECT_EQ(state["NextSpinTransformTo"].AsInt(-1), remaining == 2 ? rules.wild : -1);
    saved = machine.Save();
  }
}

// Three Cs land per spin, so an hour goes from 3 to its goal of 5, not to 6. Only the next spin at
// that same bet uses the full hour and resets it. The held D doesn't outlast the last change of
// bet, though by count alone it would still be reported, with 0 spins left.
TEST(SlotMechanisms, WhatIsCollectedBelongsToItsBet) {
  const SlotRules rules = RulesWith({"C", "C", "C", "D", "B"}, R"({"Mechanisms": {
      "StickySymbols": {"Symbol": "D", "TurnsInto": "W", "Reels": [3], "Spins": 2},
      "Counter": {"Id": "Hour", "Symbol": "C", "Goal": 5, "Strips": [["A"], ["B"], ["A"], ["B"], ["A"]]}}})");
  // The bet, the hours of both bets after it, and whether a symbol is held. The last two spins have the other strips.
  const std::tuple<int, int, int, bool> kSpins[] = {{1, 3, 0, true}, {5, 3, 3, true}, {1, 5, 3, true},
                                                    {5, 5, 5, true}, {5, 5, 0, true}, {1, 0, 0, false}};
  Random random(1);
  Json saved;
  for (const auto& [bet, hourAtOne, hourAtFive, isHeld] : kSpins) {
    SlotMachine machine(rules, random);
    machine.Load(saved);
    machine.Spin(bet, {0, 0, 0, 0, 0});
    Json reply = Json::Object();
    machine.Report(reply);
    EXPECT_EQ(reply["VelkorCounterStatesByBet"]["1"]["Hour"].AsInt(), hourAtOne);
    EXPECT_EQ(reply["VelkorCounterStatesByBet"]["5"]["Hour"].AsInt(), hourAtFive);
    EXPECT_EQ(reply["StickySymbolState"]["Values"][3].Size(), isHeld ? 1 : 0);
    saved = machine.Save();
  }
}

// The first two reels show one A each, so the pay is 10 for each A or wild that ends up on the
// third. A W just below the window (CDWB) or, since strips are circular, just above it (CDBW) is
// one step from landing.
TEST(SlotMechanisms, ChangedGridsPayAsTheyEndUp) {
  const std::tuple<std::string, std::string_view, Pay> kCases[] = {
      {"CDWB", R"({})", 0},
      {"CDWB", R"({"Nudge": {"Symbol": "W", "Chance": 1}})", 10},
      {"CDBW", R"({"Nudge": {"Symbol": "W", "Chance": 1}})", 10},
      {"CDWB", R"({"Nudge": {"Symbol": "W", "Chance": 0}})", 0},
      {"CWDB", R"({"ExpandingWilds": {}})", 20},
      {"CDBB", R"({"OverlayReel": {"Reels": [2], "Chance": 1}})", 20},
      {"ACBB", R"({"SymbolParts": {"C": "A"}})", 20}};
  for (const auto& [middle, mechanisms, pay] : kCases) {
    const SlotRules rules =
        RulesWith({"AD", "AS", middle},
                  fmt::format(R"({{"Rows": 2, "PayModel": "Ways", "Lines": [], "Mechanisms": {}}})", mechanisms));
    Random random(1);
    EXPECT_EQ(SlotMachine(rules, random).Spin(1, {0, 0, 0}).TotalPay(), pay) << middle << mechanisms;
  }
}

// The longer win isn't always the better one. WWWAC pays 20 as four As rather than 15 as three
// wilds, but WWWWA pays 100 as four wilds rather than 30 as five As. Five Bs get the last pay of
// their shorter list, 3.
TEST(SlotWins, ALinePaysTheBestOfWhatItsWildsCanMean) {
  const std::pair<std::string, Summary> kCases[] = {{"AAACA", {{10, 3}}},  {"WAWWC", {{20, 4}}},   {"WWWAC", {{20, 4}}},
                                                    {"WWWWA", {{100, 4}}}, {"WWWWW", {{1000, 5}}}, {"WWWSA", {{15, 3}}},
                                                    {"AASAA", {}},         {"CCCCC", {}},          {"SAAAA", {}},
                                                    {"CAAAA", {}},         {"BBBBB", {{3, 5}}}};
  for (const auto& [line, wins] : kCases) {
    std::vector<std::string> strips;
    for (char letter : line) strips.emplace_back(1, letter);
    EXPECT_EQ(WinsOf(RulesWith(strips, "{}")), wins) << line;
  }
}

// Ways multiply the matching cells of each reel: two As, then A and W, then one A make 2 * 2 * 1
// wins of 10 over five cells. Adjacent wins count touching cells and needn't start on the first
// reel. In the last case, one wild serves both the As on its left and the Bs on its right.
TEST(SlotWins, WaysAndAdjacentWins) {
  const struct {
    const char* model;
    std::vector<std::string> reels;
    Summary wins;
  } kCases[] = {
      {"Ways", {"AAB", "CAW", "BDA", "CCC"}, {{2 * 2 * 1 * 10, 5}, {3, 3}}},
      {"Ways", {"ACC", "ACC", "CCC", "AAA"}, {}},
      {"Ways", {"WCC", "WDD", "WDD", "DDD"}, {}},  // wilds alone don't stand for every symbol
      {"Adjacent", {"AAC", "CAC", "DAD", "DDA"}, {{20, 4}}},
      {"Adjacent", {"ACD", "CAD", "DCA", "CDC"}, {}},  // corners don't touch
      {"Adjacent", {"AAC", "DWD", "CBB", "AAA"}, {{10, 3}, {10, 3}, {3, 3}}},
  };
  for (const auto& [model, reels, wins] : kCases) {
    const std::string overrides = fmt::format(R"({{"PayModel": "{}", "Rows": 3, "Lines": []}})", model);
    EXPECT_EQ(WinsOf(RulesWith(reels, overrides)), wins) << model << testing::PrintToString(reels);
  }
}

TEST(SlotRules, MistakesAreNamed) {
  const std::pair<const char*, const char*> kCases[] = {
      {R"({"Wild": "X"})", "Wild: Symbols doesn't list \"X\""},
      {R"({"Lines": [[0, 0, 0, 0, 0], [0, 0, 1, 0, 0]]})", "Lines[1]: [0, 0, 1, 0, 0]"},
      {R"({"Lines": [[0, 0]]})", "Strips: there are 5 strips, but lines of 2 reels"},
      {R"({"Strips": [["A"], []]})", "Strips[1]: is empty"},
      {R"({"BetMultipliers": [0]})", "BetMultipliers"},
      {R"({"Mechanisms": {"FreeSpin": {}}})",
       "Mechanisms.FreeSpin: there is no such mechanism; did you mean \"FreeSpins\"?"},
      {R"({"Mechanisms": {"FreeSpins": {"Strips": [["A"]]}}})", "Mechanisms.FreeSpins.Strips: must have one"},
      {R"({"Mechanisms": {"Nudge": {"Symbol": "X"}}})", "Mechanisms.Nudge.Symbol: "},
  };
  for (const auto& [overrides, message] : kCases) {
    EXPECT_THAT([&] { RulesWith({"A", "A", "A", "A", "A"}, overrides); }, ThrowsMessage<JsonError>(HasSubstr(message)));
  }
}

// The check gathers mistakes while it exists, so it has to be declared before the rules are
// parsed. Unlike a misspelt mechanism, a misspelt key doesn't throw.
TEST(SlotRules, KeysThatNoMechanismReadsAreFound) {
  RecordCheck check;
  RulesWith({"A", "A", "A", "A", "A"}, R"({"Pay": {}, "Mechanisms": {"FreeSpins": {"WinMultiplyer": 3}}})");
  EXPECT_THAT(check.mistakes, ElementsAre(Field(&RecordCheck::Mistake::path, "Pay"),
                                          Field(&RecordCheck::Mistake::path, "Mechanisms.FreeSpins.WinMultiplyer")));
}

// Loading an empty state has to clear whatever the previous player left in the shared machine.
// Machines refer to `random` rather than copy it, so assigning to it reseeds them, and equal seeds
// must give equal replies and saves.
TEST(SlotMachine, OneMachineServesManyPlayers) {
  for (const std::filesystem::path& file : FindSlotRules()) {
    const SlotRules rules = SlotRules::Parse(Json::Parse(ReadFile(file).value()));
    Random random;
    SlotMachine shared(rules, random);
    for (uint32_t player = 0; player < 300; ++player) {
      random = Random(player);
      shared.Load({});
      shared.Spin(10);
      random = Random(player);
      SlotMachine own(rules, random);
      own.Spin(10);
      ASSERT_EQ(RoundReply(shared), RoundReply(own)) << file << ", player " << player;
      ASSERT_EQ(shared.Save(), own.Save()) << file << ", player " << player;
    }
  }
}

// The free spins keep the bet of 5 that won them, though later spins ask for 1. The line wins 10 *
// 5 * 3 = 150, and the retriggering scatters 2 * 10 * 5 * 3 = 300, which makes 450. The pay of the
// triggering spin stays out of the batch.
TEST(SlotMachine, FreeSpinsKeepTheirBetMultiplyWinsAndRetrigger) {
  const SlotRules rules = RulesWith({"SAC", "SAD", "SAC", "CCC", "DDD"}, R"({"Mechanisms": {"FreeSpins":
      {"Spins": [0, 0, 2], "RetriggerSpins": [0, 0, 1], "WinMultiplier": 3}}})");
  const std::vector<int> scatters(5, 0), line(5, 1), nothing(5, 2);
  const struct {
    const std::vector<int>& stops;
    bool isFree;
    int total, remaining, won;
  } kSpins[] = {{scatters, false, 2, 2, 0},
                {line, true, 2, 1, 150},
                {scatters, true, 3, 1, 450},
                {nothing, true, 3, 0, 450},
                {line, false, -1, -1, -1}};
  Random random(1);
  Json saved;
  for (const auto& [stops, isFree, total, remaining, won] : kSpins) {
    SlotMachine machine(rules, random);
    machine.Load(saved);
    // The state tells before a spin whether it will be free. After the fourth spin it has no batch
    // any more, although that spin's own reply still reports one with 0 remaining.
    EXPECT_EQ(!StateReply(machine)["FreeSpinStates"].IsMissing(), isFree);
    EXPECT_EQ(machine.Spin(saved ? 1 : 5, stops).isFree, isFree);
    const Json reply = RoundReply(machine), batch = reply["FreeSpinStates"][0];
    EXPECT_EQ(batch["OriginalTotalFreeSpins"].AsInt(-1), total);
    EXPECT_EQ(batch["NumRemainingFreeSpins"].AsInt(-1), remaining);
    EXPECT_EQ(batch["AmountWonInBatchSoFar"].AsInt(-1), won);
    EXPECT_EQ(reply["ReelSpinEvents"].Size(), &stops == &scatters ? 1 : 0);
    saved = machine.Save();
  }
}

struct TumbleTest : testing::Test {
  // Two rows under one of padding. At stop 3 the lower row wins with A, then with B, then nothing does.
  const SlotRules rules = RulesWith({"DCCBA", "CDDBA", "DSCBA"}, R"({"Rows": 2, "Padding": 1, "Lines": [[1, 1, 1]],
      "ScatterPays": [1], "Mechanisms": {"Tumble": {"WinMultipliers": [1, 2]}}})");
  Random random{1};
  SlotMachine machine{rules, random};
};

TEST_F(TumbleTest, AChainSurvivesARestartAndEndsWithItsSummary) {
  machine.Spin(5, {3, 3, 3});
  const Json spin = RoundReply(machine);
  EXPECT_EQ(spin["PaylineWins"], Json::Parse("[50]"));
  EXPECT_EQ(spin["TumblingReelState"]["CumulativeTumble"], 0);

  SlotMachine restarted(rules, random);
  restarted.Load(machine.Save());
  EXPECT_EQ(StateReply(restarted)["TumblingReelState"], spin["TumblingReelState"]);
  restarted.Tumble();
  const Json first = RoundReply(restarted), event = first["ReelTumbleEvents"][0]["Value"];
  EXPECT_EQ(event["Reels"], spin["Reels"]);
  EXPECT_EQ(event["SymbolRemovals"], Json::Parse("[[0, 1], [1, 1], [2, 1]]"));
  EXPECT_EQ(event["SymbolTumbles"][0], Json::Parse(R"({"From": [0, 0], "To": [0, 1]})"));
  EXPECT_EQ(event["SymbolRefills"][1], Json::Parse(R"({"Pos": [1, 0], "Target": 3})"));
  // Each column includes one symbol of padding above and below. The first was C B A D; without its
  // A, the C and B move down and the strip's next C follows on top.
  EXPECT_EQ(first["Reels"], Json::Parse("[[2, 2, 1, 3], [3, 3, 1, 2], [5, 2, 1, 3]]"));
  // TumbleWins has the win whose symbols were just removed, PaylineWins what the new grid pays:
  // three Bs, 3 * 5, doubled to 30.
  EXPECT_EQ(first["TumbleWins"][0]["Win"], 50);
  EXPECT_EQ(first["PaylineWins"], Json::Parse("[30]"));
  EXPECT_EQ(first["PaylineMultipliers"], Json::Parse("[2]"));

  restarted.Tumble();
  const Json last = RoundReply(restarted);
  EXPECT_TRUE(last["TumblingReelState"].IsMissing());
  // The last multiplier stays in force, so the scatter pays 1 * 10 * 5 * 2 = 100, and the summary
  // adds up 50 + 30 + 100. A scatter's win doesn't make the reels tumble again.
  EXPECT_EQ(last["ScatterPayWins"], Json::Parse(R"([{"Chips": 100, "Pos": [[2, 0]]}])"));
  EXPECT_EQ(last["ReelTumbleEvents"][1]["Value"]["TumbleSummary"],
            Json::Parse(R"({"AmountWonInTumbles": 180, "TotalTumbles": 2})"));
}

// The tumbles are still to be played when SpinForced returns, so their number has to be settled by
// the choice of the spin.
TEST_F(TumbleTest, AForcedOutcomeCoversTheWholeChain) {
  ASSERT_TRUE(SpinForced(machine, random, 1, Read<ForcedOutcome>(Json::Parse(R"({"Where": {"Tumbles": [2, 2]}})"))));
  int tumbles = 0;
  for (; machine.LastRound().tumblesAgain; ++tumbles) machine.Tumble();
  EXPECT_EQ(tumbles, 2);
}

// Three reels of two rows don't fit five reels of one, so loading leaves out the old symbols and
// the waiting chain instead of failing.
TEST_F(TumbleTest, AStateThatNoLongerFitsTheRulesIsDropped) {
  machine.Spin(5, {3, 3, 3});
  const SlotRules wider = RulesWith({"A", "B", "C", "D", "A"}, R"({"Mechanisms": {"Tumble": {}}})");
  SlotMachine changed(wider, random);
  changed.Load(machine.Save());
  EXPECT_TRUE(StateReply(changed)["LastSpinPaddedSymbols"].IsMissing());
  EXPECT_TRUE(StateReply(changed)["TumblingReelState"].IsMissing());
}

}  // namespace
}  // namespace velkor::server
