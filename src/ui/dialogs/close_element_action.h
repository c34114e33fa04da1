#pragma once

namespace velkor::sequencer {
class EventSequencerActionMap;
}

namespace velkor::ui {

/// "CloseCurrentElement".
void AddCloseElementAction(sequencer::EventSequencerActionMap& actions);

}  // namespace velkor::ui
