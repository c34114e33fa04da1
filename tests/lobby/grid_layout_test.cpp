/*
 * Checks the arithmetic that turns a scroll offset into cell positions and ranges, including both
 * ends of the list.
 */
#include "lobby/grid/grid_layout.h"

#include <gmock/gmock.h>

namespace velkor::lobby {

namespace {

TEST(GridLayoutTest, TheVisibleColumnsAreCentredOnTheRoot) {
  const GridLayout layout{.itemSize = {100, 50, 1}, .visibleColumns = 5, .rows = 1, .padding = 1, .cellCount = 12};
  // Five columns of 100 centred on zero begin at -200, hence the bound of 200. The other seven
  // columns take 700 more: 200 - 700 = -500.
  EXPECT_EQ(layout.HighScrollBound(), 200);
  EXPECT_EQ(layout.LowScrollBound(), -500);
  EXPECT_EQ(layout.CellPosition(0, 200), Vector3(-200, 0, 0));
  EXPECT_EQ(layout.CellPosition(11, -500), Vector3(200, 0, 11));
  EXPECT_EQ(layout.GetScrollIndexFromOffset(-500), 7);
  EXPECT_EQ(layout.GetOffsetFromScrollIndex(3), -100);
  // The second number is exclusive: five visible cells and one of padding. Far past the end the
  // range is empty.
  EXPECT_EQ(layout.VisibleCells(200, 1), std::pair(0, 6));
  EXPECT_EQ(layout.VisibleCells(-5000, 1), std::pair(12, 12));
}

TEST(GridLayoutTest, APartlyFilledLastColumnCanBeScrolledTo) {
  const GridLayout layout{.itemSize = {100, 50, 0}, .visibleColumns = 3, .rows = 2, .cellCount = 7};
  // Seven cells in two rows make four columns, so cell 6 stands alone in the last.
  EXPECT_EQ(layout.CellPosition(6, layout.LowScrollBound()), Vector3(100, 0));
  EXPECT_EQ(layout.CellPosition(5, layout.LowScrollBound()), Vector3(0, -50));
}

}  // namespace

}  // namespace velkor::lobby
