#pragma once

#include "base/containers/ordered_map.h"
#include "base/decimal.h"
#include "base/random.h"
#include "base/reflect/fields.h"

#include <cstddef>
#include <string>
#include <utility>
#include <vector>

namespace velkor::server {

/// The rules of a slot machine that pays along lines, from the left.
struct SlotRules {
  std::vector<std::string> symbols;
  std::string wild;     // stands for all but the scatter
  std::string scatter;  // pays anywhere
  int rows = 3;
  int padding = 0;  // symbols that clients need above and below the rows
  int costToPlay = 1;
  std::vector<Decimal> betMultipliers;
  OrderedMap<std::string, std::vector<int>> pays;  // for 1, 2, 3… in a row, times the bet's multiplier
  std::vector<int> scatterPays;                    // the same, times the whole bet
  std::vector<std::vector<int>> lines;             // the row on each reel
  std::vector<std::vector<std::string>> strips;
};
void Describe(Fields& f, SlotRules& r);

struct LineWin {
  int line = 0;
  int count = 0;  // reels from the left
  int pay = 0;
};

/// Where the reels stop, and what that shows and pays.
class SlotResult {
 public:
  SlotResult(const SlotRules& rules, std::vector<int> stops);
  /// Every stop of every reel is equally likely.
  static SlotResult Draw(const SlotRules& rules, Random& random);

  const std::vector<int>& Stops() const { return stops_; }
  /// What stands in a row of the reel; rows above the first have negative numbers.
  const std::string& At(size_t reel, int row) const;
  std::vector<LineWin> LineWins() const;
  /// Reel and row of each scatter that can be seen.
  std::vector<std::pair<int, int>> Scatters() const;

 private:
  LineWin WinOf(int line) const;

  const SlotRules& rules_;
  std::vector<int> stops_;
};

}  // namespace velkor::server
