#pragma once

#include "ui/forward.h"

namespace velkor::ui {

/// "CreateButton".
void AddElementActions(sequencer::EventSequencerActionMap& actions);

}  // namespace velkor::ui
