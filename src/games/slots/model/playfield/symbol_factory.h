#pragma once

#include "base/reflect/inject.h"
#include "framework/source.h"
#include "games/forward.h"
#include "games/slots/model/playfield/symbol.h"

#include <vector>

namespace velkor::slots {

/// Finds the symbols that cover cells, combined ones included.
class SymbolFactory {
 public:
  INJECT(SymbolFactory(const Source<BasicSlotsConfig>& config)) : config_(config) {}

  Symbol GetSymbol(const SlotsPlayfield& playfield, SymbolCoordinate position) const;
  /// One symbol for each cell, except that a combined symbol is listed once.
  std::vector<Symbol> GetSymbols(const SlotsPlayfield& playfield, const std::vector<SymbolCoordinate>& positions) const;
  /// All of them, also those that overlap.
  std::vector<Symbol> GetCombinedSymbols(const SlotsPlayfield& playfield) const;

 private:
  const Source<BasicSlotsConfig>& config_;
};

}  // namespace velkor::slots
