#pragma once

namespace velkor::sequencer {
class EventSequencerActionMap;
}

namespace velkor::ui {

/// "CreateButton".
void AddElementActions(sequencer::EventSequencerActionMap& actions);

}  // namespace velkor::ui
