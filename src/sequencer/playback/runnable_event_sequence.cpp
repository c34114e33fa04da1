/*
 * Raises the gathered events in order, each beginning when the one before has ended.
 */
#include "sequencer/playback/runnable_event_sequence.h"

#include <algorithm>

namespace velkor::sequencer {

// Parameters are made only when an event's turn comes, so they see what earlier events changed. An
// ungrouped item has exactly one set, which makes `[0]` valid.
Task<> RunnableEventSequence::CoExecute(IEventExecutor& executor, std::vector<Item> items) {
  for (const Item& item : items) {
    if (!executor.HasEvent(item.event)) continue;
    co_await (item.isGrouped ? executor.DoEvents(item.event, item.makeParams())
                             : executor.DoEvent(item.event, item.makeParams()[0]));
  }
}

// Here all parameters are made before anything plays.
bool RunnableEventSequence::IsInstant() const {
  return std::ranges::all_of(items_, [this](const Item& item) {
    return std::ranges::all_of(item.makeParams(),
                               [&](const Params& params) { return executor_.IsInstant(item.event, params); });
  });
}

}  // namespace velkor::sequencer
