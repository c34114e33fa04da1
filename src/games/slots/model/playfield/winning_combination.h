#pragma once

#include "base/decimal.h"
#include "games/slots/model/playfield/symbol.h"

#include <string>
#include <vector>

namespace velkor::slots {

enum class WinningType { Default, Scatter };

struct WinningCombination {
  std::string id;  // the payline's number from 1, the first symbol of a ways win, or "Scatter"
  std::vector<Symbol> winningSymbols;
  Decimal win;
  int multiplier = 1;  // at least 1
  WinningType type = WinningType::Default;
};

/// What a result has won.
struct SlotsWin {
  std::vector<WinningCombination> winningCombinations;  // those of scatters come last
  Decimal totalWinnings;                                // scatters included
  Decimal scatterTotalWinnings;

  Decimal PaylineTotalWinnings() const { return totalWinnings - scatterTotalWinnings; }
};

}  // namespace velkor::slots
