#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "engine/scene/ref.h"
#include "ui/forward.h"

#include <functional>
#include <string>

namespace velkor::ui {

class WaitingAlert;

/// Owns the waiting alert. Shows it when the `EventManager` asks, and by itself while a server request takes longer
/// than 10 seconds; after 30 seconds it cancels all requests.
class WaitingAlertController {
 public:
  INJECT(WaitingAlertController(CoroutineRunner& runner, EventManager& events, Resources& resources,
                                IAlertManager& alerts, network::NetworkManager& network,
                                analytics::IEventTracker& tracker, Device& device));

  /// `ready` runs when the alert has appeared, or at once if it is there already.
  void ShowWaitingAlert(const std::string& messageKey, std::function<void(AlertBase&)> ready = {});
  /// Starts in the next frame, unless the alert is requested again until then. `dismissed` runs in any case.
  void HideWaitingAlert(std::function<void()> dismissed = {});
  void StopNetworkRequestTimer() { timer_.Stop(); }

 private:
  bool IsShown() const;
  Task<> CoHide(std::function<void()> dismissed);
  void RestartTimer();
  Task<> CoTimeRequests();
  void HideNetworkWaitingAlert();

  EventManager& events_;
  Resources& resources_;
  IAlertManager& alerts_;
  network::NetworkManager& network_;
  analytics::IEventTracker& tracker_;

  Ref<WaitingAlert> alert_;
  int shows_ = 0;     // so far
  int requests_ = 0;  // in flight
  bool isHiding_ = false, isShownByTimer_ = false;
  TaskHandle timer_;
  Subscriptions subscriptions_;
  TaskScope tasks_;
};

}  // namespace velkor::ui
