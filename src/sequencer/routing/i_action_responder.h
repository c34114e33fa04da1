#pragma once

#include "base/async/task.h"
#include "sequencer/forward.h"
#include "sequencer/routing/event_action.h"

namespace velkor::sequencer {

/// Handles the event actions of one system, and is bound under it:
///
///   Bind<IActionResponder>().To<CouponSystem>().ToName(EventActionSystem::Coupon).CrossContext();
///
/// With `PerContext()` it is made in the context that starts the action, and ends with that context. A binding in a
/// game's own context overrides the root's there.
class IActionResponder {
 public:
  virtual ~IActionResponder() = default;
  /// An empty handle when the action was done at once, or refused.
  virtual TaskHandle StartAction(const EventAction& action) = 0;
};

/// A responder whose actions open a whole screen. Bound as an `IActionResponder`.
class ISubViewResponder : public IActionResponder {
 public:
  /// The screen's root object, which belongs to the caller; null when it can't be built.
  virtual Task<GameObject*> CoInitSubView(EventAction action) = 0;
};

}  // namespace velkor::sequencer
