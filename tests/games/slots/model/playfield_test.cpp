/*
 * Checks how a spin's reply becomes a landing and a final playfield, and what the models built on
 * them answer. A test configures the reels first, because the converter works from that config,
 * and then spins a reply written as plain symbol names. The tall symbol checks partly skip the
 * spin and pass bare strips to the model. Insertions and the switched-in playfield depend on the
 * shared latest spin, so the order of calls matters there.
 */
#include "games/slots/model/playfield_model.h"
#include "games/slots/model/symbols_insertion_model.h"
#include "tests/games/slots/model/model_fixture.h"

namespace velkor::slots::test {
namespace {

using testing::ElementsAre;
using testing::Field;

struct PlayfieldTest : SlotRulesTest {
  static constexpr const char* kTall = R"("TallSymbols": [
      {"Id": "T", "Symbols": ["T1", "T2", "T3"], "MainIndex": 1, "PartialTallSymbolReplacements": ["X", "Y", "Z"]}])";
  TallSymbolsModel tall{config};
};

// Visible rows count from the window's top. With B and C in the window, -1 and 2 still land on the
// padding, while 3 would be a fifth padded row and throws.
TEST_F(PlayfieldTest, RowsOutsideTheWindowReachIntoThePaddingAndNoFurther) {
  Configure({2});
  const SlotsPlayfield& playfield = Spin("A B C D", 1).finalPlayfield;
  EXPECT_EQ(Text(playfield.GetVisibleReel(0)), "B C");
  EXPECT_EQ(playfield.GetVisibleSymbol(0, -1), "A");
  EXPECT_EQ(playfield.GetVisibleSymbol(0, 2), "D");
  EXPECT_THAT([&] { playfield.GetVisibleSymbol(0, 3); },
              FailsWith("Symbol not found for reel index '0' and symbol index '3'. Reel has padding 1."));
  EXPECT_THAT([&] { playfield.GetPaddedSymbol(0, -1); }, FailsWith("padded symbol index '-1'"));
  EXPECT_THAT([&] { playfield.GetVisibleReel(1); }, FailsWith("Reel not found for reel index '1'."));
}

// Reel 0 starts with T2 and so gains T1 above; reel 2 ends with T1 and gains T2 and T3 below.
// Minor1 fills the other places until each reel has grown by one row on top and two at the bottom,
// which keeps A, D and G in the window. The flag selects the top when true, the bottom when false.
TEST_F(PlayfieldTest, TallSymbolsAreCompletedAndTheWindowsStayOnTheServersRows) {
  Configure({1, 1, 1}, kTall);
  const SlotsPlayfield& playfield = Spin("T2 A B | C D E | F G T1", 1).finalPlayfield;
  EXPECT_EQ(Text(playfield), "T1 T2 A B Minor1 Minor1 | Minor1 C D E Minor1 Minor1 | Minor1 F G T1 T2 T3");
  EXPECT_EQ(playfield.GetVisibleSymbol(0, 0) + playfield.GetVisibleSymbol(1, 0) + playfield.GetVisibleSymbol(2, 0),
            "ADG");
  EXPECT_EQ(playfield.TotalInsertedSymbolsCount(0, true), 1);
  EXPECT_EQ(playfield.TotalInsertedSymbolsCount(1, true), 0) << "the filler doesn't count";
  EXPECT_EQ(playfield.TotalInsertedSymbolsCount(2, false), 2);
}

// Each possible part index is held against the neighbouring rows and the longest match wins; rows
// beyond the strip's ends rule nothing out. In W W A, index 1 matches two rows, index 2 one, and
// index 0 would need a third W. A lone W fits both parts of W W equally and throws.
TEST_F(PlayfieldTest, NeighboursDecideBetweenPartsOfOneName) {
  const auto indexOf = [](const char* parts, const char* strip, int stripIndex) {
    return TallSymbolsModel::GetIndexInTallSymbol({"T", Names(parts), 0, {}}, Names(strip), stripIndex);
  };
  EXPECT_EQ(indexOf("W X W", "W X W", 0), 0);
  EXPECT_EQ(indexOf("W X W", "W X W", 2), 2);
  EXPECT_EQ(indexOf("W W W", "W W A", 0), 1);
  EXPECT_EQ(indexOf("Q W W Q W X", "W X", 0), 4);
  EXPECT_EQ(indexOf("W W W W", "W W W W A", 3), 3);
  EXPECT_THAT([&] { indexOf("W W", "W", 0); },
              FailsWith("Found two indexes with same match lengths T at strip index 0"));
  EXPECT_THAT([&] { indexOf("W W", "A W A", 1); }, FailsWith("Could not find a valid index for tallsymbol T"));
}

