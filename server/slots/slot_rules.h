#pragma once

#include "base/containers/ordered_map.h"
#include "base/decimal.h"
#include "base/json/json.h"
#include "base/reflect/enum_names.h"
#include "server/slots/forced_outcome.h"

#include <string>
#include <string_view>
#include <vector>

namespace velkor::server {

enum class PayModel {
  Lines,     // along configured lines, from the first reel
  Ways,      // any row of consecutive reels, from the first reel
  Adjacent,  // groups of cells that touch side by side
};
ENUM_NAMES(PayModel, Lines, Ways, Adjacent)
/// Of the bets of such a machine in the document "BettingTiers".
std::string_view BetKey(PayModel model);

/// Symbol ids for each reel.
using Strips = std::vector<std::vector<int>>;
/// The same as files have them.
using NamedStrips = std::vector<std::vector<std::string>>;

/// A file of content/rules/Slots/, validated, with symbol names turned into ids. README.md describes its keys.
struct SlotRules {
  static constexpr int kNoSymbol = -1;

  /// Throws a `JsonError` with the place of the first mistake, also of one in a mechanism's settings.
  static SlotRules Parse(const Json& json);

  int ReelCount() const { return static_cast<int>(strips.size()); }
  /// Throws a `JsonError` at that key for a name that isn't among the symbols.
  int SymbolId(std::string_view name, std::string_view key) const;
  /// The same for what `symbol` turns into, which can't be itself.
  int OtherSymbolId(int symbol, std::string_view name, std::string_view key) const;
  /// Throws a `JsonError` at that key unless it lists some reels of this machine.
  void RequireReels(const std::vector<int>& reels, std::string_view key) const;
  /// For mechanisms with "Strips" of their own.
  Strips ParseStrips(const NamedStrips& names) const;

  std::vector<std::string> symbols;
  int wild = kNoSymbol;     // substitutes for all but the scatter
  int scatter = kNoSymbol;  // pays anywhere
  int rows = 0;
  int padding = 0;  // symbols that clients get above and below the rows
  int costToPlay = 0;
  std::vector<Decimal> betMultipliers;

  PayModel payModel = PayModel::Lines;
  std::vector<std::vector<int>> pays;   // by symbol id, for 1, 2, 3… of a kind, times the bet multiplier
  std::vector<int> scatterPays;         // for 1, 2, 3… scatters, times the total bet
  std::vector<std::vector<int>> lines;  // the row on each reel
  Strips strips;
  OrderedMap<std::string, Json> mechanisms;  // the settings of each, by name
  ForcedOutcomes outcomes;                   // besides those of all machines
  std::vector<std::string> firstSpins;       // the outcomes of a new player's first spins
};

/// The entry for `count` in a table that starts at 1. Larger counts get the last entry.
int ValueForCount(const std::vector<int>& table, int count);

}  // namespace velkor::server
