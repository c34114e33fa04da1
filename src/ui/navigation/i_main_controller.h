#pragma once

#include "base/async/started_task.h"
#include "ui/forward.h"

#include <functional>
#include <optional>

namespace velkor::ui {

/// Changes sub views, and keeps the back stack.
class IMainController {
 public:
  virtual ~IMainController() = default;
  /// Ends when the new sub view is shown. `load` may do more behind the loading screen.
  virtual TaskHandle Transition(const sequencer::EventAction& action, const sequencer::TransitionData& transition,
                                std::function<TaskHandle()> load = {}) = 0;
  virtual bool IsTransitioning() const = 0;
  /// Null before the first one, and between two.
  virtual ISubViewController* GetSubview() const = 0;
  /// The action that opened the current sub view; null before the first one.
  virtual const sequencer::EventAction* GetCurrentAction() const = 0;
  /// The same, but of the new sub view from the start of a transition on. Null during a restart.
  virtual const sequencer::EventAction* GetDestination() const = 0;
  /// Pops the current and the previous screen, and returns the previous one. Empty on the first screen.
  virtual std::optional<sequencer::EventAction> PopPreviousAction() = 0;
  virtual bool SubViewCurrentlyLoaded(const sequencer::EventAction& action) const = 0;
  /// Goes back one screen, whatever back button override is set. Does nothing on the first screen.
  virtual void PreviousTransitionHelper() = 0;
};

}  // namespace velkor::ui
