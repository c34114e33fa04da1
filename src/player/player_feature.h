/*
 * Declares the call that registers the player feature with the application.
 */
#pragma once

#include "player/forward.h"

namespace velkor::player {

void AddPlayer(FeatureRegistry& features);

}  // namespace velkor::player
