#pragma once

#include "base/async/task.h"

#include <string>

namespace velkor {
class EventManager;
}

namespace velkor::social {

/// Tells the player to wait, from `CoShow` until it is hidden or goes away.
class WaitingAlert {
 public:
  explicit WaitingAlert(EventManager& events) : events_(events) {}
  WaitingAlert(const WaitingAlert&) = delete;
  WaitingAlert& operator=(const WaitingAlert&) = delete;
  ~WaitingAlert() { Hide(); }

  /// Ends when it is seen.
  Task<> CoShow(std::string textKey);
  /// Ends when it has gone.
  Task<> CoHide();
  void Hide();

 private:
  EventManager& events_;
  bool isShown_ = false;
};

}  // namespace velkor::social
