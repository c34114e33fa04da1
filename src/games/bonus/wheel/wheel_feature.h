#pragma once

#include "games/forward.h"

namespace velkor::bonus {

/// The kinds of game "BasicWheel" and "ReelWheel", the drum.
void AddWheels(FeatureRegistry& features);

}  // namespace velkor::bonus
