/*
 * Declares the call that adds the gacha game to the registry.
 */
#pragma once

#include "games/forward.h"

namespace velkor::casual {

void AddGacha(FeatureRegistry& features);

}  // namespace velkor::casual
