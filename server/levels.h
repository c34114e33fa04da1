#pragma once

#include "base/containers/ordered_map.h"
#include "base/decimal.h"
#include "base/reflect/fields.h"
#include "server/awards.h"

#include <algorithm>
#include <string>
#include <vector>

namespace velkor::server {

/// content/rules/Levels.json: how fast players advance, and what each level gives.
struct LevelRules {
  struct Level {
    Decimal bet;                                // the usual one, in which most prizes are measured
    Decimal points, credits, loyalty, premium;  // what completing the level takes and gives
  };

  /// A bet multiplier of the slots, and the level from which on players can choose it. The document "FeaturesUnlock"
  /// names the same levels.
  struct BetTier {
    Decimal multiplier;
    int level = 1;
  };

  /// How much more each level up to `level` takes and gives than the one before it.
  struct Growth {
    int level = 1;
    double bet = 1, points = 1;  // credits grow with the bet
  };

  /// What a player who comes every day reaches in three months, so that nothing should wait for a later one.
  static constexpr int kHighest = 150;

  /// Adds the levels beyond the list, up to that of the last growth.
  static LevelRules Parse(const Json& json);

  /// The multipliers that can be chosen at the level, the lowest first.
  std::vector<Decimal> BetMultipliersAt(int level) const;
  const Level& At(int level) const { return levels[std::clamp(level, 1, static_cast<int>(levels.size())) - 1]; }
  Decimal PointsForBet(const Decimal& credits) const { return (credits * pointsPerCredit).Ceiling(); }

  Decimal firstCredits = 1'000'000, firstPremium = 20;  // what a new player has
  Decimal pointsPerCredit;
  std::vector<BetTier> betTiers;
  std::vector<Level> levels{{1, 1, 0, 0, 0}};             // from level 1
  std::vector<Growth> growth;                             // after the last one everything stays the same
  OrderedMap<std::string, std::vector<AwardItem>> gifts;  // by the level that the player reaches
};
void Describe(Fields& f, LevelRules& r);

/// Two digits followed by zeros, as people like prizes.
Decimal ToRoundFigure(const Decimal& amount);

}  // namespace velkor::server
