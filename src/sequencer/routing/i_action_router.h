#pragma once

#include "base/async/signal.h"
#include "base/async/task.h"
#include "sequencer/forward.h"

namespace velkor::sequencer {

/// Dispatched for every action that any router has handed to its responder. One for the whole program.
class ActionStartedSignal : public Signal<const EventAction&> {};

/// Starts event actions: hands each to the `IActionResponder` that this context sees under its system.
class IActionRouter {
 public:
  virtual ~IActionRouter() = default;

  /// An empty handle when it was done at once. Throws when its system has no responder here.
  virtual TaskHandle StartAction(const EventAction& action) = 0;
  /// Also throws when there is no such preset.
  virtual TaskHandle StartAction(EventActionPreset preset) = 0;
  /// Whether its system has a responder here.
  virtual bool CanStart(const EventAction& action) = 0;

  /// Builds the screen of an action; see `ISubViewResponder`. Throws for a system without screens.
  virtual Task<GameObject*> CoInitSubView(EventAction action) = 0;
  /// Opens the screen before the current one again. Does nothing when there is none.
  virtual void GoToPrevious(bool isReroute, const EventAction& origin) = 0;
};

}  // namespace velkor::sequencer
