/*
 * Keeps the tower as columns of tile numbers, with each tile's state in a separate list. A tile's
 * row is merely its place in its column, so erasing the numbers below it lowers it at once, while
 * `falls` and `isMatched` tell what the screen still has to catch up with. Searches for groups and
 * moves rely on these flags to leave moving tiles alone.
 */
#include "games/casual/crumbleton/crumbleton_grid.h"

#include "base/containers/collections.h"

#include <algorithm>

namespace velkor::casual {

int CrumbletonGrid::Add(int column, int kind) {
  const int tile = static_cast<int>(tiles_.size());
  columns_.at(column).push_back(tile);
  tiles_.push_back({kind, column});
  return tile;
}

std::optional<int> CrumbletonGrid::GetTile(int column, int row) const {
  if (column < 0 || column >= std::ssize(columns_) || row < 0 || row >= std::ssize(columns_[column]))
    return std::nullopt;
  return columns_[column][row];
}

std::optional<int> CrumbletonGrid::RowOf(int tile) const {
  const Tiles& column = columns_[tiles_.at(tile).column];
  const auto found = std::ranges::find(column, tile);
  if (found == column.end()) return std::nullopt;
  return static_cast<int>(found - column.begin());
}

int CrumbletonGrid::GetMaxRowCount() const {
  size_t rows = 0;
  for (const Tiles& column : columns_) rows = std::max(rows, column.size());
  return static_cast<int>(rows);
}

// Tiles that fall or are being removed match nothing, which keeps overlapping picks from taking
// the same tile.
bool CrumbletonGrid::Match(int tile, std::optional<int> other) const {
  return other && tiles_[tile].kind == tiles_[*other].kind && tiles_[tile].IsAtRest() && tiles_[*other].IsAtRest();
}

CrumbletonGrid::Tiles CrumbletonGrid::FindGroup(int tile) const {
  if (!RowOf(tile)) return {};
  // With 10 rows of which 4 are in play, row 6 is the lowest that counts. In a tower lower than
  // that the result is negative, and GetTile's own bounds end the search.
  const int bottomRow = GetMaxRowCount() - numSelectableRows_;
  Tiles group{tile};
  // `group` is both the result and the queue of a breadth-first search. The loop goes by index
  // because push_back may move the elements.
  for (size_t next = 0; next < group.size(); ++next) {
    const int from = group[next], column = tiles_[from].column, row = *RowOf(from);
    const std::optional<int> below = row == bottomRow ? std::nullopt : GetTile(column, row - 1);
    for (const auto neighbour : {GetTile(column - 1, row), GetTile(column + 1, row), GetTile(column, row + 1), below}) {
      if (Match(from, neighbour) && !Contains(group, *neighbour)) group.push_back(*neighbour);
    }
  }
  return group;
}

CrumbletonGrid::Tiles CrumbletonGrid::FindTilesWithoutMoves() const {
  const int rows = GetMaxRowCount();
  Tiles inPlay;
  for (int column = 0; column < std::ssize(columns_); ++column) {
    // The first rows are negative when the tower is lower than the rows in play; GetTile returns
    // nothing for them.
    for (int row = rows - numSelectableRows_; row < rows; ++row) {
      const std::optional<int> tile = GetTile(column, row);
      if (!tile) continue;
      // Looking right and up is enough, as each pair of neighbours is met from its left or lower
      // tile.
      if (Match(*tile, GetTile(column + 1, row)) || Match(*tile, GetTile(column, row + 1))) return {};
      inPlay.push_back(*tile);
    }
  }
  return inPlay;
}

// Call it before Remove, after which the tiles have no row. If rows 1 and 3 of a column of five
// go, rows 2 and 4 fall; row 4 lies above both but is listed once.
CrumbletonGrid::Tiles CrumbletonGrid::FindTilesAbove(std::span<const int> removed) const {
  Tiles above;
  for (const int tile : removed) {
    const std::optional<int> row = RowOf(tile);
    if (!row) continue;
    for (const int other : std::span(columns_[tiles_[tile].column]).subspan(*row + 1)) {
      if (!Contains(removed, other) && !Contains(above, other)) above.push_back(other);
    }
  }
  return above;
}

void CrumbletonGrid::Remove(std::span<const int> removed) {
  // Only the column forgets the tile. Its entry in `tiles_` stays, or the numbers of later tiles
  // would shift.
  for (const int tile : removed) std::erase(columns_[tiles_.at(tile).column], tile);
}

int CrumbletonGrid::ScoreOfTower(float secondsRemaining) {
  // Whole seconds count, and at least one: 12.7 seconds give 60000, 0.4 seconds give 5000.
  return std::max(1, static_cast<int>(secondsRemaining)) * 5000;
}

}  // namespace velkor::casual
