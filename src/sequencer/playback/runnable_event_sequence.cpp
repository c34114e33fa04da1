#include "sequencer/playback/runnable_event_sequence.h"

#include <algorithm>

namespace velkor::sequencer {

Task<> RunnableEventSequence::CoExecute(IEventExecutor& executor, std::vector<Item> items) {
  for (const Item& item : items) {
    if (!executor.HasEvent(item.event)) continue;
    co_await (item.isGrouped ? executor.DoEvents(item.event, item.params)
                             : executor.DoEvent(item.event, item.params[0]));
  }
}

bool RunnableEventSequence::IsInstant() const {
  return std::ranges::all_of(items_, [this](const Item& item) {
    return std::ranges::all_of(item.params,
                               [&](const Params& params) { return executor_.IsInstant(item.event, params); });
  });
}

}  // namespace velkor::sequencer
