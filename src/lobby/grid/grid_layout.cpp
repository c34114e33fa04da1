/*
 * Converts between scroll offsets, column indexes and cells. The offset is highest at column 0 and
 * falls by one item width per column, so the high bound is the start of the list and the low bound
 * its end.
 */
#include "lobby/grid/grid_layout.h"

namespace velkor::lobby {

float GridLayout::LowScrollBound() const {
  // Rounds up, so a partly filled column counts. Seven cells in 2 rows make 4 columns; with 3
  // visible, the last index is 1.
  const int columns = (cellCount + rows - 1) / rows;
  return GetOffsetFromScrollIndex(std::max(columns - visibleColumns, 0));
}

float GridLayout::Bound(float offset, float allowedPast) const {
  return std::clamp(offset, LowScrollBound() - allowedPast, HighScrollBound() + allowedPast);
}

int GridLayout::GetScrollIndexFromOffset(float offset) const {
  return static_cast<int>(std::lrint((HighScrollBound() - offset) / itemSize.x));
}

Vector3 GridLayout::CellPosition(int cell, float offset) const {
  // With 2 rows, cell 5 is in column 2, row 1. With 3 visible columns it lies one item right of
  // the centre at the high bound.
  const int column = cell / rows, row = cell % rows;
  const float fromCenter = static_cast<float>(column) - static_cast<float>(visibleColumns - 1) / 2;
  return Scale({fromCenter, static_cast<float>(-row), static_cast<float>(cell)}, itemSize) +
         Vector3(offset - HighScrollBound(), 0);
}

std::pair<int, int> GridLayout::VisibleCells(float offset, int extraColumns) const {
  const int index = GetScrollIndexFromOffset(offset);
  // Clamping keeps the range valid at both ends, and gives {0, 0} for an empty list. Index 1 with
  // 2 rows, 3 visible columns, 7 cells and no extra gives {2, 7}.
  return {std::clamp((index - extraColumns) * rows, 0, cellCount),
          std::clamp((index + visibleColumns + extraColumns) * rows, 0, cellCount)};
}

}  // namespace velkor::lobby
