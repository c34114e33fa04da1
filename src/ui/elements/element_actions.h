#pragma once

namespace velkor::sequencer {
class EventSequencerActionMap;
}

namespace velkor::ui {

/// "CreateButton" and "CloseCurrentElement".
void AddElementActions(sequencer::EventSequencerActionMap& actions);

}  // namespace velkor::ui
