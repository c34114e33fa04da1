#pragma once

#include "server/slots/grid.h"

#include <cstdint>
#include <optional>
#include <vector>

namespace velkor::server {

/// Amounts inside the engine are whole multiples of the bet multiplier.
using Pay = int64_t;

struct Win {
  std::vector<Cell> cells;
  Pay pay = 0;
  int multiplier = 1;  // its own, which the pay includes
  int line = 0;        // for `PayModel::Lines`
};

/// The wins of the rules' pay model.
std::vector<Win> FindWins(const SlotRules& rules, const Grid& grid);
std::optional<Win> FindScatterWin(const SlotRules& rules, const Grid& grid);

/// As replies list ways, adjacent and tumble wins.
Json ToWaysWins(const std::vector<Win>& wins, const Decimal& betMultiplier);

}  // namespace velkor::server
