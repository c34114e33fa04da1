#pragma once

#include "base/decimal.h"
#include "config/asset_data.h"
#include "games/slots/model/cells.h"

#include <optional>
#include <string>
#include <vector>

namespace velkor::slots {

struct SymbolConfig {
  std::optional<config::AssetData> prefab;  // required
  bool showHighlightBox = false, showHighlightEffect = false;
  std::string highlightBoxEffectId;
  std::optional<std::vector<int>> reels;  // those that can show it; absent means all
};
void Describe(Fields& f, SymbolConfig& c);

/// A symbol that covers several rows of one reel.
struct TallSymbolConfig {
  std::string id;
  std::vector<std::string> symbols;  // its parts, from the top
  int mainIndex = 0;                 // the part that stands for the whole
  std::vector<std::string> partialTallSymbolReplacements;
};
void Describe(Fields& f, TallSymbolConfig& c);

struct CombinableSymbolConfig {
  std::string symbol;
  SymbolCoordinate position;  // an offset within the combined symbol
};
void Describe(Fields& f, CombinableSymbolConfig& c);

/// An arrangement of ordinary symbols that counts as one.
struct CombinedSymbolConfig {
  std::string combinedSymbolId;
  std::vector<CombinableSymbolConfig> combinableSymbols;
};
void Describe(Fields& f, CombinedSymbolConfig& c);

struct SymbolMapCounterState {
  std::string counterId;
  std::vector<Decimal> values;
};
void Describe(Fields& f, SymbolMapCounterState& c);

struct SymbolMapCondition {
  std::vector<SymbolMapCounterState> counterStates;
};
void Describe(Fields& f, SymbolMapCondition& c);

struct ModeMap {
  std::optional<std::vector<int>> qualifyingBetTiers;  // bet indices; absent means all
  std::string mode;
  std::string map;  // the symbol that is shown instead
  std::optional<SymbolMapCondition> condition;
};
void Describe(Fields& f, ModeMap& c);

/// Shows other symbols in place of these, by mode, bet and counters. The first entry that applies counts.
struct SymbolMapping {
  std::vector<std::string> idGroup;
  std::vector<ModeMap> modes;
};
void Describe(Fields& f, SymbolMapping& c);

struct SymbolGroupBindingConfig {
  std::string group;
  std::vector<std::string> symbols;
};
void Describe(Fields& f, SymbolGroupBindingConfig& c);

struct SymbolRefillOriginConfig {
  SymbolCoordinate position;
  SymbolVector refillDirection;  // towards where the new symbol comes from
};
void Describe(Fields& f, SymbolRefillOriginConfig& c);

struct SymbolInteractionsConfig {
  std::string originKey, destinationKey;
};
void Describe(Fields& f, SymbolInteractionsConfig& c);

}  // namespace velkor::slots
