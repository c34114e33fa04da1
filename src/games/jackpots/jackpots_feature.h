#pragma once

#include "games/forward.h"

namespace velkor::jackpots {

/// Progressive jackpots: the pools, and their share of slots, bonus games and help dialogs.
void AddJackpots(FeatureRegistry& features);

}  // namespace velkor::jackpots
