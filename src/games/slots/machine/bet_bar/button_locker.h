#pragma once

#include "base/async/subscription.h"
#include "engine/scene/ref.h"
#include "games/forward.h"

#include <functional>

namespace velkor::slots {

/// Gives a button three states, each with its own look and its own reaction to a press. Without one it takes no press.
class ButtonLocker {
 public:
  /// All optional. The lock is shown on top of the disabled view.
  struct Views {
    Ref<GameObject> enabled = {}, disabled = {}, lock = {};
  };
  struct Clicks {
    std::function<void()> enabled = {}, disabled = {}, locked = {};
  };
  enum class State { Enabled, Disabled, Locked };

  ButtonLocker(ui::BaseButton& button, Views views, Clicks clicks);
  ButtonLocker(const ButtonLocker&) = delete;
  ButtonLocker& operator=(const ButtonLocker&) = delete;

  void SetState(State state);

 private:
  const std::function<void()>& Click() const;

  Ref<ui::BaseButton> button_;
  Views views_;
  Clicks clicks_;
  State state_ = State::Enabled;
  Subscription pressed_;
};

}  // namespace velkor::slots
