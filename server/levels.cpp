/*
 * Reads and checks the rules of advancement, and extends the listed levels by compound growth.
 * `Parse` takes the growth entries in rising order of level, each continuing where the one before
 * it stopped.
 */
#include "server/levels.h"

#include "base/reflect/field_rules.h"

#include <cmath>

namespace velkor::server {

static void Describe(Fields& f, LevelRules::Level& l) {
  f("Bet", l.bet, Positive)("Points", l.points, Positive)("Credits", l.credits, NotNegative);
  f("Loyalty", l.loyalty, NotNegative)("Premium", l.premium, NotNegative);
}

static void Describe(Fields& f, LevelRules::BetTier& t) {
  f("Multiplier", t.multiplier, Positive)("Level", t.level, Positive);
}

static void Describe(Fields& f, LevelRules::Growth& g) {
  f("Level", g.level, Positive)("Bet", g.bet, AtLeast<1>)("Points", g.points, AtLeast<1>);
}

void Describe(Fields& f, LevelRules& r) {
  f("FirstCredits", r.firstCredits, NotNegative)("FirstPremium", r.firstPremium, NotNegative);
  f("PointsPerCredit", r.pointsPerCredit, Positive);
  f("BetTiers", r.betTiers, RisingBy<"Multiplier"> & NeverFallingBy<"Level">);
  f("Levels", r.levels, NeverFallingBy<"Bet"> & NeverFallingBy<"Points"> & NeverFallingBy<"Credits">);
  f("Growth", r.growth, RisingBy<"Level">)("Gifts", r.gifts, Awards);
}

LevelRules LevelRules::Parse(const Json& json) {
  auto rules = Read<LevelRules>(json);
  // An empty list falls back to the default level 1, so that there is a last level to grow from.
  if (rules.levels.empty()) rules.levels = LevelRules().levels;
  // A copy, because adding levels can move the vector's elements.
  const Level last = rules.levels.back();
  double bet = 1, points = 1;
  for (const Growth& growth : rules.growth) {
    while (std::ssize(rules.levels) < growth.level) {
      // The factor accumulates and applies to the last listed level, so rounding errors don't add
      // up: a growth of 1.1 gives 1.1, then 1.21 times its bet.
      const Decimal betFactor = Decimal::FromDouble(bet *= growth.bet);
      Level& next = rules.levels.emplace_back(last);
      next.bet = ToRoundFigure(last.bet * betFactor);
      next.credits = ToRoundFigure(last.credits * betFactor);
      next.points = ToRoundFigure(last.points * Decimal::FromDouble(points *= growth.points));
    }
  }
  return rules;
}

std::vector<Decimal> LevelRules::BetMultipliersAt(int level) const {
  std::vector<Decimal> multipliers;
  for (const BetTier& tier : betTiers) {
    if (tier.level <= level) multipliers.push_back(tier.multiplier);
  }
  return multipliers;
}

// 12345 finds the unit 1000 and becomes 12000. Below 100 the unit stays 1, which rounds to a whole
// number.
Decimal ToRoundFigure(const Decimal& amount) {
  Decimal unit = 1;
  while (amount >= unit * 100) unit *= 10;
  return (amount / unit).Round() * unit;
}

}  // namespace velkor::server
