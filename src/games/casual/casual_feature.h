#pragma once

#include "games/forward.h"

namespace velkor::casual {

/// The dice, the capsule draw, Crumbleton and Glyphwell.
void AddCasualGames(FeatureRegistry& features);

}  // namespace velkor::casual
