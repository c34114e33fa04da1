#pragma once

#include "base/async/started_task.h"

#include <functional>
#include <optional>

namespace velkor::sequencer {
class EventAction;
struct TransitionData;
}  // namespace velkor::sequencer

namespace velkor::ui {

class ISubViewController;

/// Leads from one sub view to the next, and remembers the way back.
class IMainController {
 public:
  virtual ~IMainController() = default;
  /// Ends when the new sub view stands. `load` may do more behind the loading screen.
  virtual TaskHandle Transition(const sequencer::EventAction& action, const sequencer::TransitionData& transition,
                                std::function<TaskHandle()> load = {}) = 0;
  virtual bool IsTransitioning() const = 0;
  /// Null before the first one, and between two.
  virtual ISubViewController* GetSubview() const = 0;
  /// What led to the present sub view; null when nothing did.
  virtual const sequencer::EventAction* GetCurrentAction() const = 0;
  /// Takes the latest step off the way back.
  virtual std::optional<sequencer::EventAction> PopPreviousAction() = 0;
  virtual bool SubViewCurrentlyLoaded(const sequencer::EventAction& action) const = 0;
  /// Goes back one screen, whatever back button override is set. Does nothing on the first screen.
  virtual void PreviousTransitionHelper() = 0;
};

}  // namespace velkor::ui
