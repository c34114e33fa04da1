#pragma once

#include "engine/math.h"

#include <utility>

namespace velkor::lobby {

/// The geometry of the lobby's grid. Cells fill each column from the top, and columns run to the right. The scroll
/// offset falls as the player scrolls on; the scroll index is the leftmost column in view.
struct GridLayout {
  float HighScrollBound() const { return 2 * static_cast<float>(padding) * itemSize.x; }
  float LowScrollBound() const;
  float Bound(float offset, float allowedPast = 0) const;
  /// The nearest offset at which a column is aligned.
  float NearestOffset(float offset) const { return itemSize.x * std::nearbyint(offset / itemSize.x); }
  int GetScrollIndexFromOffset(float offset) const;
  float GetOffsetFromScrollIndex(int index) const { return HighScrollBound() - static_cast<float>(index) * itemSize.x; }

  /// Relative to the list's root, on which the visible columns are centred.
  Vector3 CellPosition(int cell, float offset) const;
  /// The first cell in view and the one after the last, with that many more columns on each side.
  std::pair<int, int> VisibleCells(float offset, int extraColumns) const;

  Vector3 itemSize{1, 1, 0};
  int visibleColumns = 1, rows = 1, padding = 0;
  int cellCount = 0;
};

}  // namespace velkor::lobby
