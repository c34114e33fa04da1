/*
 * Moves a landed reel by one row, by chance, when the symbol lies just outside the visible rows.
 * OnLanded changes the stop and redraws the reel's cells from it, so that the two still agree, and
 * reports all moved reels in one event.
 */
#include "base/random.h"
#include "base/reflect/field_rules.h"
#include "server/slots/mechanism.h"

namespace velkor::server {

namespace {

struct Settings {
  std::string symbol;
  double chance = 0;
};
void Describe(Fields& f, Settings& s) { f("Symbol", s.symbol)("Chance", s.chance, Share); }

/// A reel that has just missed a symbol may move by one row to bring it in.
class Nudge final : public Mechanism {
 public:
  Nudge(const SlotRules& rules, const Settings& settings)
      : rules_(rules), symbol_(rules.SymbolId(settings.symbol, "Symbol")), chance_(settings.chance) {}

  void OnLanded(Round& round, Random& random) override {
    // Redrawing a reel from its stop would overwrite what a tumble has left in the grid.
    if (round.isTumble) return;
    Json nudges = Json::Array();
    for (int reel = 0; reel < rules_.ReelCount(); ++reel) {
      const std::vector<int>& strip = (*round.strips)[reel];
      int& stop = round.stops[reel];
      // With 3 rows and stop 10, rows show positions 10 to 12: the symbol at 13 gives a step of 1,
      // at 9 a step of -1. If it is at both, the one below wins.
      const int steps = SymbolOnStrip(strip, stop + rules_.rows) == symbol_ ? 1
                        : SymbolOnStrip(strip, stop - 1) == symbol_         ? -1
                                                                            : 0;
      if (steps == 0 || !Happens(chance_, random)) continue;
      stop += steps;
      // The padding rows above and below are redrawn too: with 3 rows and a padding of 1, rows -1
      // to 3.
      for (int row = -rules_.padding; row < rules_.rows + rules_.padding; ++row)
        round.grid[{reel, row}] = SymbolOnStrip(strip, stop + row);
      nudges.Append(Json::Object({{"Reel", reel}, {"Steps", steps}}));
    }
    if (nudges.Size() > 0) round.AddEvent("NudgingReel", nudges);
  }

 private:
  const SlotRules& rules_;
  const int symbol_;
  const double chance_;
};

}  // namespace

std::unique_ptr<Mechanism> MakeNudge(const SlotRules& rules, const Json& settings) {
  return std::make_unique<Nudge>(rules, Read<Settings>(settings));
}

}  // namespace velkor::server
