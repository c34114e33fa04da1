/*
 * Plays cascades, in which each tumble is a round of its own that starts by clearing the wins of
 * the round before. `OnStart` counts the tumble and applies its multiplier, `OnLanded` removes the
 * old wins and lets the reels fall, `OnWins` decides whether another tumble follows, and `OnEnd`
 * adds up the pay. `Chain` carries the count, pay and multiplier from round to round, and is the
 * state that gets saved.
 */
#include "base/reflect/field_rules.h"
#include "server/slots/mechanism.h"

#include <set>

namespace velkor::server {

namespace {

struct Settings {
  std::vector<int> winMultipliers{1};  // for the spin, its first tumble, its second…
};
void Describe(Fields& f, Settings& s) { f("WinMultipliers", s.winMultipliers, NeverFalling); }

struct Chain {
  int tumbles = 0;
  Pay won = 0;
  int winMultiplier = 1;  // of the last round, whose symbols the next one removes
};
void Describe(Fields& f, Chain& c) { f("Tumbles", c.tumbles)("Won", c.won)("WinMultiplier", c.winMultiplier); }

/// Winning symbols are removed, those above them fall, and the strips refill the reels from the top, for as long as
/// there are wins.
class Tumble final : public Mechanism {
 public:
  Tumble(const SlotRules& rules, Settings settings) : rules_(rules), multipliers_(std::move(settings.winMultipliers)) {
    // The check for an empty list comes first because `std::ranges::min` needs at least one
    // element.
    if (multipliers_.empty() || std::ranges::min(multipliers_) < 1)
      throw JsonError("must list positive numbers", "WinMultipliers");
  }

  void OnStart(Round& round) override {
    if (round.isTumble) {
      ++chain_.tumbles;
    } else {
      chain_ = {};
    }
    round.winMultiplier *= Multiplier();
  }

  void OnLanded(Round& round, Random&) override {
    if (!round.isTumble) return;
    // The grid is still that of the last round, so this finds again the wins that it paid.
    // `FindWins` gives bare pays, hence the last round's multiplier below and not the one that
    // `OnStart` just set.
    std::vector<Win> wins = FindWins(rules_, round.grid);
    // A set, as wins can share cells, and a shared cell must be removed just once.
    std::set<Cell> removed;
    for (Win& win : wins) {
      win.pay *= chain_.winMultiplier;
      removed.insert(win.cells.begin(), win.cells.end());
    }
    round.extras.Set("TumbleWins", ToWaysWins(wins, round.betMultiplier));

    Json event =
        Json::Object({{"Reels", round.grid.ToJson()}, {"SymbolRemovals", ToJson({removed.begin(), removed.end()})}});
    Json falls = Json::Array(), refills = Json::Array();
    for (int reel = 0; reel < rules_.ReelCount(); ++reel) TumbleReel(round, reel, removed, falls, refills);
    AddEvent(round, event.Set("SymbolTumbles", falls).Set("SymbolRefills", refills));
  }

  // `chain_.tumbles` already includes the current round, so tumble number `kMostTumbles` is the
  // last one even if it wins.
  void OnWins(Round& round) override { round.tumblesAgain = !round.wins.empty() && chain_.tumbles < kMostTumbles; }

  void OnEnd(Round& round, Random&) override {
    // `TotalPay` already includes the win multiplier but not the bet, which is applied where
    // amounts are written.
    chain_.won += round.TotalPay();
    chain_.winMultiplier = round.winMultiplier;
    // The summary comes once, after the last tumble. A spin without wins has no tumbles and gets
    // none.
    if (!round.isTumble || round.tumblesAgain) return;
    const Json summary =
        Json::Object({{"AmountWonInTumbles", round.betMultiplier * chain_.won}, {"TotalTumbles", chain_.tumbles}});
    AddEvent(round, Json::Object({{"EventId", "TumbleSummary"}, {"TumbleSummary", summary}}));
  }

  void Report(const Round& last, Json& reply) const override {
    if (!last.tumblesAgain) return;
    reply.Set("TumblingReelState",
              Json::Object({{"CumulativeTumble", chain_.tumbles},
                            {"TumbleMultiplier", Multiplier()},
                            {"Reels", last.grid.ToJson()},
                            {"AmountWonInTumblesSoFar", (last.betMultiplier * chain_.won).Truncate()}}));
  }

  Json Save() const override { return Write(chain_); }
  void Load(const Json& saved) override { chain_ = saved ? Read<Chain>(saved) : Chain(); }

 private:
  // The spin itself has 0 tumbles and takes the first entry. With {1, 2, 3}, the second tumble
  // looks up count 3 and gets 3, as do all later ones.
  int Multiplier() const { return ValueForCount(multipliers_, chain_.tumbles + 1); }

  static void AddEvent(Round& round, const Json& value) {
    round.events.push_back(Json::Object({{"Type", "TumblingReel"}, {"Value", value}}));
  }

  /// To clients, symbols that fall in from the padding are refills.
  void TumbleReel(Round& round, int reel, const std::set<Cell>& removed, Json& falls, Json& refills) const {
    // `row` is the cell to fill and `from` its source, both moving up. `from` skips removed cells
    // and is never below `row`, so a source is read before it is overwritten. With 3 rows, a
    // padding of 1 and row 1 removed, rows 2, 1, 0 and -1 take from 2, 0, -1 and -2.
    int from = rules_.rows;
    for (int row = rules_.rows - 1; row >= -rules_.padding; --row) {
      do {
        --from;
      } while (removed.contains({reel, from}));
      const Cell cell{reel, row};
      // Sources above the top padding aren't in the grid, so they come from the strip, counted
      // from the stop as it was before this tumble.
      round.grid[cell] = from >= -rules_.padding ? round.grid[{reel, from}]
                                                 : SymbolOnStrip((*round.strips)[reel], round.stops[reel] + from);
      // Padding cells and cells that stay in place are changed or kept silently; only visible
      // moves are reported.
      if (row < 0 || from == row) continue;
      if (from >= 0) {
        falls.Append(Json::Object({{"From", ToJson(Cell{reel, from})}, {"To", ToJson(cell)}}));
      } else {
        refills.Append(Json::Object({{"Pos", ToJson(cell)}, {"Target", round.grid[cell]}}));
      }
    }
    // Moves the stop up by the number of removed cells: in the example above, -2 + 1 = -1. It must
    // follow the loop, which still counts from the old stop.
    round.stops[reel] += from + rules_.padding;
  }

  const SlotRules& rules_;
  const std::vector<int> multipliers_;
  Chain chain_;
};

}  // namespace

std::unique_ptr<Mechanism> MakeTumble(const SlotRules& rules, const Json& settings) {
  return std::make_unique<Tumble>(rules, Read<Settings>(settings));
}

}  // namespace velkor::server
