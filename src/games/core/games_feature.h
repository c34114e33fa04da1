#pragma once

#include "games/forward.h"

namespace velkor::games {

/// Opening games in contexts of their own. The kinds of game add themselves to `GameKinds`.
void AddGames(FeatureRegistry& features);

}  // namespace velkor::games
