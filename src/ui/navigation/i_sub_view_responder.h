#pragma once

#include "base/async/task.h"
#include "sequencer/routing/event_action.h"

namespace velkor {
class GameObject;
}

namespace velkor::ui {

/// Builds the sub views of one `EventActionSystem`, under whose value it is bound.
class ISubViewResponder {
 public:
  virtual ~ISubViewResponder() = default;
  /// An inactive object with an `ISubViewController`; null when there is nothing to show. It belongs to the caller.
  virtual Task<GameObject*> CoInitSubView(sequencer::EventAction action) = 0;
};

}  // namespace velkor::ui
