#pragma once

#include "games/slots/model/playfield/winning_combination.h"

#include <functional>
#include <vector>

namespace velkor::slots {

using WinningCombinations = std::vector<WinningCombination>;
/// Is notified of each combination when it is shown alone.
using CombinationShown = std::function<void(const WinningCombination&)>;

/// How far the showing of one type's combinations, one at a time, has come.
struct WinningCombinationCycle {
  int cycle = 0;           // completed passes
  int iteration = 0;       // combinations shown in this pass
  int totalIteration = 0;  // and in all passes

  void Advance(int combinationCount) {
    ++totalIteration;
    if (++iteration < combinationCount) return;
    iteration = 0;
    ++cycle;
  }
};

/// In their order.
WinningCombinations CombinationsOfType(const WinningCombinations& combinations, WinningType type);
/// One symbol for each cell that wins, in order of first appearance.
std::vector<Symbol> DistinctWinningSymbols(const WinningCombinations& combinations);

}  // namespace velkor::slots
