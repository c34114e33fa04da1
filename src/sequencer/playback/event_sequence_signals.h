#pragma once

#include "base/async/signal.h"
#include "sequencer/forward.h"

#include <string>
#include <string_view>

namespace velkor::sequencer {

class ActionParams;

/// One of the times that an event was raised.
struct EventSequenceInstanceInfo {
  std::string eventName;
  int eventCount = 0;  // 1 for the first
};

/// One of the items played for it.
struct EventSequenceItemInstanceInfo {
  std::string_view itemName;
  int itemCount = 0;  // 1 for the first
};

/// Tell what a context is playing.
struct EventSequenceSignals {
  Signal<const EventSequenceInstanceInfo&, const EventParams&> startedEventSequence;
  Signal<const EventSequenceInstanceInfo&> finishedEventSequence;
  /// The parameters are null for an item without a method, or when they can't be evaluated.
  Signal<const EventSequenceInstanceInfo&, const EventSequenceItemInstanceInfo&, const ActionParams*> startedAction;
  Signal<const EventSequenceInstanceInfo&, const EventSequenceItemInstanceInfo&> finishedAction;
};

}  // namespace velkor::sequencer
