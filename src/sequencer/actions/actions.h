#pragma once

#include "sequencer/forward.h"

namespace velkor::sequencer {

/// What every context with sequences can do: move, fade, colour and order objects, make and remove them, animate them,
/// wait.
void AddBasicActions(EventSequencerActionMap& actions);

/// Texts, images and skins.
void AddExtraActions(EventSequencerActionMap& actions);

/// Clocks that run until midnight.
void AddCountDownAction(EventSequencerActionMap& actions);

}  // namespace velkor::sequencer
