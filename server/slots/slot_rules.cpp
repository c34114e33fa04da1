/*
 * Turns a rules file into a validated `SlotRules`. `Parse` reads the file with symbols by name,
 * replaces the names with ids, and then checks the lines, the mechanisms' settings and the
 * mechanisms' order. The steps build on each other: ids need the symbol list, and lines and
 * mechanisms need the parsed strips. Mistakes are thrown as a `JsonError` with the key at fault.
 * The lookups at the end also serve mechanisms and the search for wins.
 */
#include "server/slots/slot_rules.h"

#include "base/containers/collections.h"
#include "base/reflect/field_rules.h"
#include "base/reflect/record_check.h"
#include "base/text/nearest_name.h"
#include "server/slots/mechanism.h"

namespace velkor::server {

namespace {

// With 30 reels the highest bit is 29, which an `int` holds without touching its sign.
constexpr int kMaximumReels = 30;  // a payline mask has one bit for each
constexpr int kMaximumRows = 100;  // also of the padding

/// What a file has, with the symbols by name.
struct NamedRules : SlotRules {
  std::string wildName, scatterName;
  OrderedMap<std::string, std::vector<int>> paysByName;
  NamedStrips stripNames;
};
// The keys for wild, scatter, pays and strips fill the name fields of `NamedRules`. The id fields
// of the same meaning in `SlotRules` stay at their defaults until `Parse` sets them.
void Describe(Fields& f, NamedRules& r) {
  f("Symbols", r.symbols, Distinct & Defines<"symbol">)("Wild", r.wildName)("Scatter", r.scatterName)("Rows", r.rows)(
      "Padding", r.padding);
  f("CostToPlay", r.costToPlay)("BetMultipliers", r.betMultipliers, Rising)("PayModel", r.payModel)(
      "Pays", r.paysByName, NotNegative & NeverFalling);
  f("ScatterPays", r.scatterPays, NotNegative & NeverFalling)("Lines", r.lines, Distinct)("Strips", r.stripNames)(
      "Mechanisms", r.mechanisms);
  f("Outcomes", r.outcomes)("FirstSpins", r.firstSpins);
}

// Callers build the message even when the rule holds, so its arguments must be valid in both
// cases.
void Require(bool holds, std::string_view key, std::string_view message) {
  if (!holds) throw JsonError(std::string(message), std::string(key));
}

void CheckLines(const SlotRules& rules) {
  Require(rules.payModel != PayModel::Lines || !rules.lines.empty(), "Lines",
          "a machine that pays on lines needs some");
  const auto hasOtherSize = [&](const auto& line) { return std::ssize(line) != rules.ReelCount(); };
  // When no line fits the number of strips, the error points at the strips instead of the first
  // line. This is a plain `if` because the message reads `lines[0]`, which needs a line to exist.
  if (!rules.lines.empty() && std::ranges::all_of(rules.lines, hasOtherSize)) {
    throw JsonError(fmt::format("there are {} strips, but lines of {} reels", rules.ReelCount(), rules.lines[0].size()),
                    "Strips");
  }
  // Lines are checked under every pay model, even where they don't pay. The size is tested before
  // the rows, and the index in the error comes from the line's address within the vector.
  for (const std::vector<int>& line : rules.lines) {
    Require(!hasOtherSize(line) && std::ranges::all_of(line, [&](int row) { return row >= 0 && row < rules.rows; }),
            fmt::format("Lines[{}]", &line - rules.lines.data()),
            fmt::format("[{}] doesn't name one visible row for each reel", fmt::join(line, ", ")));
  }
}

/// README.md has the reasons.
void CheckOrderOfMechanisms(const SlotRules& rules) {
  static const std::vector<std::vector<std::string_view>> kOrders[] = {
      {{"Tumble"},
       {"Nudge"},
       {"StickySymbols"},
       {"ExpandingWilds", "OverlayReel", "RandomWilds"},
       {"MysterySymbol", "ConnectSymbols"}},
      {{"WildMultipliers", "ScatterMultiplier"}, {"FreeSpins"}, {"Accumulator"}},
  };
  // The two orders are independent of each other. Within one, `reached` only moves forward, and
  // mechanisms of the same step may come in any order. If Nudge is listed before Tumble, `reached`
  // is at step 1 when Tumble turns up at step 0, so the error at Tumble says that it must come
  // before Nudge.
  for (const auto& order : kOrders) {
    auto reached = order.begin();
    std::string_view last;
    for (const auto& [name, settings] : rules.mechanisms) {
      const auto step = std::ranges::find_if(order, [&](const auto& names) { return Contains(names, name); });
      // A mechanism that this order doesn't name may stand anywhere.
      if (step == order.end()) continue;
      Require(step >= reached, JoinJsonPath("Mechanisms", name), fmt::format("must come before {}", last));
      reached = step;
      last = name;
    }
  }
}

/// Each reads its own settings, and does so again for each player's machine.
void CheckMechanisms(const SlotRules& rules) {
  // Fetched before the loop creates checks of its own, each of which is then added to this one
  // under its mechanism's place.
  RecordCheck* outer = RecordCheck::Current();
  for (const auto& [name, settings] : rules.mechanisms) {
    const std::string place = JoinJsonPath("Mechanisms", name);
    RecordCheck check;
    try {
      // Built only for the errors that its construction throws, then discarded. Mechanisms look up
      // symbols and reels while being built, so `rules` must have both by now.
      MakeMechanism(name, rules, settings);
    } catch (const JsonError& error) {
      throw error.Within(place);
    }
    if (outer) outer->Add(place, check);
  }
}

}  // namespace

// Indexed by the enum's value, so the keys must stay in the order of `PayModel`.
std::string_view BetKey(PayModel model) {
  constexpr std::string_view kKeys[] = {"LineBetCredits", "WaysBetMultiplier", "AdjacentBetMultiplier"};
  return kKeys[static_cast<size_t>(model)];
}

SlotRules SlotRules::Parse(const Json& json) {
  auto file = Read<NamedRules>(json);
  // Refers to the base part of `file`, so what is set here lands there. The return moves out that
  // part and leaves the names behind.
  SlotRules& rules = file;
  const auto isWithin = [](int rows, int least) { return rows >= least && rows <= kMaximumRows; };
  Require(isWithin(rules.rows, 1), "Rows", fmt::format("must be 1 to {}", kMaximumRows));
  Require(isWithin(rules.padding, 0), "Padding", fmt::format("must be 0 to {}", kMaximumRows));
  Require(rules.costToPlay > 0, "CostToPlay", "must be positive");
  Require(!rules.betMultipliers.empty() && std::ranges::min(rules.betMultipliers) > 0, "BetMultipliers",
          "must list positive numbers");

  // Wild and scatter are optional; without a name they stay `kNoSymbol`.
  if (!file.wildName.empty()) rules.wild = rules.SymbolId(file.wildName, "Wild");
  if (!file.scatterName.empty()) rules.scatter = rules.SymbolId(file.scatterName, "Scatter");
  // The first condition is needed because a machine with neither has `kNoSymbol` for both, which
  // would count as equal.
  Require(rules.wild == kNoSymbol || rules.wild != rules.scatter, "Scatter", "can't be the Wild, too");
  // One entry for each symbol makes any symbol id a valid index. Symbols without pays keep an
  // empty table, which `ValueForCount` reads as 0.
  rules.pays.resize(rules.symbols.size());
  for (auto& [name, pays] : file.paysByName) rules.pays[rules.SymbolId(name, "Pays")] = std::move(pays);
  rules.strips = rules.ParseStrips(file.stripNames);
  CheckLines(rules);
  CheckMechanisms(rules);
  CheckOrderOfMechanisms(rules);
  return std::move(rules);
}

int SlotRules::SymbolId(std::string_view name, std::string_view key) const {
  const auto found = std::ranges::find(symbols, name);
  if (found != symbols.end()) return static_cast<int>(found - symbols.begin());
  throw JsonError(
      fmt::format("Symbols doesn't list \"{}\"{}", name, SuggestName(name, {symbols.begin(), symbols.end()})),
      std::string(key));
}

int SlotRules::OtherSymbolId(int symbol, std::string_view name, std::string_view key) const {
  const int other = SymbolId(name, key);
  Require(other != symbol, key, fmt::format("\"{}\" can't turn into itself", name));
  return other;
}

void SlotRules::RequireReels(const std::vector<int>& reels, std::string_view key) const {
  const auto isReel = [this](int reel) { return reel >= 0 && reel < ReelCount(); };
  if (!reels.empty() && std::ranges::all_of(reels, isReel)) return;
  throw JsonError(fmt::format("must list reels of the machine, from 0 to {}", ReelCount() - 1), std::string(key));
}

Strips SlotRules::ParseStrips(const NamedStrips& names) const {
  // While `Parse` reads the machine's own strips, `strips` is still empty and the file sets the
  // number of reels. Later calls, from mechanisms, must match that number.
  const size_t reels = strips.empty() ? names.size() : strips.size();
  Require(reels > 0 && reels <= kMaximumReels && names.size() == reels, "Strips", "must have one strip for each reel");
  Strips parsed(reels);
  for (size_t reel = 0; reel < reels; ++reel) {
    const std::string place = fmt::format("Strips[{}]", reel);
    Require(!names[reel].empty(), place, "is empty");
    for (const std::string& name : names[reel]) parsed[reel].push_back(SymbolId(name, place));
  }
  return parsed;
}

// With {0, 0, 5}, count 2 gives 0, while 3 and 7 both give 5. Counts below 1 give 0, which also
// keeps `count - 1` from being a negative index.
int ValueForCount(const std::vector<int>& table, int count) {
  if (count < 1 || table.empty()) return 0;
  return static_cast<size_t>(count) < table.size() ? table[count - 1] : table.back();
}

}  // namespace velkor::server
