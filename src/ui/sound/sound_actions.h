#pragma once

namespace velkor::sequencer {
class EventSequencerActionMap;
}

namespace velkor::ui {

/// "PlaySound", "PlayMusic" and the other sequence actions that drive the `SoundManager`.
void AddSoundActions(sequencer::EventSequencerActionMap& actions);

}  // namespace velkor::ui
