#pragma once

#include "base/async/started_task.h"
#include "ui/forward.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::ui {

/// The overlays that belong to screens, as a change of screen drives them, in this order.
/// The default bodies have none.
class IRootElements {
 public:
  virtual ~IRootElements() = default;

  virtual TaskHandle Outro() { return {}; }
  virtual TaskHandle FastForwardOutro() { return {}; }
  /// Destroys, without outro, those that don't persist into this screen.
  virtual TaskHandle TransitionDestroy(const sequencer::EventAction& /*action*/) { return {}; }
  virtual std::vector<std::string> GetActiveBundleDependencies() const { return {}; }
  /// Creates this screen's, without intro.
  virtual TaskHandle TransitionCreate(const sequencer::EventAction& /*action*/) { return {}; }
  virtual TaskHandle Intro() { return {}; }

  // Events that features raise on all of them at any time.
  virtual TaskHandle PlayEvent(std::string_view /*event*/, std::function<void(sequencer::EventParams&)> /*overlay*/) {
    return {};
  }
  virtual TaskHandle FastForwardEvent(std::string_view /*event*/) { return {}; }
};

}  // namespace velkor::ui
