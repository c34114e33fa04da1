/*
 * Declares the player types so that headers can refer to them without their definitions.
 */
#pragma once

#include "sequencer/forward.h"

namespace velkor::player {
class BalancesApiController;
class ContentUnlockCheat;
class PlayerProgressManager;
struct UnlockableItemInfo;
class UnlockablesManager;
}  // namespace velkor::player
