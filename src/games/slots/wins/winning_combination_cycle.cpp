/*
 * Prepares a spin's combinations for display, by filtering them by type or by reducing them to the
 * symbols on distinct cells.
 */
#include "games/slots/wins/winning_combination_cycle.h"

#include <set>

namespace velkor::slots {

WinningCombinations CombinationsOfType(const WinningCombinations& combinations, WinningType type) {
  WinningCombinations found;
  for (const WinningCombination& combination : combinations) {
    if (combination.type == type) found.push_back(combination);
  }
  return found;
}

std::vector<Symbol> DistinctWinningSymbols(const WinningCombinations& combinations) {
  std::vector<Symbol> symbols;
  std::set<SymbolCoordinate> cells;
  for (const WinningCombination& combination : combinations) {
    for (const Symbol& symbol : combination.winningSymbols) {
      // The first position identifies the cell, so a symbol shared by two lines is kept once, from
      // the earlier line. `positions` must not be empty.
      if (cells.insert(symbol.positions.front()).second) symbols.push_back(symbol);
    }
  }
  return symbols;
}

}  // namespace velkor::slots
