#pragma once

#include "games/forward.h"

namespace velkor::slots {

/// Slot machines, against the game server and offline.
void AddSlots(FeatureRegistry& features);

}  // namespace velkor::slots
