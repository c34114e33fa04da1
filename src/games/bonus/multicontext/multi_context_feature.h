#pragma once

#include "games/forward.h"

namespace velkor::bonus {

/// Combined bonus games: several kinds of bonus game that take turns on one screen.
void AddMultiContextBonusGames(FeatureRegistry& features);

}  // namespace velkor::bonus
