/*
 * Draws where the reels stop and works out which symbols show, which lines win and where scatters
 * stand. `At` turns a reel and row into a symbol, and the other results are built on it. A
 * `SlotResult` refers to its rules, which must outlive it.
 */
#include "server/slot_machine.h"

namespace velkor::server {

void Describe(Fields& f, SlotRules& r) {
  f("Symbols", r.symbols)("Wild", r.wild)("Scatter", r.scatter)("Rows", r.rows)("Padding", r.padding);
  f("CostToPlay", r.costToPlay)("BetMultipliers", r.betMultipliers)("Pays", r.pays)("ScatterPays", r.scatterPays);
  f("Lines", r.lines)("Strips", r.strips);
}

SlotResult::SlotResult(const SlotRules& rules, std::vector<int> stops) : rules_(rules), stops_(std::move(stops)) {
  // Missing stops become 0 and surplus ones are dropped, so that `At` has a stop for every reel.
  stops_.resize(rules.strips.size());
}

SlotResult SlotResult::Draw(const SlotRules& rules, Random& random) {
  std::vector<int> stops;
  // Strips mustn't be empty, or the range would be 0 to -1.
  for (const auto& strip : rules.strips) stops.push_back(random.Between(0, static_cast<int>(strip.size()) - 1));
  return {rules, std::move(stops)};
}

const std::string& SlotResult::At(size_t reel, int row) const {
  const auto& strip = rules_.strips[reel];
  const int size = static_cast<int>(strip.size());
  // The remainder of a negative number is negative, hence the second step: stop 0 and row -1 on a
  // strip of 20 give 19.
  return strip[((stops_[reel] + row) % size + size) % size];
}

LineWin SlotResult::WinOf(int line) const {
  const std::vector<int>& rows = rules_.lines[line];
  const std::string* symbol = &rules_.wild;
  int wilds = 0, count = 0;
  for (size_t reel = 0; reel < rows.size(); ++reel, ++count) {
    const std::string& next = At(reel, rows[reel]);
    if (next == rules_.wild) {
      // Counts just the unbroken wilds at the start. Wild, wild, A, wild, B gives 2 wilds and a
      // count of 4 for A.
      wilds += count == wilds;
    } else if (*symbol == rules_.wild && next != rules_.scatter) {
      symbol = &next;
    } else if (next != *symbol) {
      break;
    }
  }
  const auto payOf = [&](const std::string& which, int howMany) {
    const std::vector<int>* pays = rules_.pays.Find(which);
    // The first entry pays for one in a row. Symbols without pays, and counts beyond the table,
    // pay 0.
    return pays && howMany > 0 && howMany <= static_cast<int>(pays->size()) ? (*pays)[howMany - 1] : 0;
  };
  // Wilds at the beginning may be worth more as themselves.
  const LineWin whole{line, count, payOf(*symbol, count)}, onlyWilds{line, wilds, payOf(rules_.wild, wilds)};
  return onlyWilds.pay > whole.pay ? onlyWilds : whole;
}

std::vector<LineWin> SlotResult::LineWins() const {
  std::vector<LineWin> wins;
  for (int line = 0; line < static_cast<int>(rules_.lines.size()); ++line) {
    if (const LineWin win = WinOf(line); win.pay > 0) wins.push_back(win);
  }
  return wins;
}

std::vector<std::pair<int, int>> SlotResult::Scatters() const {
  std::vector<std::pair<int, int>> places;
  for (int reel = 0; reel < static_cast<int>(stops_.size()); ++reel) {
    for (int row = 0; row < rules_.rows; ++row) {
      if (At(reel, row) == rules_.scatter) places.emplace_back(reel, row);
    }
  }
  return places;
}

}  // namespace velkor::server
