/*
 * Declares the one call that adds the lobby to a registry.
 */
#pragma once

#include "lobby/forward.h"

namespace velkor::lobby {

void AddLobby(FeatureRegistry& features);

}  // namespace velkor::lobby
