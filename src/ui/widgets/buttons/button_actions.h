#pragma once

namespace velkor::sequencer {
class EventSequencerActionMap;
}

namespace velkor::ui {

/// The sequence action "AutoButtonPress".
void AddButtonActions(sequencer::EventSequencerActionMap& actions);

}  // namespace velkor::ui
