/*
 * Checks the rules of two tile games and the choice of a prize tier on plain models. Boards are
 * written as short texts, so the expected groups, removals and scores can be worked out by hand.
 * Random play then looks for rules that must hold on every board: each tile goes once, and what is
 * kept falls in order. The random generators have fixed seeds, so a failure can be repeated.
 */
#include "base/random.h"
#include "games/casual/crumbleton/crumbleton_grid.h"
#include "games/casual/glyphwell/glyphwell_grid.h"
#include "games/casual/glyphwell/glyphwell_mana.h"
#include "games/casual/timed/casual_game_model.h"

#include <gmock/gmock.h>

namespace velkor::casual {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAreArray;
using Texts = std::vector<std::string_view>;

/// A text for each column, from the bottom up.
CrumbletonGrid Tower(const Texts& columns, int selectableRows) {
  CrumbletonGrid grid(static_cast<int>(columns.size()), selectableRows);
  for (int column = 0; column < std::ssize(columns); ++column) {
    for (const char kind : columns[column]) grid.Add(column, kind);
  }
  return grid;
}

/// A text for each row, the bottom one first.
GlyphwellGrid Well(const Texts& rows) {
  Random random(1);
  // The random filling is overwritten cell by cell, so the seed has no effect on the board that is
  // returned.
  GlyphwellGrid grid(static_cast<int>(rows[0].size()), static_cast<int>(rows.size()), 6, random);
  for (int row = 0; row < grid.NumRows(); ++row) {
    for (int column = 0; column < grid.NumColumns(); ++column) grid[{column, row}] = {rows[row][column] - '0'};
  }
  return grid;
}

TEST(CasualPrizes, AreThoseOfTheLastThresholdReached) {
  const std::vector<Decimal> thresholds{100, 5000, 15000};
  // A threshold counts as reached when it is met exactly: 100 gives tier 0 and 15000 gives tier 2.
  // Below the first threshold, or without any, the tier is -1.
  for (const auto [score, tier] : {std::pair{0, -1}, {100, 0}, {4999, 0}, {15000, 2}})
    EXPECT_EQ(GetPrizeTier(thresholds, score), tier) << score;
  EXPECT_EQ(GetPrizeTier({}, 7), -1);
}

TEST(CrumbletonGrid, GroupsStayInTheRowsInPlayAndLeaveOutMovingTiles) {
  // With three tiles in each column the upper two rows are in play. Tile 2 thus joins 1, 4 and 7,
  // while the equal tiles 0 and 6 in the bottom row stay out.
  CrumbletonGrid grid = Tower({"aaa", "bab", "aab"}, 2);
  EXPECT_THAT(grid.FindGroup(2), ElementsAre(2, 1, 4, 7));
  EXPECT_THAT(grid.FindGroup(5), ElementsAre(5, 8));
  // Tile 4 is the only link to tile 7, so once it falls both leave the group.
  grid[4].falls = 1;
  EXPECT_THAT(grid.FindGroup(2), ElementsAre(2, 1));
}

TEST(CrumbletonGrid, ClearsTheRowsInPlayOnlyWithoutAMove) {
  // The upper two rows form a checkerboard and have no pair, so their four tiles go. With three
  // rows in play, tiles 0 and 1 are a pair and nothing is cleared.
  EXPECT_THAT(Tower({"aab", "aba"}, 2).FindTilesWithoutMoves(), ElementsAre(1, 2, 4, 5));
  EXPECT_THAT(Tower({"aab", "aba"}, 3).FindTilesWithoutMoves(), IsEmpty());
  // The empty column between the two equal tiles keeps them from being neighbours.
  EXPECT_THAT(Tower({"a", "", "a"}, 3).FindTilesWithoutMoves(), ElementsAre(0, 1));
}

TEST(CrumbletonGrid, Scores) {
  EXPECT_EQ(CrumbletonGrid::ScoreOfGroup(5), 2500);
  // 60000 is twelve times 5000, so the fraction of a row is dropped, yet a tower below one row
  // still scores 5000.
  EXPECT_EQ(CrumbletonGrid::ScoreOfTower(12.7f), 60000);
  EXPECT_EQ(CrumbletonGrid::ScoreOfTower(0.4f), 5000);
}

TEST(CrumbletonGrid, RandomPlayRemovesEveryTileOnce) {
  for (uint32_t seed = 0; seed < 10; ++seed) {
    Random random(seed);
    CrumbletonGrid grid(5, 4);
    for (int tile = 0; tile < 50; ++tile) grid.Add(tile / 10, random.Between(0, 3));
    size_t removed = 0;
    for (int tap = 0; tap < 5000 && grid.GetMaxRowCount() > 0; ++tap) {
      CrumbletonGrid::Tiles tiles = grid.FindGroup(random.Between(0, 49));
      if (tiles.size() < 2) tiles = grid.FindTilesWithoutMoves();
      std::vector<std::pair<int, int>> rowsBefore;
      // The rows have to be noted before the removal, since it changes them.
      for (const int tile : grid.FindTilesAbove(tiles)) rowsBefore.emplace_back(tile, *grid.RowOf(tile));
      grid.Remove(tiles);
      removed += tiles.size();
      for (const auto [tile, row] : rowsBefore) ASSERT_LT(grid.RowOf(tile).value(), row);
    }
    // The loop gives up after 5000 taps, so a board that can no longer be emptied fails here
    // instead of hanging.
    EXPECT_EQ(removed, 50) << seed;
  }
}

TEST(GlyphwellGrid, FindsGroupsAndWhatTheyRemove) {
  struct Case {
    Texts rows;
    std::vector<size_t> groupSizes;
    size_t removed;
  };
  for (const auto& [rows, groupSizes, removed] : std::vector<Case>{
           {{"0012", "1234"}, {}, 0},
           {{"0012", "0340"}, {3}, 3},
           {{"0001", "2111"}, {3, 4}, 7},
           {{"0012", "0030"}, {5}, 5},  // a square counts as five, and so clears its symbol
           {{"0000", "0123", "1230"}, {5}, 6},
       }) {
    const GlyphwellGrid grid = Well(rows);
    const GlyphwellGrid::Matches matches = grid.FindAllMatches(false);
    std::vector<size_t> sizes;
    for (const auto& group : matches.groups) sizes.push_back(group.size());
    EXPECT_EQ(sizes, groupSizes) << rows[0] << rows[1];
    EXPECT_EQ(grid.GetCellsToRemove(matches).size(), removed) << rows[0] << rows[1];
  }
}

TEST(GlyphwellGrid, ALineSlidesAsARing) {
  GlyphwellGrid grid = Well({"1230", "0045"});
  // The row 1230 becomes 0123, and its zero meets the two zeros in the row above. Sliding back by
  // three puts the 3 in front.
  grid.Shift({false, 0}, 1);
  EXPECT_EQ(grid.FindMatches({false, 0}).cells.size(), 3);
  EXPECT_THAT(grid.FindMatches({true, 3}).cells, IsEmpty());
  grid.Shift({false, 0}, -3);
  EXPECT_EQ((grid[{0, 0}].symbol), 3);
}

TEST(GlyphwellGrid, Scores) {
  for (const auto [size, groups, tumbles, score] :
       std::vector<std::array<int, 4>>{{3, 1, 0, 100}, {4, 2, 0, 300}, {7, 1, 1, 1000}, {3, 1, 9, 400}}) {
    EXPECT_EQ(GlyphwellGrid::ScoreOf(size, groups, tumbles), score);
  }
}

TEST(GlyphwellGrid, StartsWithoutGroupsAndKeepsWhatIsNotRemoved) {
  Random random(3);
  // With a single symbol no board without groups exists, so the constructor has to settle for one
  // that is all matches.
  EXPECT_EQ(GlyphwellGrid(3, 3, 1, random).FindAllMatches(true).cells.size(), 9);
  GlyphwellGrid grid(6, 5, 4, random);
  EXPECT_THAT(grid.FindAllMatches(true).cells, IsEmpty());
  for (int move = 0; move < 200; ++move) {
    grid.Shift({move % 2 == 0, random.Between(0, 4)}, random.Between(-4, 4));
    const GlyphwellGrid before = grid;
    const GlyphwellGrid::Cells cells = grid.GetCellsToRemove(grid.FindAllMatches(false));
    grid.Remove(cells, random);
    for (int column = 0; column < 6; ++column) {
      // Walks up a column and counts the kept cells in "to", which is where each must land. If row
      // 1 is removed, rows 2, 3 and 4 are expected at 1, 2 and 3.
      for (int row = 0, to = 0; row < 5; ++row) {
        if (std::ranges::count(cells, GlyphwellGrid::Cell{column, row}) == 0)
          ASSERT_EQ((grid[{column, to++}]), (before[{column, row}]));
      }
    }
  }
}

TEST(GlyphwellMana, LossesLowerTheTargets) {
  // Negative losses change nothing. The targets are compared in any order, as which symbol gets
  // which target is left to chance.
  for (const auto& [stage, losses, expected] : std::vector<std::tuple<int, int, std::vector<int>>>{
           {0, 0, {7, 8, 8, 10}}, {0, -2, {7, 8, 8, 10}}, {1, 3, {6, 8, 8, 10}}, {3, 7, {4, 6, 6, 8}}}) {
    Random random(1);
    const GlyphwellMana mana(stage, losses, random);
    std::vector<int> targets;
    for (const auto meter : mana.Meters()) targets.push_back(meter.target);
    EXPECT_THAT(targets, UnorderedElementsAreArray(expected));
  }
  // Names count stages from one and the result counts from zero. The case of the letters matters.
  EXPECT_EQ(GlyphwellMana::FindStage("GlyphwellPickerStage4"), 3);
  EXPECT_EQ(GlyphwellMana::FindStage("glyphwellpickerstage4"), std::nullopt);
}

TEST(GlyphwellMana, FillsUpToTheTargets) {
  Random random(1);
  GlyphwellMana mana(0, 0, random);
  mana.AddGroup(2, 3, 1);
  // There are meters for symbols 0 to 3 only, so a group of symbol 6 must be ignored.
  mana.AddGroup(6, 9, 9);
  // The lowest target of this stage is 7, so 6 is not cut off whichever target this meter was
  // given.
  EXPECT_EQ(mana.Meters()[2].value, 6);
  for (int symbol = 0; symbol < 4; ++symbol) {
    EXPECT_FALSE(mana.AreAllFull());
    mana.AddGroup(symbol, 5, 2);
  }
  EXPECT_TRUE(mana.AreAllFull());
}

}  // namespace
}  // namespace velkor::casual
