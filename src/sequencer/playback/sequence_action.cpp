/*
 * Supplies the defaults: an instant action overrides only `ExecuteInstant`, which `CoExecute`
 * calls, and an interrupted one simply runs to its end.
 */
#include "sequencer/playback/sequence_action.h"

#include "base/async/task_loop.h"

#include <stdexcept>

namespace velkor::sequencer {

void SequenceAction::ExecuteInstant() { throw std::logic_error("This action takes time."); }

Task<> SequenceAction::CoExecute() {
  ExecuteInstant();
  co_return;
}

Task<> SequenceAction::CoInterrupt(TaskHandle execution) { co_await execution; }

}  // namespace velkor::sequencer
