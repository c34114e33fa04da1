/*
 * Keeps symbols in their cells over the following spins. When a spin lands, OnLanded drops the
 * held symbols that have run out or belong to another bet, counts the others down and writes them
 * into the grid; when its tumbles are over, OnEnd adds newly landed ones. `held_` has at most one
 * entry for a cell added this way, and lasts between spins through Save and Load.
 */
#include "base/containers/collections.h"
#include "base/random.h"
#include "base/reflect/field_rules.h"
#include "server/slots/mechanism.h"

namespace velkor::server {

namespace {

struct Settings {
  std::string symbol, turnsInto;
  std::vector<int> reels;
  int spins = 1;
  double chance = 1, freeSpinChance = 1;
};
void Describe(Fields& f, Settings& s) {
  f("Symbol", s.symbol)("TurnsInto", s.turnsInto)("Reels", s.reels, Distinct)("Spins", s.spins);
  f("Chance", s.chance, Share)("FreeSpinChance", s.freeSpinChance, Share);
}

struct Held {
  int reel = 0, row = 0;
  int total = 0, remaining = 0;
  Decimal bet;  // the multiplier at which it landed; 0 for whichever comes next

  Cell At() const { return {reel, row}; }
};
void Describe(Fields& f, Held& h) {
  f("Reel", h.reel)("Row", h.row)("Total", h.total)("Remaining", h.remaining)("Bet", h.bet);
}

/// A symbol stays in its cell for the next spins, as itself or as another. Landing there again adds a spin, and a spin
/// with another bet lets it go.
class StickySymbols final : public Mechanism {
 public:
  StickySymbols(const SlotRules& rules, const Json& settings)
      : rules_(rules),
        settings_(Read<Settings>(settings)),
        symbol_(rules.SymbolId(settings_.symbol, "Symbol")),
        heldSymbol_(settings_.turnsInto.empty() ? symbol_
                                                : rules.OtherSymbolId(symbol_, settings_.turnsInto, "TurnsInto")) {
    // With 0 spins, a symbol would be dropped at the next landing without having been held.
    if (settings_.spins < 1) throw JsonError("must be positive", "Spins");
    rules.RequireReels(settings_.reels, "Reels");
  }

  void OnLanded(Round& round, Random&) override {
    if (round.isTumble) return;
    // Entries that reached 0 on the previous spin go only now, after Report has listed them. An
    // entry with bet 0 takes the bet of this round and so stays.
    std::erase_if(held_, [&round](Held& held) {
      if (held.bet == 0) held.bet = round.betMultiplier;
      return held.remaining <= 0 || held.bet != round.betMultiplier;
    });
    Json renewed = Json::Array();
    for (Held& held : held_) {
      // The landed symbol has to be read before the held one overwrites it below. Landing again
      // raises `total` and spares the countdown: 3 total with 2 remaining becomes 4 with 2, while
      // a miss makes it 3 with 1.
      if (round.grid[held.At()] == symbol_) {
        ++held.total;
        renewed.Append(Json::Object({{"Pos", ToJson(held.At())}}));
      } else {
        --held.remaining;
      }
      round.grid[held.At()] = heldSymbol_;
    }
    if (renewed.Size() > 0) round.AddEvent("StickySymbolUpdate", renewed);
  }

  void OnEnd(Round& round, Random& random) override {
    if (round.tumblesAgain) return;
    Json added = Json::Array();
    for (const Cell cell : round.grid.Find(symbol_)) {
      // Without TurnsInto, a held cell shows the symbol itself and is found here again on each
      // spin; the count keeps it from being added twice. Chance is drawn only for cells that pass.
      if (!Contains(settings_.reels, cell.reel) || std::ranges::count(held_, cell, &Held::At) > 0) continue;
      if (!Happens(round.isFree ? settings_.freeSpinChance : settings_.chance, random)) continue;
      // Starts with all its spins remaining, since the first countdown comes with the next
      // landing.
      held_.push_back({cell.reel, cell.row, settings_.spins, settings_.spins, round.betMultiplier});
      added.Append(Json::Object({{"Pos", ToJson(cell)}}));
    }
    if (added.Size() > 0) round.AddEvent("StickySymbol", Json::Array({added}));
  }

  /// The reply to a symbol's last spin still lists it, without remaining spins.
  void Report(const Round& last, Json& reply) const override {
    // Without a grid there are no cells to compare with the held symbol.
    if (last.grid.IsEmpty()) return;
    Json reels = Json::Array();
    for (int reel = 0; reel < rules_.ReelCount(); ++reel) {
      Json states = Json::Array();
      for (const Held& held : held_) {
        if (held.reel != reel) continue;
        Json state =
            Json::Object({{"Pos", ToJson(held.At())}, {"TotalSpins", held.total}, {"RemainingSpins", held.remaining}});
        // A symbol that has just landed still shows as itself if it turns into another, which
        // OnLanded writes on the next spin.
        if (last.grid[held.At()] != heldSymbol_) state.Set("NextSpinTransformTo", heldSymbol_);
        states.Append(std::move(state));
      }
      // Reels without held symbols get an empty list, so that the position in the list is the
      // reel.
      reels.Append(std::move(states));
    }
    reply.Set("StickySymbolState", Json::Object({{"Values", reels}, {"BetMultiplier", last.betMultiplier}}));
  }

  Json Save() const override { return Write(held_); }
  void Load(const Json& saved) override {
    held_ = saved ? Read<std::vector<Held>>(saved) : std::vector<Held>();
    // Held cells are used as indexes into the grid, so saved ones outside this machine's reels and
    // rows are dropped.
    std::erase_if(held_, [this](const Held& held) {
      return held.reel < 0 || held.reel >= rules_.ReelCount() || held.row < 0 || held.row >= rules_.rows;
    });
  }

 private:
  const SlotRules& rules_;
  const Settings settings_;
  const int symbol_, heldSymbol_;
  std::vector<Held> held_;
};

}  // namespace

std::unique_ptr<Mechanism> MakeStickySymbols(const SlotRules& rules, const Json& settings) {
  return std::make_unique<StickySymbols>(rules, settings);
}

}  // namespace velkor::server
