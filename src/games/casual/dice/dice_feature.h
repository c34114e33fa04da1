/*
 * Declares the call that adds the dice to a feature registry.
 */
#pragma once

#include "games/forward.h"

namespace velkor::casual {

void AddDice(FeatureRegistry& features);

}  // namespace velkor::casual
