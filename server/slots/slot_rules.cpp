#include "server/slots/slot_rules.h"

#include "base/exceptions.h"
#include "base/reflect/fields.h"

namespace velkor::server {

namespace {

constexpr int kMaximumReels = 30;  // a payline mask has one bit for each

void Require(bool holds, std::string_view message) {
  if (!holds) throw ConfigException(std::string(message));
}

void CheckLines(const SlotRules& rules) {
  Require(rules.payModel != PayModel::Lines || !rules.lines.empty(), "Lines: a machine that pays on lines needs some.");
  for (const std::vector<int>& line : rules.lines) {
    Require(std::ssize(line) == rules.ReelCount() &&
                std::ranges::all_of(line, [&](int row) { return row >= 0 && row < rules.rows; }),
            fmt::format("Lines: [{}] doesn't name one visible row for each reel.", fmt::join(line, ", ")));
  }
}

}  // namespace

static void Describe(Fields& f, SlotRules& r) {
  f("Symbols", r.symbols)("Rows", r.rows)("Padding", r.padding)("CostToPlay", r.costToPlay);
  f("BetMultipliers", r.betMultipliers)("PayModel", r.payModel)("ScatterPays", r.scatterPays)("Lines", r.lines);
  f("Mechanisms", r.mechanisms);
}

SlotRules SlotRules::Parse(const Json& json) {
  auto rules = Read<SlotRules>(json);
  Require(rules.rows > 0 && rules.padding >= 0, "Rows must be positive, and Padding can't be negative.");
  Require(rules.costToPlay > 0, "CostToPlay must be positive.");
  Require(!rules.betMultipliers.empty() && std::ranges::min(rules.betMultipliers) > 0,
          "BetMultipliers must list positive numbers.");

  if (json["Wild"]) rules.wild = rules.SymbolId(json["Wild"].AsText());
  if (json["Scatter"]) rules.scatter = rules.SymbolId(json["Scatter"].AsText());
  rules.pays.resize(rules.symbols.size());
  for (const auto& [name, pays] : json["Pays"].Members()) ReadInto(pays, rules.pays[rules.SymbolId(name)]);
  rules.strips = rules.ParseStrips(json["Strips"]);
  CheckLines(rules);
  return rules;
}

int SlotRules::SymbolId(std::string_view name) const {
  const auto found = std::ranges::find(symbols, name);
  if (found == symbols.end()) throw ConfigException(fmt::format("Symbols doesn't list \"{}\".", name));
  return static_cast<int>(found - symbols.begin());
}

Strips SlotRules::ParseStrips(const Json& json) const {
  Strips parsed;
  for (const Json& names : json.Items()) {
    std::vector<int>& strip = parsed.emplace_back();
    for (const Json& name : names.Items()) strip.push_back(SymbolId(name.AsText()));
    Require(!strip.empty(), "Strips: a strip is empty.");
  }
  Require(!parsed.empty() && parsed.size() <= kMaximumReels && (strips.empty() || parsed.size() == strips.size()),
          "Strips must have one strip for each reel.");
  return parsed;
}

int ValueForCount(const std::vector<int>& table, int count) {
  if (count < 1 || table.empty()) return 0;
  return static_cast<size_t>(count) < table.size() ? table[count - 1] : table.back();
}

}  // namespace velkor::server
