#pragma once

#include "base/async/task.h"
#include "ui/forward.h"

#include <string>

namespace velkor::ui {

/// Shows the waiting alert until it is hidden or this object is destroyed, however the task that owns it ends:
///
///   WaitingAlertScope alert(events);
///   alert.Show("ALERT/NETWORK_WAITING");
///   auto reply = co_await api.Redeem(code);
class WaitingAlertScope {
 public:
  explicit WaitingAlertScope(EventManager& events) : events_(events) {}
  WaitingAlertScope(const WaitingAlertScope&) = delete;
  WaitingAlertScope& operator=(const WaitingAlertScope&) = delete;
  ~WaitingAlertScope() { Hide(); }

  void Show(std::string textKey);
  void Hide();
  // The same, and they wait for the animation.
  Task<> CoShow(std::string textKey);
  Task<> CoHide();

 private:
  EventManager& events_;
  bool isShown_ = false;
};

}  // namespace velkor::ui
