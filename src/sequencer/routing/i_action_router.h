#pragma once

#include "base/async/started_task.h"

namespace velkor::sequencer {

class EventAction;

/// Where every event action begins: hands it to whoever carries out those of its system.
class IActionRouter {
 public:
  virtual ~IActionRouter() = default;
  /// Empty when that was done at once. Throws when nobody carries out such actions here.
  virtual TaskHandle StartAction(const EventAction& action) = 0;
};

}  // namespace velkor::sequencer