TEST_F(PlayfieldTest, StripsKnowWhereTheirTallSymbolsLie) {
  Configure({3}, kTall);
  const auto mainAt = [](int index) { return Field(&TallSymbolInstance::mainSymbolStripIndex, index); };
  // T3 in row 0 puts its main symbol at -1 and T1 in row 5 puts it at 6, so the index may lie
  // outside the six rows.
  EXPECT_THAT(tall.GetTallSymbols(Names("T3 A T1 T2 T3 T1")), ElementsAre(mainAt(-1), mainAt(3), mainAt(6)));

  // The tall symbol fills rows 2 to 4, so the search ends at 5. If parts fill the whole strip, or
  // it is empty, the given index comes back.
  EXPECT_EQ(tall.AdvanceIndexUntilNoTallSymbols(Names("A B T1 T2 T3 C"), 1, 3), 5);
  EXPECT_EQ(tall.AdvanceIndexUntilNoTallSymbols(Names("T1 T2 T3"), 1, 2), 1);
  EXPECT_EQ(tall.AdvanceIndexUntilNoTallSymbols({}, 1, 2), 1);

  // Replacements are taken from the front of the list: T2 and T3 give X and Y, not Y and Z. A
  // complete symbol needs none.
  EXPECT_EQ(Text(tall.GetPartialSymbolReplacements(Names("T2 T3 A"))), "X Y");
  EXPECT_EQ(Text(tall.GetPartialSymbolReplacements(Names("T1 T2 T3"))), "");
}

// Positions are reel and row offsets, so Big needs an L one reel to the left of its R. The L in
// reel 2 has no such R and stays plain, and is listed as often as it is asked for.
TEST_F(PlayfieldTest, ACombinedSymbolIsListedOnceWithAllItsCells) {
  Configure({2, 2, 2}, R"("CombinedSymbols": [{"CombinedSymbolId": "Big", "CombinableSymbols": [
      {"Symbol": "R", "Position": [0, 0]}, {"Symbol": "L", "Position": [-1, 0]}]}])");
  const SlotsPlayfield& playfield = Spin("L A | R A | A L").finalPlayfield;
  const Symbol big{"Big", {{0, 0}, {1, 0}}}, plain{"L", {{2, 1}}};
  EXPECT_THAT(SymbolFactory(config).GetSymbols(playfield, {{1, 0}, {2, 1}, {0, 0}, {2, 1}}),
              ElementsAre(big, plain, plain));
}

// The pair compared is the strip symbol next to the reel and the reel's outermost one. Z above A
// is excluded by "!Z", but S above A inserts X Y, and S above that X Y then inserts W. The last
// rule matches pairs without Q yet inserts nothing, so it must neither count as an insertion nor
// keep the process going.
TEST_F(PlayfieldTest, InsertedSymbolsGoIntoBothPlayfieldsWithoutMovingTheWindow) {
  Configure({1}, R"("ReelStripSymbolPairInsertions": [
      {"UpperSymbols": ["!Z"], "LowerSymbols": ["A"], "InsertSymbols": ["X", "Y"]},
      {"UpperSymbols": ["S"], "LowerSymbols": ["X", "Y"], "InsertSymbols": ["W"]},
      {"UpperSymbols": ["B", "C"], "LowerSymbols": ["S"], "InsertSymbols": ["V"]},
      {"UpperSymbols": ["!Q"], "LowerSymbols": ["!Q"], "InsertSymbols": []}])");
  const LatestSlotsSpin& spin = Spin("A B C", 1);
  SymbolsInsertionModel insertions(config, latest);
  EXPECT_FALSE(insertions.DoSymbolsInsertion(0, Names("S Z"), true));
  EXPECT_FALSE(insertions.DoSymbolsInsertion(0, {}, false));
  EXPECT_TRUE(insertions.DoSymbolsInsertion(0, Names("Z S"), true));
  EXPECT_TRUE(insertions.DoSymbolsInsertion(0, Names("S Z"), false));
  for (const SlotsPlayfield* playfield : {&spin.finalPlayfield, &spin.landingPlayfield}) {
    EXPECT_EQ(Text(*playfield), "W X Y A B C V");
    EXPECT_EQ(Text(playfield->GetVisibleReel(0)), "B");
    EXPECT_EQ(playfield->TotalInsertedSymbolsCount(0, true), 3);
    EXPECT_EQ(playfield->TotalInsertedSymbolsCount(0, false), 1);
  }
}

TEST_F(PlayfieldTest, ASwitchedInPlayfieldAnswersBothLookups) {
  Configure({1});
  PlayfieldModel model(latest);
  const auto names = [&] { return model.GetLandingVisibleSymbolName({}) + model.GetFinalVisibleSymbolName({}); };
  EXPECT_EQ(names(), "") << "never played";
  model.SetPlayfield(Spin("X").finalPlayfield);
  // A has index 0 and B index 1, so the cell landed as B and was transformed into A. The model
  // goes on answering X for both until it is set back to the default.
  Spin("A B", 0, R"("ReelSpinEvents": [{"Type": "TransformSymbol", "Value": [{"Pos": [0, 0], "Orig": 1}]}])");
  EXPECT_EQ(names(), "XX");
  model.SetPlayfieldToDefault();
  EXPECT_EQ(names(), "BA");
}

}  // namespace
}  // namespace velkor::slots::test
