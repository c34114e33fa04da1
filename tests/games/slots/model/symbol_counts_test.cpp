/*
 * Counts the groups Wild and Scatter in one fixed spin and checks the totals by reel, by row and
 * over the window. The fixture's constructor puts that spin into the shared `latest` source. The
 * event side reads it when `UpdateSymbolCounts` runs, while the condition side goes through a
 * `SymbolGroupCountCache` that is handed a playfield. Both have to be refreshed after `latest`
 * changes.
 */
#include "games/slots/model/params/spin_event_symbols_count_event.h"
#include "games/slots/model/params/symbol_group_count.h"
#include "games/slots/model/params/symbol_group_count_events.h"
#include "sequencer/params/expressions.h"
#include "sequencer/params/requirement.h"
#include "tests/games/slots/model/model_fixture.h"

namespace velkor::slots::test {
namespace {

struct SymbolCountsTest : SlotRulesTest, sequencer::IConfigVariableReplacer {
  SymbolCountsTest() {
    Configure(
        {3, 4, 3},
        R"("SymbolGroupBindings": [{"Group": "Wild", "Symbols": ["W"]}, {"Group": "Scatter", "Symbols": ["S"]}])");
    // Positions are reel, then row. Id 0 is S, so putting the originals back turns the W in (2, 2)
    // and the W in (1, 3) into S for the overlaid counts. The entry for (0, 0) has no `Orig`.
    Spin("S B C | S A S W | A A W", 0, R"("ReelSpinEvents": [
        {"Type": "TransformSymbol", "Value": [{"Pos": [2, 2], "Orig": 0}]},
        {"Type": "StickySymbol", "Value": [[{"Pos": [1, 3], "Orig": 0}, {"Pos": [0, 0]}]]}])");
  }
  std::string ReplaceVariableIfValid(std::string_view text) const override { return std::string(text); }

  bool Is(const sequencer::IEventParamProperty& property, const std::string& args, int count) const {
    return property.Passes({"", Names(args), {std::to_string(count)}, "", false}, checker);
  }
  static std::string Values(const SymbolGroupCountEvents::Counts& counts) {
    std::string text;
    for (const auto& count : counts) text += fmt::format("{} {};", count.group, count.value);
    return text;
  }

  sequencer::PassthroughParamsReplacer replacer{*this};
  sequencer::RequirementPassChecker checker{replacer};
  SymbolGroupCountEvents events{config, latest};
};

TEST_F(SymbolCountsTest, GroupsAreCountedByReelAndRowOnBothPlayfields) {
  events.UpdateSymbolCounts();
  EXPECT_EQ(Values(events.GetCurrentReelGroupCountEvents(1)), "Wild 1;Scatter 2;");
  EXPECT_EQ(Values(events.GetPreviousReelGroupCountEvents(1)), "Wild 0;Scatter 1;");
  EXPECT_EQ(Values(events.GetCurrentReelGroupCountEvents(2)), "Wild 1;Scatter 0;");
  // Reel 2 is A A W as it landed, but A A S with the original put back: the Wild goes and a
  // Scatter comes.
  EXPECT_EQ(Values(events.GetCurrentOverlaidReelGroupCountEvents(2)), "Wild 0;Scatter 1;");
  EXPECT_EQ(Values(events.GetCurrentOverlaidRowCountEvents(2)), "Wild 0;Scatter 2;");
  EXPECT_EQ(Values(events.GetCurrentRowGroupCountEvents(3)), "Wild 1;Scatter 0;");
  EXPECT_EQ(Values(events.GetCurrentRowGroupCountEvents(4)), "");
  EXPECT_THAT([&] { events.GetCurrentReelGroupCountEvents(-1); },
              FailsWith("Invalid reel index '-1' for CurrentReelGroupCount."));

  // The index is a running count down the reel, the asked row included. On S A S W, row 1 gives 1
  // and row 2 gives 2. The answer is -1 when the group hasn't come up yet, or when the row is
  // outside the reel, as row 3 of reel 0 is.
  const std::tuple<int, int, const char*, const char*> kIndices[] = {{1, 2, "Scatter", "2"},
                                                                     {1, 2, "Wild", "-1"},
                                                                     {1, 1, "Scatter", "1"},
                                                                     {2, 0, "Scatter", "-1"},
                                                                     {0, 3, "Scatter", "-1"}};
  for (const auto& [reel, row, group, index] : kIndices) {
    EXPECT_EQ(events.GetCurrentReelGroupIndexEvents(reel, row)->GetValueForIndex(group), index) << reel << row << group;
  }
}

TEST_F(SymbolCountsTest, ASlotThatWasNeverPlayedCountsZeros) {
  latest.Set({});
  events.UpdateSymbolCounts();
  EXPECT_EQ(Values(events.GetPreviousReelGroupCountEvents(2)), "Wild 0;Scatter 0;");
  SymbolGroupCountCache cache(config);
  cache.UpdateCache(latest.Get().finalPlayfield);
  EXPECT_TRUE(Is(*cache.GetReelSymbolGroupCount(), "Scatter 2", 0));
}

TEST_F(SymbolCountsTest, ConditionsCountAGroupEverywhereOrOnOneReelOrRow) {
  SymbolGroupCountCache cache(config);
  cache.UpdateCache(latest.Get().finalPlayfield);
  const SymbolGroupCount& byReel = *cache.GetReelSymbolGroupCount();
  EXPECT_TRUE(Is(byReel, "Scatter", 3));
  EXPECT_FALSE(Is(byReel, "Scatter", 2));
  // Group names are case-sensitive, and an unknown one counts 0 instead of failing.
  EXPECT_TRUE(Is(byReel, "scatter", 0));
  EXPECT_TRUE(Is(byReel, "Scatter 0", 1));
  EXPECT_TRUE(Is(*cache.GetRowSymbolGroupCount(), "Scatter 0", 2));
  EXPECT_THAT([&] { Is(byReel, "Scatter 7", 0); }, FailsWith("Index '7' is out of range."));
  EXPECT_THAT([&] { Is(byReel, "Scatter left", 0); }, FailsWith("'left' is not a valid index."));
  EXPECT_THAT([&] { Is(byReel, "", 0); }, FailsWith("without Args."));
}

TEST_F(SymbolCountsTest, ConditionsAddUpTheSymbolsThatFeaturesReplaced) {
  const SpinEventSymbolsCountEvent replaced(latest);
  // Event types match whatever their case. One transformed cell and one sticky cell with `Orig`
  // make 2; the sticky (0, 0) adds nothing.
  EXPECT_TRUE(Is(replaced, "stickysymbol TransformSymbol", 2));
  EXPECT_TRUE(Is(replaced, "RandomSymbol", 0));
  EXPECT_THROW(Is(replaced, "Comet", 0), ConfigException);
}

}  // namespace
}  // namespace velkor::slots::test
