/*
 * Finds what a grid pays. `FindWins` follows the pay model: it walks each line, or takes each
 * regular symbol in turn and looks for its ways or its touching groups. `FindScatterWin` looks for
 * scatters apart from that. Pays come without win multiplier and bet, which callers apply. Nothing
 * is kept between calls, so the same grid gives the same wins again, as tumbles need.
 */
#include "server/slots/wins.h"

namespace velkor::server {

namespace {

/// Calls `visit` with each symbol that wilds can substitute for.
template <class Visit>
void ForEachRegularSymbol(const SlotRules& rules, Visit visit) {
  // Without a wild or scatter the id is `kNoSymbol`, which equals no index, so nothing is skipped
  // for it.
  for (int symbol = 0; symbol < std::ssize(rules.symbols); ++symbol) {
    if (symbol != rules.wild && symbol != rules.scatter) visit(symbol);
  }
}

void AddLineWin(const SlotRules& rules, const Grid& grid, int line, std::vector<Win>& wins) {
  const int* rows = rules.lines[line].data();
  // `symbol` starts as the wild and becomes the first other symbol on the line. With W for the
  // wild, W W A W B gives `symbol` A, `count` 4 and `leadingWilds` 2, so four A compete with two
  // wilds.
  int symbol = rules.wild, leadingWilds = 0, count = 0;
  for (const int reels = rules.ReelCount(); count < reels; ++count) {
    const int next = grid[{count, rows[count]}];
    if (next == rules.wild) {
      // Counts a wild only while all cells before it were wild, too.
      leadingWilds += count == leadingWilds;
    } else if (symbol == rules.wild && next != rules.scatter) {
      symbol = next;
    } else if (next != symbol) {
      break;
    }
  }
  // Happens when the first reel shows a scatter. Past this point `symbol` is a real id even in a
  // machine without a wild, so it can index `pays`.
  if (count == 0) return;

  int pay = ValueForCount(rules.pays[symbol], count);
  // Leading wilds may be worth more as themselves.
  if (const int wildPay = leadingWilds ? ValueForCount(rules.pays[rules.wild], leadingWilds) : 0; wildPay > pay) {
    pay = wildPay;
    count = leadingWilds;
  }
  if (pay == 0) return;
  Win& win = wins.emplace_back(Win{.cells = {}, .pay = pay, .line = line});
  for (int reel = 0; reel < count; ++reel) win.cells.push_back({reel, rows[reel]});
}

// Multiplies the matching cells of consecutive reels. Ways made of wilds alone are taken off, or
// every symbol would pay for them again. If three reels show A and a wild, a wild, and A and a
// wild, there are 2 * 1 * 2 = 4 ways, less 1 of wilds alone, so 3 pay.
void AddWaysWin(const SlotRules& rules, const Grid& grid, int symbol, std::vector<Win>& wins) {
  Win win;
  Pay ways = 1, waysOfWildsAlone = 1;
  int reel = 0;
  for (; reel < rules.ReelCount(); ++reel) {
    int matches = 0, wilds = 0;
    for (int row = 0; row < rules.rows; ++row) {
      const int shown = grid[{reel, row}];
      if (shown != symbol && shown != rules.wild) continue;
      ++matches;
      wilds += shown == rules.wild;
      win.cells.push_back({reel, row});
    }
    // Leaves `reel` as the number of reels matched. If that is 0, `ways` is still 1, but
    // `ValueForCount` gives 0 and no win is added.
    if (matches == 0) break;
    ways *= matches;
    waysOfWildsAlone *= wilds;
  }
  win.pay = (ways - waysOfWildsAlone) * ValueForCount(rules.pays[symbol], reel);
  if (win.pay > 0) wins.push_back(std::move(win));
}

/// A wild joins the groups of every symbol that it touches.
void AddAdjacentWins(const SlotRules& rules, const Grid& grid, int symbol, std::vector<Win>& wins) {
  if (rules.pays[symbol].empty()) return;
  // Marks cells for this symbol only, so a wild can belong to groups of several symbols but to
  // just one group of each.
  std::vector<char> taken(static_cast<size_t>(rules.ReelCount() * rules.rows));
  // True only the first time that a cell is asked for, so no cell enters a group twice.
  const auto take = [&](Cell cell) { return !std::exchange(taken[cell.reel * rules.rows + cell.row], 1); };
  std::vector<Cell> group;
  // Groups start from the symbol itself, so wilds alone never form one.
  for (const Cell start : grid.Find(symbol)) {
    if (!take(start)) continue;
    group.assign(1, start);
    // Goes by index because `group` grows during the loop, which can invalidate iterators. The
    // loop ends when no cell adds a new neighbour.
    for (size_t i = 0; i < group.size(); ++i) {
      const auto [reel, row] = group[i];
      for (const Cell next : {Cell{reel - 1, row}, Cell{reel + 1, row}, Cell{reel, row - 1}, Cell{reel, row + 1}}) {
        if (next.reel < 0 || next.reel >= rules.ReelCount() || next.row < 0 || next.row >= rules.rows) continue;
        if ((grid[next] == symbol || grid[next] == rules.wild) && take(next)) group.push_back(next);
      }
    }
    if (const int pay = ValueForCount(rules.pays[symbol], static_cast<int>(group.size())); pay > 0)
      wins.push_back({.cells = group, .pay = pay});
  }
}

}  // namespace

std::vector<Win> FindWins(const SlotRules& rules, const Grid& grid) {
  std::vector<Win> wins;
  switch (rules.payModel) {
    case PayModel::Lines:
      for (int line = 0, lines = static_cast<int>(rules.lines.size()); line < lines; ++line)
        AddLineWin(rules, grid, line, wins);
      break;
    case PayModel::Ways:
      ForEachRegularSymbol(rules, [&](int symbol) { AddWaysWin(rules, grid, symbol, wins); });
      break;
    case PayModel::Adjacent:
      ForEachRegularSymbol(rules, [&](int symbol) { AddAdjacentWins(rules, grid, symbol, wins); });
      break;
  }
  return wins;
}

std::optional<Win> FindScatterWin(const SlotRules& rules, const Grid& grid) {
  std::vector<Cell> cells = grid.Find(rules.scatter);
  // Scatter pays count total bets, other pays bet multipliers; `costToPlay` converts. At a cost of
  // 25, an entry of 2 gives 50.
  const Pay pay = Pay{rules.costToPlay} * ValueForCount(rules.scatterPays, static_cast<int>(cells.size()));
  if (pay == 0) return std::nullopt;
  return Win{.cells = std::move(cells), .pay = pay};
}

Json ToWaysWins(const std::vector<Win>& wins, const Decimal& betMultiplier) {
  Json list = Json::Array();
  for (const Win& win : wins)
    list.Append(Json::Object({{"Win", betMultiplier * win.pay}, {"SymbolGroups", ToJson(win.cells)}}));
  return list;
}

}  // namespace velkor::server
