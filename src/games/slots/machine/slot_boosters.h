#pragma once

#include "games/forward.h"

namespace velkor::slots {

/// Connects slots with the player's boosters: loads the inventory with a slot's state, presents boosts with its wins,
/// and reports its paid and free spins.
void AddSlotBoosters(FeatureRegistry& features);

}  // namespace velkor::slots
