/*
 * Merges two sources of demand for one waiting alert: signals from features, and a timer over the
 * network requests in flight. Each show raises shows_, and a hide closes the alert only if that
 * number is unchanged a frame later, so a hide followed at once by a show keeps it up.
 * isShownByTimer_ tells whose alert it is, and the network side takes down only its own.
 */
#include "ui/dialogs/alerts/waiting_alert_controller.h"

#include "engine/device/device.h"
#include "engine/templates/templates.h"
#include "framework/event_manager.h"
#include "network/transport/network_manager.h"
#include "ui/dialogs/alerts/alert.h"
#include "ui/dialogs/alerts/i_alert_manager.h"
#include "ui/dialogs/dialog_analytics.h"

#include <utility>

namespace velkor::ui {
namespace {

// Seconds since the latest request was sent.
constexpr double kRequestTimeoutWarningInterval = 10, kRequestTimeoutPromptInterval = 30;

}  // namespace

WaitingAlertController::WaitingAlertController(CoroutineRunner& runner, EventManager& events, Resources& resources,
                                               IAlertManager& alerts, network::NetworkManager& network,
                                               analytics::IEventTracker& tracker, Device& device)
    : events_(events), resources_(resources), alerts_(alerts), network_(network), tracker_(tracker), tasks_(runner) {
  subscriptions_ += events.showWaitingAlertSignal.AddListener(
      [this](bool, const std::string& messageKey, const auto& ready, bool) { ShowWaitingAlert(messageKey, ready); });
  subscriptions_ +=
      events.hideWaitingAlertSignal.AddListener([this](const auto& dismissed) { HideWaitingAlert(dismissed); });
  subscriptions_ += events.networkRequestStartSignal.AddListener([this] {
    ++requests_;
    // Each new request starts the wait over: with one sent at 0 s and another at 8 s, the warning
    // comes at 18 s.
    RestartTimer();
  });
  subscriptions_ += events.networkRequestCompleteSignal.AddListener([this] {
    // A completion without a counted start must not make the count negative, or the next request
    // would only bring it back to 0 and get no timer.
    if (requests_ > 0) --requests_;
    if (requests_ > 0) return;
    StopNetworkRequestTimer();
    HideNetworkWaitingAlert();
  });
  subscriptions_ += device.Resumed().AddListener([this] {
    HideNetworkWaitingAlert();
    RestartTimer();
  });
}

bool WaitingAlertController::IsShown() const { return alert_ && !alert_->IsClosing(); }

void WaitingAlertController::ShowWaitingAlert(const std::string& messageKey, std::function<void(AlertBase&)> ready) {
  const int show = ++shows_;
  isHiding_ = isShownByTimer_ = false;
  if (!IsShown()) {
    const Shared<Template> prefab = resources_.Load<Template>("Prefabs/Alerts/WaitingAlert");
    auto* alert = prefab ? dynamic_cast<WaitingAlert*>(alerts_.ShowAlert(*prefab)) : nullptr;
    if (show != shows_) return;  // a dialog that opened with it has replaced it by its own
    alert_ = alert;
    if (!alert_) return;
    // Emptied so that the last line does not run it a second time; a plain move would leave the
    // std::function in an unspecified state.
    alert_->SetReadyCallback(std::exchange(ready, nullptr));
  }
  alert_->SetMessage(true, messageKey);
  if (ready) ready(*alert_);
}

void WaitingAlertController::HideWaitingAlert(std::function<void()> dismissed) {
  isHiding_ = true;
  isShownByTimer_ = false;
  tasks_.Start(CoHide(std::move(dismissed)));
}

Task<> WaitingAlertController::CoHide(std::function<void()> dismissed) {
  const int shows = shows_;
  co_await NextFrame();
  if (shows == shows_) {
    const Ref<WaitingAlert> alert = alert_;
    if (alert) alert->Close();
    // Waits on its own Ref, since alert_ may refer to a newer alert by then. It turns null when
    // the object is destroyed.
    co_await Until([&alert] { return !alert; });
  }
  if (dismissed) dismissed();
}

void WaitingAlertController::HideNetworkWaitingAlert() {
  if (isShownByTimer_) HideWaitingAlert();
}

void WaitingAlertController::RestartTimer() {
  StopNetworkRequestTimer();
  if (requests_ > 0) timer_ = tasks_.Start(CoTimeRequests());
}

Task<> WaitingAlertController::CoTimeRequests() {
  co_await RealSeconds(kRequestTimeoutWarningInterval);
  if (!IsShown() || isHiding_) {  // a feature's own alert stays until that feature hides it
    ShowWaitingAlert("ALERT/NETWORK_WAITING");
    // Set after the call, because ShowWaitingAlert() clears the flag.
    isShownByTimer_ = true;
  }
  LogNetworkDialog(tracker_, "e-NetD");
  // Another 20 seconds, which makes 30 since the request.
  co_await RealSeconds(kRequestTimeoutPromptInterval - kRequestTimeoutWarningInterval);
  network_.Reset();
  events_.networkRestoredSignal.Dispatch();
  HideNetworkWaitingAlert();
}

}  // namespace velkor::ui
