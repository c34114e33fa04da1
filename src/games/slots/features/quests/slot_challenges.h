#pragma once

#include "games/forward.h"

namespace velkor::slots {

/// Tells the saga about the open slot, and adds the running challenge to the analytics of its spins.
void AddSlotChallenges(FeatureRegistry& features);

}  // namespace velkor::slots
