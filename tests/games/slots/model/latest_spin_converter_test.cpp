/*
 * Converts replies and saved states into the latest spin and checks the wins, playfields, free
 * spins and events that come out, then the counters cached from them. The configured lines and the
 * win rule decide how a reply is interpreted, so tests set them before calling Spin. Data that
 * would make the result wrong throws, while a faulty decoration is logged and left out. The result
 * cache adds a second step: UpdateCache takes in a new spin, and UpdateLastVelkorCounterStates
 * keeps its counters for later.
 */
#include "base/log/log_capture.h"
#include "games/core/i_bet_model.h"
#include "games/slots/model/latest_slots_spin_result_cache.h"
#include "sequencer/params/param_values.h"
#include "tests/games/slots/model/model_fixture.h"

namespace velkor::slots::test {
namespace {

using namespace literals;
using testing::ElementsAre;
using testing::Field;

struct ConverterTest : SlotRulesTest {
  static constexpr const char* kReels = "A B C | B C A | C A B | A B C | B C A";
  ConverterTest() { Configure({3, 3, 3, 3, 3}, R"("Payline": {"Lines": [[0, 0, 0, 0, 0], [2], [1, 1, 0, 1, 2]]})"); }

  // Takes one cell per winning symbol and keeps the order of the combination. A symbol without
  // positions would make at(0) throw.
  static Cells CellsOf(const WinningCombination& win) {
    Cells cells;
    for (const Symbol& symbol : win.winningSymbols) cells.push_back(symbol.positions.at(0));
    return cells;
  }
};

TEST_F(ConverterTest, APaylinesMaskSelectsItsReels) {
  // Bit n of the mask stands for reel n, and the line [1, 1, 0, 1, 2] supplies the row. 17 is 16 +
  // 1, so reels 0 and 4 win at rows 1 and 2. In -32 + 2 the lowest five bits are 00010, which
  // leaves reel 1; the higher bits belong to no reel and are ignored.
  const std::pair<int, Cells> kCases[] = {
      {7, {{0, 1}, {1, 1}, {2, 0}}}, {17, {{0, 1}, {4, 2}}}, {5, {{0, 1}, {2, 0}}}, {0, {}}, {-32 + 2, {{1, 1}}}};
  for (const auto& [mask, cells] : kCases) {
    const WinningCombination line =
        Spin(kReels, 0,
             fmt::format(R"("Paylines": [2], "PaylineMasks": [{}], "PaylineWins": [40], "PaylineMultipliers": [0])",
                         mask))
            .winningCombinations.at(0);
    EXPECT_EQ(CellsOf(line), cells) << mask;
    EXPECT_EQ(line.id, "3");
    EXPECT_EQ(line.multiplier, 1) << "0 counts as 1";
  }
}

TEST_F(ConverterTest, TheRuleChoosesTheListOfWinsAndScattersComeLast) {
  // A payline is named by its number. Other wins take the symbol on their first cell: on reel 0
  // that is B at row 1 and C at row 2. The payline wins are added as they are, 10 + 4, without
  // applying the multiplier of 2 again.
  const std::tuple<WinRule, const char*, int> kCases[] = {
      {WinRule::Paylines, "1", 14}, {WinRule::Ways, "B", 100}, {WinRule::Adjacent, "C", 200}};
  for (const auto& [winRule, id, lineWins] : kCases) {
    rule = winRule;
    const LatestSlotsSpin& spin = Spin(kReels, 0, R"(
        "Paylines": [0, 0], "PaylineMasks": [7, 3], "PaylineWins": [10, 4], "PaylineMultipliers": [1, 2],
        "WaysWins": [{"Win": 100, "SymbolGroups": [[0, 1], [1, 0]]}],
        "AdjacentWins": [{"Win": 200, "SymbolGroups": [[0, 2]]}],
        "TumbleWins": [{"Win": 5}, {"Win": 7.5}],
        "ScatterPayWins": [{"Chips": 7, "Pos": [[4, 2]]}, {"Chips": 1}])");
    EXPECT_EQ(spin.winningCombinations.front().id, id);
    EXPECT_EQ(spin.winningCombinations.back().id, "Scatter");
    // The scatter win without Pos adds its chip to the 8 but forms no combination, so the last
    // combination is still the one at {4, 2}.
    EXPECT_EQ(CellsOf(spin.winningCombinations.back()), (Cells{{4, 2}}));
    EXPECT_EQ(spin.PaylineTotalWinnings(), lineWins);
    EXPECT_EQ(spin.scatterTotalWinnings, 8);
    EXPECT_EQ(spin.totalWinnings, lineWins + 8);
    // Tumble wins are summed separately, 5 + 7.5, and are not part of the total winnings.
    EXPECT_EQ(spin.tumbleWinAmount, 12.5_dec);
  }
}

TEST_F(ConverterTest, WinsThatCantBeShownAreLogged) {
  const std::pair<const char*, const char*> kCases[] = {
      {R"("WaysWins": [{"Win": 100, "SymbolGroups": [[0, 1]]}])", "doesn't show WaysWins"},
      {R"("ScatterPayWins": [{"Win": 100, "SymbolGroups": [[0, 1]]}])", "neither Chips nor Pos"}};
  for (const auto& [members, reason] : kCases) {
    LogCapture log;
    Spin(kReels, 0, members);
    // Exactly one line is expected for each reply, so a second message about the same win would
    // fail here too.
    EXPECT_THAT(log.Take(), ElementsAre(Field(&LogCapture::Line::text, testing::HasSubstr(reason))));
  }
}

TEST_F(ConverterTest, TheReelsLandOnWhatTheFirstReplacingEventAndStickySymbolsCover) {
  Configure({2, 2});
  // With a padding of 1, row 0 is the second symbol of a reel. ExpandingSymbol names no original
  // symbol, so RandomSymbol is the first event that replaces any.
  const LatestSlotsSpin& spin = Spin("A B C | W W W", 1, R"(
      "ReelSpinEvents": [{"Type": "ExpandingSymbol", "Value": [[{"Pos": [1, 0]}]]},
                         {"Type": "RandomSymbol", "Value": [[{"Pos": [1, 0], "Orig": 0}, {"Pos": [1, 1], "Orig": 0}]]},
                         {"Type": "TransformSymbol", "Value": [{"Pos": [0, 0], "Orig": 3}]}],
      "StickySymbolState": {"Values": [[{"Pos": [1, 1], "Orig": 2}, {"Pos": [0, 1], "Orig": 3, "NextSpinTransformTo": 0}]]})");
  EXPECT_EQ(Text(spin.finalPlayfield), "A B C | W W W");
  // RandomSymbol puts A back on both rows of reel 1, then the sticky symbol puts C over row 1.
  // Reel 0 stays as it is: TransformSymbol comes second among the replacing events, and the sticky
  // symbol there has a NextSpinTransformTo.
  EXPECT_EQ(Text(spin.landingPlayfield), "A B C | W A C");
}

TEST_F(ConverterTest, TheListOfFreeSpinStatesWinsOverTheSingleOne) {
  const auto named = [](const char* id) { return Field(&FreeSpinStateInfo::freeSpinId, id); };
  EXPECT_THAT(Spin(kReels, 0, R"("FreeSpinState": {"FreeSpinID": "a"})").freeSpinStates, ElementsAre(named("a")));
  // A list that is present but empty still wins, so the single state is not used as a fallback.
  EXPECT_THAT(Spin(kReels, 0, R"("FreeSpinState": {"FreeSpinID": "a"}, "FreeSpinStates": [])").freeSpinStates,
              ElementsAre());
}

TEST_F(ConverterTest, AStateIsASpinWithoutWinsAndMayHaveNoReels) {
  Configure({1});
  const auto convert = [&](const char* state) {
    return converter.ConvertToLatestSpin(Read<BasicSlotsState>(Json::Parse(state)));
  };
  // A state without reels gives an invalid playfield instead of an exception, so callers have to
  // ask IsValid before using it.
  EXPECT_FALSE(convert("{}").finalPlayfield.IsValid());
  // The state carries its own symbol table: the indexes 1 and 0 become B and A. The reels of the
  // tumble go through the same table into a separate playfield.
  const LatestSlotsSpin spin = convert(R"({"LastSpinPaddedSymbols": [[1, 0]], "SymbolsAtIndexPosition": ["A", "B"],
      "LastSpinPaddingLengths": [1], "BonusGame": "Wheel",
      "TumblingReelState": {"AmountWonInTumblesSoFar": 1500, "Reels": [[0, 0]]}})");
  EXPECT_EQ(Text(spin.landingPlayfield), "B A");
  EXPECT_EQ(spin.bonusGame, "Wheel");
  EXPECT_EQ(Text(spin.tumbleState.recoveryPlayfield), "A A");
  EXPECT_EQ(spin.tumbleState.amountWonInTumblesSoFar, 1500);
}

TEST_F(ConverterTest, WhatDoesNotFitIsRejectedOrSkippedWithItsReason) {
  // The second line points to row 5, which no reel has. The configuration is accepted, and the
  // error appears only when a reply pays on that line.
  Configure({1, 1}, R"("Payline": {"Lines": [[0, 0], [0, 5]]})");
  const auto line = [](int index, int win) {
    return fmt::format(R"("Paylines": [{}], "PaylineMasks": [3], "PaylineWins": [{}], "PaylineMultipliers": [1])",
                       index, win);
  };
  const auto event = [](const char* type, const char* value) {
    return fmt::format(R"("ReelSpinEvents": [{{"Type": "{}", "Value": {}}}])", type, value);
  };
  // The spin shows only A and B, so 0 and 1 are the valid symbol indexes and 2 is already unknown.
  // Lists given per reel need exactly two entries, and this holds for nested playfields as well.
  const std::pair<std::string, const char*> kCases[] = {
      {R"("Reels": [[0], [2]])", "Could not find symbol name for index '2'."},
      {R"("Reels": [[0], []])", "Reel 1 has 0 symbols"},
      {R"("Reels": [[0]], "PaddingLengths": [0])", "reels config length are different."},
      {R"("PaddingLengths": [0])", "padding length are different."},
      {R"("PaddingLengths": [0, -1])", "a padding of -1"},
      {R"("Paylines": [0], "PaylineMasks": [3], "PaylineWins": [1])", "don't cover all 1 paylines"},
      {line(2, 1), "Cannot get winning symbols for payline index '2'."},
      {line(1, 1), "symbol index '5'"},
      {line(0, -1), "is negative"},
      {R"("ScatterPayWins": [{"Pos": [[2, 0]]}])", "Reel not found"},
      {R"("StickySymbolState": {"Values": [[{"NextSpinTransformTo": 9}]]})", "index '9'"},
      {R"("FreeSpinStates": [{"InitialReels": [[0]]}])", "padding length are different."},
      {R"("TumblingReelState": {})", "padding length are different."},
      {event("TumblingReel", R"({"Reels": [[0], [0]], "SymbolRefills": [{"Target": -1}]})"), "index '-1'"},
  };
  for (const auto& [members, reason] : kCases) {
    EXPECT_THAT([&] { Spin("A | B", 0, members); }, FailsWith(reason)) << members;
  }

  // What only decorates the result is skipped instead.
  const std::pair<std::string, const char*> kSkipped[] = {
      {event("TransformSymbol", R"([{"Pos": [0, -7], "Orig": 0}])"), "SymbolCoordinate(0, -7) lies outside"},
      {event("ConnectSymbol", R"([[{"Pos": [5, 0]}]])"), "SymbolCoordinate(5, 0) lies outside"},
      {event("TransformSymbol", R"([{"TransformSymbolSubstitutions": [{"To": 4}]}])"), "index '4'"},
      {event("ScatterTriggeredAllWinLinesMultiplier", R"({"TriggerLocations": [[0, 0]]})"), "No multipliers awarded."},
      {event("WinLineMultiplier", R"([[{"Pos": [0, 0]}]])"), "No multipliers awarded."},
      {event("NudgingReel", R"([{"Reel": 2}])"), "lies outside"},
      {event("NudgingReel", R"([{"Steps": 2000000000}])"), "can't be nudged"},
  };
  for (const auto& [members, reason] : kSkipped) {
    LogCapture capture;
    // The whole event is dropped, not just its faulty entry, while the rest of the spin is still
    // converted.
    EXPECT_TRUE(Spin("A | B", 0, members).reelSpinEvents.IsEmpty()) << members;
    EXPECT_THAT(capture.Take().at(0).text, testing::HasSubstr(reason));
  }
  // AdjacentWins is converted only under this rule, so the rule has to change before the empty
  // groups can be rejected.
  rule = WinRule::Adjacent;
  EXPECT_THAT([&] { Spin("A | B", 0, R"("AdjacentWins": [{"SymbolGroups": []}])"); },
              FailsWith("Cannot get winning combinations for AdjacentWin with empty SymbolGroups."));
}

TEST_F(ConverterTest, CounterChangesAreBatchedAndTheLastValuesStayUntilTheSpinEnds) {
  // A batch appears only if the reply contains one of its events. "none" waits for x and is left
  // out, "chimes" matches b, and the event a belongs to no batch.
  Configure({1}, R"("BatchedVelkorCounterEvents": [{"BatchedEventId": "none", "EventIds": ["x"]},
                                                   {"BatchedEventId": "chimes", "EventIds": ["b"]}])");
  const games::DummyBetModel bets;
  LatestSlotsSpinResultCache cache(config, bets);
  cache.UpdateCache(Spin("A", 0, R"("VelkorCounterStates": {"Clock": 11}, "ReelSpinEvents": [
      {"Type": "VelkorCounter", "Value": [{"EventId": "a"}, {"EventId": "b", "Id": "Clock"}]}])"));
  ASSERT_EQ(cache.GetBatchedVelkorCounterEvents().size(), 1u);
  EXPECT_THAT(cache.GetBatchedVelkorCounterEvents()[0].velkorCounterValues,
              ElementsAre(Field(&games::VelkorCounterEventData::SingleValue::id, "Clock")));
  EXPECT_EQ(cache.VelkorCounterStatesDictionaryParam()->GetValueForIndex("Clock"), "11");
  // Caching a spin doesn't touch the last values; they stay unset until the explicit update below.
  EXPECT_FALSE(cache.LastVelkorCounterStates());

