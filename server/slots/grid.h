#pragma once

#include "server/slots/slot_rules.h"

#include <compare>
#include <optional>
#include <vector>

namespace velkor::server {

/// Row 0 is the top visible row; the padding above it has negative rows.
struct Cell {
  int reel = 0, row = 0;
  auto operator<=>(const Cell&) const = default;
};
/// [reel, row]
Json ToJson(Cell cell);
Json ToJson(const std::vector<Cell>& cells);

/// The symbol at a position of a strip, which repeats in both directions.
int SymbolOnStrip(const std::vector<int>& strip, int position);

/// The symbol ids that the reels show, with their padding.
class Grid {
 public:
  Grid() = default;
  /// Each stop is the strip position of the reel's row 0.
  Grid(const SlotRules& rules, const Strips& strips, const std::vector<int>& stops);
  /// From what `ToJson` wrote. Empty when that doesn't fit the rules, which may have changed since.
  static std::optional<Grid> FromJson(const SlotRules& rules, const Json& reels);

  bool IsEmpty() const { return symbols_.empty(); }
  int& operator[](Cell cell) { return symbols_[cell.reel * height_ + padding_ + cell.row]; }
  int operator[](Cell cell) const { return symbols_[cell.reel * height_ + padding_ + cell.row]; }
  /// The visible cells with that symbol, reel by reel.
  std::vector<Cell> Find(int symbol) const;
  /// One list for each reel, padding included.
  Json ToJson() const;

 private:
  int reels_ = 0, height_ = 0, padding_ = 0;
  std::vector<int> symbols_;
};

}  // namespace velkor::server
