/*
 * Holds the symbols and does the game's arithmetic on them: sliding a line, finding groups of like
 * neighbours, choosing the cells to remove and refilling the columns. Tiles lie column by column
 * from the bottom row up, and the constructor must add them in that order. The searches collect
 * into one Matches, whose cells also tell later searches which groups are already found.
 */
#include "games/casual/glyphwell/glyphwell_grid.h"

#include "base/containers/collections.h"
#include "base/random.h"

#include <algorithm>

namespace velkor::casual {

namespace {
constexpr int kStarPercent = 15;
constexpr size_t kSmallestGroup = 3, kGroupThatClearsItsSymbol = 5;
constexpr int kHighestMultiplier = 4;
}  // namespace

GlyphwellGrid::GlyphwellGrid(int numColumns, int numRows, int symbolCount, Random& random)
    : numColumns_(numColumns), numRows_(numRows), symbolCount_(symbolCount) {
  for (int column = 0; column < numColumns; ++column) {
    for (int row = 0; row < numRows; ++row) {
      Tile tile = DrawTile(random);
      const auto isAlike = [&](Cell cell) { return IsInside(cell) && (*this)[cell].symbol == tile.symbol; };
      // Only the left and lower neighbours exist yet, and they rule out two symbols at most: with
      // 0 and 1 beside it, a drawn 0 becomes 2 after two steps.
      for (int tries = 0; tries < symbolCount && (isAlike({column - 1, row}) || isAlike({column, row - 1})); ++tries) {
        tile.symbol = (tile.symbol + 1) % symbolCount;
      }
      tiles_.push_back(tile);
    }
  }
}

GlyphwellGrid::Tile GlyphwellGrid::DrawTile(Random& random) const {
  return {random.Between(0, symbolCount_ - 1), random.Between(0, 99) < kStarPercent};
}

bool GlyphwellGrid::IsInside(Cell cell) const {
  return cell.column >= 0 && cell.column < numColumns_ && cell.row >= 0 && cell.row < numRows_;
}

void GlyphwellGrid::Shift(Line line, int cells) {
  const int length = LengthOf(line);
  const GlyphwellGrid before = *this;
  // The second remainder is needed for negative shifts: with length 5 and cells -7, place 0 goes
  // to (0 - 2 + 5) % 5 = 3.
  for (int place = 0; place < length; ++place) {
    (*this)[line.At((place + cells % length + length) % length)] = before[line.At(place)];
  }
}

GlyphwellGrid::Cells GlyphwellGrid::FindGroup(Cell start) const {
  Cells group{start};
  // The group is its own queue: cells before next have been searched, the rest wait.
  for (size_t next = 0; next < group.size(); ++next) {
    // Copied, since push_back may move the vector's elements.
    const auto [column, row] = group[next];
    if (Contains(std::span(group).first(next), group[next])) continue;
    for (const Cell cell :
         {Cell{column - 1, row}, Cell{column + 1, row}, Cell{column, row + 1}, Cell{column, row - 1}}) {
      const bool isAlike = IsInside(cell) && (*this)[cell].symbol == (*this)[start].symbol;
      if (isAlike && !Contains(std::span(group).first(next), cell)) group.push_back(cell);
    }
  }
  return group;
}

void GlyphwellGrid::AddMatches(Line line, Matches& matches) const {
  for (int place = 0; place < LengthOf(line); ++place) {
    if (Contains(matches.cells, line.At(place))) continue;
    Cells group = FindGroup(line.At(place));
    if (group.size() < kSmallestGroup) continue;
    for (const Cell cell : group) {
      if (!Contains(matches.cells, cell)) matches.cells.push_back(cell);
    }
    matches.groups.push_back(std::move(group));
  }
}

GlyphwellGrid::Matches GlyphwellGrid::FindMatches(Line line) const {
  Matches matches;
  AddMatches(line, matches);
  return matches;
}

GlyphwellGrid::Matches GlyphwellGrid::FindAllMatches(bool byColumns) const {
  Matches matches;
  for (int index = 0; index < (byColumns ? numColumns_ : numRows_); ++index) AddMatches({byColumns, index}, matches);
  return matches;
}

GlyphwellGrid::Cells GlyphwellGrid::GetCellsToRemove(const Matches& matches) const {
  Cells cells = matches.cells;
  for (const Cells& group : matches.groups) {
    // The size includes cells listed twice, so a square of four also clears its symbol.
    if (group.size() < kGroupThatClearsItsSymbol) continue;
    for (int column = 0; column < numColumns_; ++column) {
      for (int row = 0; row < numRows_; ++row) {
        const Cell cell{column, row};
        if ((*this)[cell].symbol == (*this)[group.front()].symbol && !Contains(cells, cell)) cells.push_back(cell);
      }
    }
  }
  return cells;
}

void GlyphwellGrid::Remove(std::span<const Cell> cells, Random& random) {
  for (int column = 0; column < numColumns_; ++column) {
    int top = 0;
    for (int row = 0; row < numRows_; ++row) {
      // top never passes row, so no tile is overwritten before it is read: without row 1 of four,
      // rows 2 and 3 move to 1 and 2, and row 3 is drawn anew.
      if (!Contains(cells, Cell{column, row})) (*this)[{column, top++}] = (*this)[{column, row}];
    }
    while (top < numRows_) (*this)[{column, top++}] = DrawTile(random);
  }
}

int GlyphwellGrid::ScoreOf(int groupSize, int groupCount, int tumbleCount) {
  // A group of 5 beside a second group, after one scoring pass, gives 3 * 150 * 2 = 900; the last
  // factor stays at 4 from the fourth pass on.
  return (groupSize - 2) * (groupCount > 1 ? 150 : 100) * std::min(tumbleCount + 1, kHighestMultiplier);
}

}  // namespace velkor::casual