  // Has to come before the next UpdateCache, which replaces the counters it copies. The second
  // spin has none, so the current ones vanish while the last value of 11 remains.
  cache.UpdateLastVelkorCounterStates();
  cache.UpdateCache(Spin("A"));
  EXPECT_FALSE(cache.HasBatchedVelkorCounterEvents());
  EXPECT_FALSE(cache.VelkorCounterStatesDictionaryParam());
  EXPECT_EQ(cache.LastVelkorCounterStates().value().At("Clock"), 11);
}

TEST_F(ConverterTest, EachBetHasItsOwnCounters) {
  // The cache is made with this object and asks it for the bet on each call, so changing the field
  // below is enough to switch counters.
  struct : games::IBetModel {
    Decimal BetMultiplier() const override { return bet; }
    Decimal bet = 10;
  } bets;
  Configure({1});
  LatestSlotsSpinResultCache cache(config, bets);
  cache.UpdateCache(Spin("A", 0, R"(
      "VelkorCounterStates": {"Clock": 11},
      "VelkorCounterStatesByBet": {"10.0": {"Clock": 11}, "25": {"Clock": 3}, "50": {}})"));
  // Called once for all bets: the last values are kept for each bet and follow the current one
  // just as the new values do.
  cache.UpdateLastVelkorCounterStates();
  // The keys are compared as numbers, so "10.0" serves the bet 10. For 50 the entry is empty and
  // for 100 there is none; in both cases the counter is still listed, with the value 0.
  for (const auto& [bet, hour] : {std::pair(10, 11), {25, 3}, {50, 0}, {100, 0}}) {
    bets.bet = bet;
    EXPECT_EQ(cache.GetVelkorCounterStates(), (VelkorCounterStates{{"Clock", hour}}));
    EXPECT_EQ(cache.LastVelkorCounterStates(), cache.GetVelkorCounterStates());
    EXPECT_EQ(cache.VelkorCounterStatesDictionaryParam()->GetValueForIndex("Clock"), std::to_string(hour));
  }
}

}  // namespace
}  // namespace velkor::slots::test
