#pragma once

#include "ui/forward.h"

namespace velkor::ui {

/// "CloseCurrentElement".
void AddCloseElementAction(sequencer::EventSequencerActionMap& actions);

}  // namespace velkor::ui
