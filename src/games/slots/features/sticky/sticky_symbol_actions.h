#pragma once

#include "games/forward.h"

namespace velkor::slots {

/// "CreateStickySymbol", "RemoveStickySymbol", "UpdateStickySymbol" and "SetSymbol". Their targets are sub-symbols.
void AddStickySymbolActions(sequencer::EventSequencerActionMap& actions);

}  // namespace velkor::slots
