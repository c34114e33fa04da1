#include "base/exceptions.h"
#include "base/random.h"
#include "base/reflect/fields.h"
#include "server/slots/mechanism.h"

namespace velkor::server {

namespace {

Json SymbolEvent(Cell cell, std::string_view key) { return Json::Object({{"Pos", ToJson(cell)}, {"Key", key}}); }

/// Changes the cell, and describes it with the symbol that it had.
Json Substitute(Grid& grid, Cell cell, int symbol, std::string_view key) {
  return SymbolEvent(cell, key).Set("Orig", std::exchange(grid[cell], symbol));
}

/// Clients land the reels on what the first event of a spin replaced, so that event lists the cells of a later one too,
/// as a group without interactions. It can only be one of `RandomWilds`.
void AddLaterEvent(Round& round, std::string_view type, const Json& value, const Json& groups) {
  if (!round.isTumble && !round.events.empty()) {
    Json all = round.events.front()["Value"];
    for (const Json& group : groups.Items()) all.Append(group);
    round.events.front().Set("Value", all);
  }
  round.AddEvent(type, value);
}

/// A tumble names its refills itself.
bool MaySubstitute(const Round& round) {
  return round.isTumble || round.events.empty() || round.events.front()["Type"].AsText() == "RandomSymbol";
}

std::vector<int> ReadSymbols(const SlotRules& rules, const Json& names) {
  std::vector<int> symbols;
  for (const Json& name : names.Items()) symbols.push_back(rules.SymbolId(name.AsText()));
  return symbols;
}

/// All mystery symbols become the same symbol.
class MysterySymbol final : public Mechanism {
 public:
  MysterySymbol(const SlotRules& rules, const Json& settings)
      : symbol_(rules.SymbolId(settings["Symbol"].AsText())), choices_(ReadSymbols(rules, settings["Becomes"])) {
    if (choices_.empty()) throw ConfigException("MysterySymbol: Becomes must list symbols.");
  }

  void OnLanded(Round& round, Random& random) override {
    const std::vector<Cell> cells = round.grid.Find(symbol_);
    if (cells.empty() || !MaySubstitute(round)) return;
    const int revealed = random.Pick(choices_);
    Json events = Json::Array();
    for (const Cell cell : cells) events.Append(Substitute(round.grid, cell, revealed, "Mystery"));
    AddLaterEvent(round, "TransformSymbol", events, Json::Array({events}));
  }

 private:
  const int symbol_;
  const std::vector<int> choices_;
};

/// Turns some paying symbols wild: by chance, or for each source symbol, which turns wild too.
class RandomWilds final : public Mechanism {
 public:
  RandomWilds(const SlotRules& rules, const Json& settings)
      : rules_(rules), counts_(Read<std::vector<int>>(settings["Counts"])) {
    if (settings["Source"]) source_ = rules.SymbolId(settings["Source"].AsText());
    if (settings["Chance"]) ReadInto(settings["Chance"], chance_);
    if (rules.wild == SlotRules::kNoSymbol || counts_.empty())
      throw ConfigException("RandomWilds needs a Wild and Counts.");
  }

  void OnLanded(Round& round, Random& random) override {
    if (!round.isTumble && !round.events.empty()) return;
    Json groups = Json::Array();
    for (const Cell source : round.grid.Find(source_))
      groups.Append(AddWilds(Json::Array({Substitute(round.grid, source, rules_.wild, "Source")}), round.grid, random));
    if (!round.isTumble && chance_ > 0 && Happens(chance_, random))
      groups.Append(AddWilds(Json::Array(), round.grid, random));
    if (groups.Size() > 0) round.AddEvent("RandomSymbol", groups);
  }

 private:
  Json AddWilds(Json group, Grid& grid, Random& random) const {
    std::vector<Cell> cells;
    for (int reel = 0; reel < rules_.ReelCount(); ++reel) {
      for (int row = 0; row < rules_.rows; ++row) {
        if (const int symbol = grid[{reel, row}]; symbol != rules_.wild && !rules_.pays[symbol].empty())
          cells.push_back({reel, row});
      }
    }
    for (int count = random.Pick(counts_); count > 0 && !cells.empty(); --count) {
      const Cell cell = random.Pick(cells);
      std::erase(cells, cell);
      group.Append(Substitute(grid, cell, rules_.wild, "Wild"));
    }
    return group;
  }

  const SlotRules& rules_;
  const std::vector<int> counts_;
  int source_ = SlotRules::kNoSymbol;
  double chance_ = 0;
};

/// A symbol at both ends of a row fills the cells between them.
class ConnectSymbols final : public Mechanism {
 public:
  ConnectSymbols(const SlotRules& rules, const Json& settings)
      : rules_(rules), symbol_(rules.SymbolId(settings["Symbol"].AsText())) {}

  void OnLanded(Round& round, Random&) override {
    if (!MaySubstitute(round)) return;
    Json groups = Json::Array();
    for (int row = 0; row < rules_.rows; ++row) {
      const Cell first{0, row}, last{rules_.ReelCount() - 1, row};
      if (round.grid[first] != symbol_ || round.grid[last] != symbol_) continue;
      Json group = Json::Array({SymbolEvent(first, "Trigger")});
      for (Cell cell{1, row}; cell.reel < last.reel; ++cell.reel) {
        if (const int shown = round.grid[cell]; shown != symbol_ && shown != rules_.wild)
          group.Append(Substitute(round.grid, cell, symbol_, "Connected"));
      }
      if (group.Size() == 1) continue;
      group.Append(SymbolEvent(last, "Trigger"));
      groups.Append(std::move(group));
    }
    if (groups.Size() > 0) AddLaterEvent(round, "ConnectSymbol", groups, groups);
  }

 private:
  const SlotRules& rules_;
  const int symbol_;
};

}  // namespace

std::unique_ptr<Mechanism> MakeMysterySymbol(const SlotRules& rules, const Json& settings) {
  return std::make_unique<MysterySymbol>(rules, settings);
}

std::unique_ptr<Mechanism> MakeRandomWilds(const SlotRules& rules, const Json& settings) {
  return std::make_unique<RandomWilds>(rules, settings);
}

std::unique_ptr<Mechanism> MakeConnectSymbols(const SlotRules& rules, const Json& settings) {
  return std::make_unique<ConnectSymbols>(rules, settings);
}

}  // namespace velkor::server
