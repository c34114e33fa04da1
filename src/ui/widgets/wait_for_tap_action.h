#pragma once

#include "ui/forward.h"

namespace velkor::ui {

/// Adds the sequence action "WaitForTap".
void AddWaitForTapAction(sequencer::EventSequencerActionMap& actions);

}  // namespace velkor::ui
