#pragma once

#include "ui/forward.h"

namespace velkor::ui {

/// The sequence action "AutoButtonPress".
void AddButtonActions(sequencer::EventSequencerActionMap& actions);

}  // namespace velkor::ui
