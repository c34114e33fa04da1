#pragma once

#include "ui/forward.h"

namespace velkor::ui {

/// "PlaySound", "PlayMusic" and the other sequence actions that drive the `SoundManager`.
void AddSoundActions(sequencer::EventSequencerActionMap& actions);

}  // namespace velkor::ui
