/*
 * Replaces symbols after the reels have landed and before the round ends, in three ways: mystery
 * symbols that reveal one symbol, paying symbols that turn wild, and rows filled between two equal
 * ends. Each OnLanded picks its cells, passes them to `round.Substitute` and collects the entries
 * it returns into one event, which is left out if there are none. The mystery and connecting
 * symbols first ask `round.MaySubstitute`, while random wilds have a condition of their own.
 */
#include "base/random.h"
#include "base/reflect/field_rules.h"
#include "server/slots/mechanism.h"

namespace velkor::server {

namespace {

struct MysterySettings {
  std::string symbol;
  std::vector<std::string> becomes;
};
void Describe(Fields& f, MysterySettings& s) { f("Symbol", s.symbol)("Becomes", s.becomes); }

struct RandomWildSettings {
  std::string source;
  std::vector<int> counts;
  double chance = 0;
};
void Describe(Fields& f, RandomWildSettings& s) {
  f("Source", s.source)("Counts", s.counts, Positive);
  f("Chance", s.chance, Share);
}

struct ConnectSettings {
  std::string symbol;
};
void Describe(Fields& f, ConnectSettings& s) { f("Symbol", s.symbol); }

/// All mystery symbols become the same symbol.
class MysterySymbol final : public Mechanism {
 public:
  MysterySymbol(const SlotRules& rules, const MysterySettings& settings)
      : symbol_(rules.SymbolId(settings.symbol, "Symbol")) {
    for (const std::string& name : settings.becomes) choices_.push_back(rules.OtherSymbolId(symbol_, name, "Becomes"));
    // The reveal picks from this list, so it needs at least one entry.
    if (choices_.empty()) throw JsonError("must list symbols", "Becomes");
  }

  void OnLanded(Round& round, Random& random) override {
    const std::vector<Cell> cells = round.grid.Find(symbol_);
    if (cells.empty() || !round.MaySubstitute()) return;
    // Drawn once, outside the loop, so that all cells reveal the same symbol, and only when there
    // is something to reveal.
    const int revealed = random.Pick(choices_);
    Json events = Json::Array();
    for (const Cell cell : cells) events.Append(round.Substitute(cell, revealed, CellKey::Mystery));
    round.AddSubstitutions("TransformSymbol", events, Json::Array({events}));
  }

 private:
  const int symbol_;
  std::vector<int> choices_;
};

/// Turns some paying symbols wild: by chance, or for each source symbol, which turns wild too.
class RandomWilds final : public Mechanism {
 public:
  RandomWilds(const SlotRules& rules, const RandomWildSettings& settings)
      : rules_(rules),
        counts_(settings.counts),
        source_(settings.source.empty() ? SlotRules::kNoSymbol
                                        : rules.OtherSymbolId(rules.wild, settings.source, "Source")),
        chance_(settings.chance) {
    // The wild is what every chosen cell turns into, and AddWilds picks from the counts each time.
    if (rules.wild == SlotRules::kNoSymbol || counts_.empty())
      throw JsonError("needs Counts, and a Wild of the machine");
  }

  void OnLanded(Round& round, Random& random) override {
    // On the first landing of a spin, an event that is already there keeps this mechanism out, so
    // it matters which mechanisms have run before. Tumbles are exempt.
    if (!round.isTumble && !round.events.empty()) return;
    Json groups = Json::Array();
    // Each source makes a group of its own, led by its own change to wild, and draws its own
    // count. This also works on tumbles, unlike the chance below, which is tried once for a spin.
    for (const Cell source : round.grid.Find(source_))
      groups.Append(AddWilds(Json::Array({round.Substitute(source, rules_.wild, CellKey::Source)}), round, random));
    if (!round.isTumble && chance_ > 0 && Happens(chance_, random))
      groups.Append(AddWilds(Json::Array(), round, random));
    if (groups.Size() > 0) round.AddEvent("RandomSymbol", groups);
  }

 private:
  // Appends the new wilds to the group it is given, which holds the source's entry or is empty.
  Json AddWilds(Json group, Round& round, Random& random) const {
    std::vector<Cell> cells;
    for (int reel = 0; reel < rules_.ReelCount(); ++reel) {
      for (int row = 0; row < rules_.rows; ++row) {
        // Symbols without pays are left alone, as are cells that are already wild.
        if (const int symbol = round.grid[{reel, row}]; symbol != rules_.wild && !rules_.pays[symbol].empty())
          cells.push_back({reel, row});
      }
    }
    // Picks without repeating a cell, as each pick leaves the list. If the count is 5 and only 3
    // cells qualify, it stops after 3.
    for (int count = random.Pick(counts_); count > 0 && !cells.empty(); --count) {
      const Cell cell = random.Pick(cells);
      std::erase(cells, cell);
      group.Append(round.Substitute(cell, rules_.wild, CellKey::Wild));
    }
    return group;
  }

  const SlotRules& rules_;
  const std::vector<int> counts_;
  const int source_;
  const double chance_;
};

// Entry for an end of a connected row, which keeps its symbol and is only named as the cause.
Json Trigger(Cell cell) { return Json::Object({{"Pos", ToJson(cell)}, {"Key", EnumName(CellKey::Trigger)}}); }

/// A symbol at both ends of a row fills the cells between them.
class ConnectSymbols final : public Mechanism {
 public:
  ConnectSymbols(const SlotRules& rules, const ConnectSettings& settings)
      : rules_(rules), symbol_(rules.SymbolId(settings.symbol, "Symbol")) {}

  void OnLanded(Round& round, Random&) override {
    if (!round.MaySubstitute()) return;
    Json groups = Json::Array();
    for (int row = 0; row < rules_.rows; ++row) {
      // Only the outermost reels count as ends: with 5 reels these are 0 and 4, and cells 1 to 3
      // are filled.
      const Cell first{0, row}, last{rules_.ReelCount() - 1, row};
      if (round.grid[first] != symbol_ || round.grid[last] != symbol_) continue;
      Json group = Json::Array({Trigger(first)});
      for (Cell cell{1, row}; cell.reel < last.reel; ++cell.reel) {
        // Wilds between the ends stay wild.
        if (const int shown = round.grid[cell]; shown != symbol_ && shown != rules_.wild)
          group.Append(round.Substitute(cell, symbol_, CellKey::Connected));
      }
      // A group with nothing but the first end has filled no cell, so the row isn't reported. With
      // 5 reels, a row of symbol, other, wild, symbol, symbol changes only reel 1 and gives three
      // entries: end, cell, end.
      if (group.Size() == 1) continue;
      group.Append(Trigger(last));
      groups.Append(std::move(group));
    }
    if (groups.Size() > 0) round.AddSubstitutions("ConnectSymbol", groups, groups);
  }

 private:
  const SlotRules& rules_;
  const int symbol_;
};

}  // namespace

std::unique_ptr<Mechanism> MakeMysterySymbol(const SlotRules& rules, const Json& settings) {
  return std::make_unique<MysterySymbol>(rules, Read<MysterySettings>(settings));
}

std::unique_ptr<Mechanism> MakeRandomWilds(const SlotRules& rules, const Json& settings) {
  return std::make_unique<RandomWilds>(rules, Read<RandomWildSettings>(settings));
}

std::unique_ptr<Mechanism> MakeConnectSymbols(const SlotRules& rules, const Json& settings) {
  return std::make_unique<ConnectSymbols>(rules, Read<ConnectSettings>(settings));
}

}  // namespace velkor::server
