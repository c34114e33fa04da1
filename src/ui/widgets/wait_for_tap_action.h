#pragma once

namespace velkor::sequencer {
class EventSequencerActionMap;
}

namespace velkor::ui {

/// Adds the sequence action "WaitForTap".
void AddWaitForTapAction(sequencer::EventSequencerActionMap& actions);

}  // namespace velkor::ui
