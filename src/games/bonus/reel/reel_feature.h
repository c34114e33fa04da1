#pragma once

#include "games/forward.h"

namespace velkor::bonus {

/// The kind of game "BasicReel".
void AddSingleReel(FeatureRegistry& features);

}  // namespace velkor::bonus
