#pragma once

#include <optional>
#include <span>
#include <vector>

namespace velkor::casual {

/// A tower of tiles in columns, of which the top rows are in play. Tiles are numbered as they are added, and keep their
/// number when they fall. Row 0 is the bottom.
class CrumbletonGrid {
 public:
  using Tiles = std::vector<int>;
  struct Tile {
    int kind = 0, column = 0;
    bool isMatched = false;  // its removal has begun
    int falls = 0;           // that are under way; removals overlap
    bool IsAtRest() const { return !isMatched && falls == 0; }
  };

  CrumbletonGrid() = default;
  CrumbletonGrid(int numColumns, int numSelectableRows) : columns_(numColumns), numSelectableRows_(numSelectableRows) {}

  /// On top of the column.
  int Add(int column, int kind);
  Tile& operator[](int tile) { return tiles_.at(tile); }
  const Tile& operator[](int tile) const { return tiles_.at(tile); }

  std::optional<int> GetTile(int column, int row) const;
  /// Empty for a tile that has been removed.
  std::optional<int> RowOf(int tile) const;
  int GetMaxRowCount() const;

  /// The tile and all like tiles at rest that are joined to it, nearest first. It doesn't reach below the rows in play.
  Tiles FindGroup(int tile) const;
  /// All tiles of the rows in play if no two of them match; otherwise none.
  Tiles FindTilesWithoutMoves() const;
  /// Those that fall when these are removed.
  Tiles FindTilesAbove(std::span<const int> removed) const;
  void Remove(std::span<const int> removed);

  static int ScoreOfGroup(int tiles) { return tiles * tiles * 100; }
  static int ScoreOfClearance(int tiles) { return tiles * 100; }
  static int ScoreOfTower(float secondsRemaining);

 private:
  bool Match(int tile, std::optional<int> other) const;

  std::vector<Tile> tiles_;
  std::vector<Tiles> columns_;
  int numSelectableRows_ = 0;
};

}  // namespace velkor::casual
