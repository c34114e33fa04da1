/*
 * Checks which symbols scroll into a reel and when a reel should anticipate. `SymbolFeedTest`
 * wires the strip A B C D into a `ReelViewSymbolModel`, which serves the strip until a result is
 * set, then the result, then the strip again. `PreTransformSymbolModel` changes strip symbols for
 * the length of a spin. The anticipation cases need no reels: they hand a rule and the landed
 * columns straight to `IsAnticipating`.
 */
#include "games/core/spins/spin_event_data.h"
#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/model/playfield/tall_symbols_model.h"
#include "games/slots/reels/stopping/anticipation_resolver.h"
#include "games/slots/reels/strips/pre_transform_symbol_model.h"
#include "games/slots/reels/strips/reel_view_symbol_model.h"
#include "tests/games/slots/reels/reels_fixture.h"

namespace velkor::slots {
namespace {

struct SymbolFeedTest : testing::Test {
  SymbolFeedTest() {
    config.Set(BasicSlotsConfig());
    feed.SetLoopingSymbols(Column("A B C D"));
  }
  std::vector<std::string> Take(int count) {
    std::vector<std::string> symbols;
    for (int i = 0; i < count; ++i) symbols.push_back(feed.GetNext().symbolName);
    return symbols;
  }

  Source<BasicSlotsConfig> config;
  TallSymbolsModel tallSymbols{config};
  PreTransformSymbolModel preTransforms;
  ReelViewSymbolModel feed{tallSymbols, preTransforms};
};

TEST_F(SymbolFeedTest, ReadsTheStripBackwardsAndTheResultFromTheBottom) {
  EXPECT_EQ(feed.PeekNonResultList(2), Column("C D"));
  EXPECT_EQ(Take(5), Column("D C B A D"));
  feed.SetResult(Column("p r0 r1 r2 q"), 1);
  // The landing index is the place in the column minus the stop index: q is at 4, so 4 - 1 = 3,
  // and p gets -1. Afterwards the strip goes on at C, where the result interrupted it.
  EXPECT_EQ(feed.GetNext(), (ResultSymbol{true, 3, "q"}));
  EXPECT_EQ(Take(3), Column("r2 r1 r0"));
  EXPECT_EQ(feed.GetNext(), (ResultSymbol{true, -1, "p"}));
  EXPECT_EQ(feed.GetNext(), (ResultSymbol{false, 0, "C"}));
  EXPECT_THROW(feed.SetLoopingSymbols({}), std::invalid_argument);
}

TEST_F(SymbolFeedTest, AnImmediateStopFillsInFromTheStrip) {
  struct Case {
    const char* result;
    int stopIndex, count, padding;
    const char* column;
  };
  // The column has `count` symbols, `padding` of them above the window. Surplus ones in the result
  // are cut off, as o and s are; gaps are filled from the strip, as with C and D in the second
  // case.
  for (const Case& c : {Case{"p r0 r1 r2 q", 1, 5, 1, "p r0 r1 r2 q"},
                        {"r0 r1 r2", 0, 5, 1, "C r0 r1 r2 D"},
                        {"o p r0 r1 r2 q s", 2, 5, 1, "p r0 r1 r2 q"},
                        {"p r0 r1 r2 q", 1, 6, 2, "C p r0 r1 r2 q"},
                        {"p r0 r1 r2 q", 1, 6, 1, "p r0 r1 r2 q A"}}) {
    feed.SetResult(Column(c.result), c.stopIndex);
    EXPECT_EQ(feed.GetImmediateResults(c.count, c.padding), Column(c.column));
  }
}

TEST_F(SymbolFeedTest, StripSymbolsAreTransformedUntilTheSpinEnds) {
  games::TransfromSymbolEventData transform;
  // Id 0 is D and id 1 is Wild, while 7 has no entry in the mapping. D on the strip still becomes
  // Wild.
  transform.transformSymbolEvents.emplace_back().transformSymbolSubstitutions = {{0, 1}, {1, 7}};
  LatestSlotsSpin spin;
  spin.symbolMapping = {"D", "Wild"};
  spin.reelSpinEvents = games::ReelSpinEvents({transform});
  const LogCapture log;
  preTransforms.UpdateReelStripTransform(spin);

  feed.SetResult({"D"}, 0);
  EXPECT_EQ(Take(5), Column("D Wild C B A"));
  preTransforms.ClearReelStripTransformCaches();
  EXPECT_EQ(Take(1), Column("D"));
}

TEST(Anticipation, RulesCountReelsOrCellsBeforeTheReel) {
  struct Result final : ISlotsAnticipationModel {
    std::vector<std::string> GetConfigSymbolsForGroup(std::string_view group) const override {
      return group == "Scatter" ? Column("S") : std::vector<std::string>();
    }
    std::vector<std::string> GetSpinSymbolsForReel(int reel) const override { return Column(columns.at(reel)); }
    std::vector<std::string> columns;
  } result;
  struct Case {
    std::vector<std::string> columns;
    AnticipationConfig::RuleConfig rule;
    bool anticipates;
  };
  // Without rows, a reel counts once however many hits it has, so S S x gives 1; with rows, cells
  // count, giving 2. The total has to be one of the listed numbers, so 4 fails against 2 and 3.
  // Repeated reels count twice, rows outside the column add nothing, and the asked reel itself is
  // skipped.
  const Case cases[] = {
      {{"S x x", "x x S"}, {2, "Scatter", {}, {}, {2}}, true},
      {{"S S x", "x x x"}, {2, "Scatter", {}, {}, {2}}, false},
      {{"S S x", "x x x"}, {2, "Scatter", {}, {0, 1, 2}, {2}}, true},
      {{"S S S", "S x x"}, {2, "Scatter", {}, {0, 1, 2}, {2, 3}}, false},
      {{"S x x", "S x x"}, {2, "Scatter", {0, 2}, {}, {1}}, true},
      {{"S x x", "x x x"}, {2, "Scatter", {0, 0}, {0, -1, 9}, {2}}, true},
      {{"S x x", "x x x"}, {1, "Scatter", {}, {}, {1}}, false},
      {{"x x x", "x x x"}, {2, "Unknown", {}, {}, {0}}, false},
      {{"S x x", "S x x"}, {2, "Scatter", {}, {}, {}}, false},
  };
  for (const Case& c : cases) {
    result.columns = c.columns;
    EXPECT_EQ(IsAnticipating({{c.rule}}, result, 2), c.anticipates) << "case " << &c - cases;
  }
}

}  // namespace
}  // namespace velkor::slots
