/*
 * Declares the lobby's types for headers that only refer to them.
 */
#pragma once

#include "games/forward.h"

namespace velkor::lobby {
class GridListViewController;
class LobbyIndexModel;
class MomentumSnappingScroller;
struct NewLobbyConfig;
}  // namespace velkor::lobby
