#pragma once

#include "games/forward.h"

namespace velkor::slots {

/// What the win presentation needs outside a slot's own context.
void AddSlotWins(FeatureRegistry& features);

}  // namespace velkor::slots
