/*
 * Cuts the window that a machine shows out of its strips, and converts it to and from JSON.
 * Symbols lie in one array, reel after reel, with the padding rows stored beside the visible ones,
 * so a position counted from 0 is shifted by the padding to get a Cell's row.
 */
#include "server/slots/grid.h"

namespace velkor::server {

Json ToJson(Cell cell) { return Json::Array({cell.reel, cell.row}); }

Json ToJson(const std::vector<Cell>& cells) {
  Json list = Json::Array();
  for (Cell cell : cells) list.Append(ToJson(cell));
  return list;
}

int SymbolOnStrip(const std::vector<int>& strip, int position) {
  const int size = static_cast<int>(strip.size());
  // A remainder keeps its sign in C++: on a strip of 5, position -1 gives -1 and then 4. The strip
  // must not be empty.
  return strip[(position % size + size) % size];
}

Grid::Grid(const SlotRules& rules, const Strips& strips, const std::vector<int>& stops)
    : reels_(rules.ReelCount()),
      height_(rules.rows + 2 * rules.padding),
      padding_(rules.padding),
      symbols_(static_cast<size_t>(reels_ * height_)) {
  int* symbol = symbols_.data();
  for (int reel = 0; reel < reels_; ++reel) {
    const std::vector<int>& strip = strips[reel];
    const int top = stops[reel] - padding_;
    for (int i = 0; i < height_; ++i) *symbol++ = SymbolOnStrip(strip, top + i);
  }
}

std::optional<Grid> Grid::FromJson(const SlotRules& rules, const Json& reels) {
  // Built with all stops at 0 just to get the dimensions; the loop below replaces each symbol.
  Grid grid(rules, rules.strips, std::vector<int>(rules.strips.size()));
  if (reels.Size() != rules.strips.size()) return std::nullopt;
  for (int reel = 0; reel < grid.reels_; ++reel) {
    if (std::cmp_not_equal(reels[reel].Size(), grid.height_)) return std::nullopt;
    for (int i = 0; i < grid.height_; ++i) {
      const int symbol = reels[reel][i].AsInt(SlotRules::kNoSymbol);
      if (symbol < 0 || symbol >= std::ssize(rules.symbols)) return std::nullopt;
      grid[{reel, i - grid.padding_}] = symbol;
    }
  }
  return grid;
}

std::vector<Cell> Grid::Find(int symbol) const {
  std::vector<Cell> cells;
  for (int reel = 0; reel < reels_; ++reel) {
    // With a height of 5 and a padding of 1, this visits rows 0 to 2.
    for (int row = 0; row < height_ - 2 * padding_; ++row) {
      if ((*this)[{reel, row}] == symbol) cells.push_back({reel, row});
    }
  }
  return cells;
}

Json Grid::ToJson() const {
  Json reels = Json::Array();
  for (int reel = 0; reel < reels_; ++reel) {
    Json symbols = Json::Array();
    for (int i = 0; i < height_; ++i) symbols.Append((*this)[{reel, i - padding_}]);
    reels.Append(std::move(symbols));
  }
  return reels;
}

}  // namespace velkor::server
