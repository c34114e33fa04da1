/*
 * Recomputes the wins of a round on a copy of the grid in which each configured part stands as its
 * whole symbol. The constructor resolves names to ids, and `OnWins` replaces what is in
 * `round.wins`, while `round.grid`, which goes into the reply, keeps the parts.
 */
#include "server/slots/mechanism.h"

namespace velkor::server {

namespace {

/// The parts of a tall or combined symbol pay as one of them.
class SymbolParts final : public Mechanism {
 public:
  SymbolParts(const SlotRules& rules, const Json& settings) : rules_(rules) {
    for (const auto& [name, whole] : settings.Members()) {
      const int part = rules.SymbolId(name, name);
      paysAs_.emplace_back(part, rules.OtherSymbolId(part, whole.AsText(), name));
    }
  }

  void OnWins(Round& round) override {
    Grid grid;
    for (const auto& [part, whole] : paysAs_) {
      for (const Cell cell : round.grid.Find(part)) {
        // The copy is made at the first part found, so a round without parts keeps its wins
        // untouched.
        if (grid.IsEmpty()) grid = round.grid;
        grid[cell] = whole;
      }
    }
    if (!grid.IsEmpty()) round.wins = FindWins(rules_, grid);
  }

 private:
  const SlotRules& rules_;
  std::vector<std::pair<int, int>> paysAs_;
};

}  // namespace

std::unique_ptr<Mechanism> MakeSymbolParts(const SlotRules& rules, const Json& settings) {
  return std::make_unique<SymbolParts>(rules, settings);
}

}  // namespace velkor::server
