#include "server/levels.h"

namespace velkor::server {

static void Describe(Fields& f, LevelRules::Level& l) {
  f("Points", l.points)("Credits", l.credits)("Loyalty", l.loyalty)("Premium", l.premium);
}

void Describe(Fields& f, LevelRules& r) {
  f("PointsPerCredit", r.pointsPerCredit)("Levels", r.levels)("Step", r.step)("Gifts", r.gifts);
}

LevelRules::Level LevelRules::At(int level) const {
  const int listed = std::min(level, static_cast<int>(levels.size())), beyond = level - listed;
  const Level base = listed > 0 ? levels[listed - 1] : Level();
  return {.points = std::max(Decimal(1), base.points + step.points * beyond),
          .credits = base.credits + step.credits * beyond,
          .loyalty = base.loyalty + step.loyalty * beyond,
          .premium = base.premium + step.premium * beyond};
}

}  // namespace velkor::server
