#pragma once

#include "base/containers/ordered_map.h"
#include "base/decimal.h"
#include "base/reflect/fields.h"
#include "server/awards.h"

#include <string>
#include <vector>

namespace velkor::server {

/// content/rules/Levels.json: how fast players advance, and what each level gives.
struct LevelRules {
  /// What completing a level takes and gives.
  struct Level {
    Decimal points, credits, loyalty, premium;
  };

  /// Levels beyond the list go on from its last one, by `step` for each.
  Level At(int level) const;
  Decimal PointsForBet(const Decimal& credits) const { return (credits * pointsPerCredit).Ceiling(); }

  Decimal pointsPerCredit;
  std::vector<Level> levels;  // from level 1
  Level step;
  OrderedMap<std::string, std::vector<AwardItem>> gifts;  // by the level that the player reaches
};
void Describe(Fields& f, LevelRules& r);

}  // namespace velkor::server
