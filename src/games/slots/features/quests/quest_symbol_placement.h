#pragma once

#include "base/random.h"
#include "games/core/spins/spin_event.h"

#include <algorithm>
#include <optional>
#include <utility>
#include <vector>

namespace velkor::slots {

/// Finds cells for the quest symbols of one spin that the server has given none.
class QuestSymbolPlacement {
 public:
  QuestSymbolPlacement(std::vector<games::SymbolCoordinate> cells, Random& random)
      : all_(cells), free_(std::move(cells)), random_(random) {}

  void MarkUsed(games::SymbolCoordinate cell) { std::erase(free_, cell); }
  /// A free one while there is one; nothing when there are no cells at all.
  std::optional<games::SymbolCoordinate> TakeRandom() {
    const auto& cells = free_.empty() ? all_ : free_;
    if (cells.empty()) return std::nullopt;
    const games::SymbolCoordinate cell = random_.Pick(cells);
    MarkUsed(cell);
    return cell;
  }

 private:
  std::vector<games::SymbolCoordinate> all_, free_;
  Random& random_;
};

}  // namespace velkor::slots
