#pragma once

#include "games/forward.h"

namespace velkor::slots {

/// "HideReels", "ReelsDropIn", "ReelsRiseOut", "NudgeReel", "SetReelSpeed", "SwapAllSymbols", "FlagSymbolDirty",
/// "RemoveSymbolOverlay".
void AddReelActions(sequencer::EventSequencerActionMap& actions);

}  // namespace velkor::slots
