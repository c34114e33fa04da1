#pragma once

#include "games/forward.h"

#include <optional>
#include <span>
#include <vector>

namespace velkor::casual {

/// A rectangle of symbols whose rows and columns slide as rings. Cell (0, 0) is at the lower left.
class GlyphwellGrid {
 public:
  struct Cell {
    int column = 0, row = 0;
    bool operator==(const Cell&) const = default;
  };
  struct Tile {
    int symbol = 0;
    bool hasStar = false;
    bool operator==(const Tile&) const = default;
  };
  /// A column or a row.
  struct Line {
    bool isVertical = false;
    int index = 0;
    Cell At(int place) const { return isVertical ? Cell{index, place} : Cell{place, index}; }
  };
  using Cells = std::vector<Cell>;
  struct Matches {
    /// A cell that the search reaches from two sides is listed, and scores, twice: a square of four counts as five.
    std::vector<Cells> groups;
    Cells cells;  // each once
  };

  GlyphwellGrid() = default;
  /// With three symbols or more, no two neighbours are alike.
  GlyphwellGrid(int numColumns, int numRows, int symbolCount, Random& random);

  int NumColumns() const { return numColumns_; }
  int NumRows() const { return numRows_; }
  int LengthOf(Line line) const { return line.isVertical ? numRows_ : numColumns_; }
  Tile& operator[](Cell cell) { return tiles_.at(cell.column * numRows_ + cell.row); }
  const Tile& operator[](Cell cell) const { return tiles_.at(cell.column * numRows_ + cell.row); }

  /// Moves the line's tiles so many cells up or to the right; those that leave come in at the other end.
  void Shift(Line line, int cells);
  /// The groups of three or more that touch the line.
  Matches FindMatches(Line line) const;
  /// Those of the whole grid, which is searched by columns or by rows.
  Matches FindAllMatches(bool byColumns) const;
  /// The cells of the groups, and every cell with the symbol of a group of five or more.
  Cells GetCellsToRemove(const Matches& matches) const;
  /// The tiles above them drop, and random ones fill the columns.
  void Remove(std::span<const Cell> cells, Random& random);

  /// `tumbleCount` is the number of scoring passes since the player's move.
  static int ScoreOf(int groupSize, int groupCount, int tumbleCount);

 private:
  bool IsInside(Cell cell) const;
  Cells FindGroup(Cell start) const;
  void AddMatches(Line line, Matches& matches) const;
  Tile DrawTile(Random& random) const;

  int numColumns_ = 0, numRows_ = 0, symbolCount_ = 0;
  std::vector<Tile> tiles_;
};

}  // namespace velkor::casual
