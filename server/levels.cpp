#include "server/levels.h"

#include <cmath>

namespace velkor::server {

static void Describe(Fields& f, LevelRules::Level& l) {
  f("Bet", l.bet)("Points", l.points)("Credits", l.credits)("Loyalty", l.loyalty)("Premium", l.premium);
}

static void Describe(Fields& f, LevelRules::BetTier& t) { f("Multiplier", t.multiplier)("Level", t.level); }

void Describe(Fields& f, LevelRules& r) {
  f("PointsPerCredit", r.pointsPerCredit)("BetTiers", r.betTiers)("Levels", r.levels)("Growth", r.growth)(
      "GrownLevel", r.grownLevel)("Gifts", r.gifts);
}

std::vector<Decimal> LevelRules::BetMultipliersAt(int level) const {
  std::vector<Decimal> multipliers;
  for (const BetTier& tier : betTiers) {
    if (tier.level <= level) multipliers.push_back(tier.multiplier);
  }
  return multipliers;
}

LevelRules::Level LevelRules::At(int level) const {
  if (levels.empty()) return {1, 1, 0, 0, 0};
  const int listed = std::clamp(level, 1, static_cast<int>(levels.size()));
  const int beyond = std::min(level, grownLevel) - listed;
  Level result = levels[listed - 1];
  if (beyond <= 0) return result;
  const Decimal factor = Decimal::FromDouble(std::pow(growth, beyond));
  for (Decimal* amount : {&result.bet, &result.points, &result.credits}) *amount = ToRoundFigure(*amount * factor);
  return result;
}

Decimal ToRoundFigure(const Decimal& amount) {
  Decimal unit = 1;
  while (amount >= unit * 100) unit *= 10;
  return (amount / unit).Round() * unit;
}

}  // namespace velkor::server
