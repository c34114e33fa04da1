/*
 * Follows the state of a second connection through signals and lets callers wait until it is good
 * enough. The connector is told to connect or disconnect, and its answers update the flags that
 * `IsAuxiliaryNetworkReady` judges by. `CoWaitForAuxiliaryNetwork` alternates between waiting and
 * asking the player, until the connection is ready or the player gives up.
 */
#include "network/transport/auxiliary_network_manager.h"

#include "base/async/answer.h"
#include "base/log/log.h"
#include "framework/config_manager.h"
#include "framework/event_manager.h"
#include "network/i_network_error_handler.h"

#include <utility>

namespace velkor::network {

using Requirement = AuxiliaryNetworkRequirementType;

AuxiliaryNetworkManager::AuxiliaryNetworkManager(EventManager& events, ConfigManager& config,
                                                 INetworkErrorHandler& dialogs,
                                                 const AuxiliaryNetworkSettings& settings,
                                                 AuxiliaryNetworkSignals& signals, Named<Logger, "NETWORK"> log)
    : events_(events), config_(config), dialogs_(dialogs), settings_(settings), signals_(signals), log_(log) {
  // Either answer ends the attempt. Until the first one arrives, the failure is `Unreachable`, the
  // worst there is.
  const auto report = [this](bool isConnected, AuxiliaryNetworkFailureType failure) {
    isWaitingToConnect_ = false;
    isConnected_ = isConnected;
    failure_ = failure;
  };
  subscriptions_ += signals.connected.AddListener([report] { report(true, AuxiliaryNetworkFailureType::None); });
  subscriptions_ += signals.disconnected.AddListener([report](auto failure) { report(false, failure); });
}

// Under `PreAuth` a new authentication starts no connection; that happens in
// `CoWaitForAuxiliaryNetwork`, while there is none yet.
void AuxiliaryNetworkManager::SetAuthentication(HttpHeaders authentication) {
  authentication_ = std::move(authentication);
  if (!IsAuthenticated()) {
    signals_.disconnect.Dispatch();
  } else if (settings_.requirement == Requirement::PostAuth) {
    Connect();
  }
}

void AuxiliaryNetworkManager::Connect() {
  isWaitingToConnect_ = true;
  signals_.connect.Dispatch(authentication_);
}

bool AuxiliaryNetworkManager::IsAuxiliaryNetworkReady(bool logError) const {
  if (settings_.requirement == Requirement::None || config_.Config().offlineEnabled) return true;
  // Relies on the enum's order by severity. With the threshold `Mild`, a failure of `Mild` still
  // passes and `Serious` doesn't.
  if (isConnected_ || failure_ <= settings_.threshold) return true;
  // `PostAuth` asks for no connection before authentication, so until then nothing is held back.
  if (settings_.requirement == Requirement::PostAuth && !IsAuthenticated()) return true;
  if (logError) {
    log_.Error(
        "[SERVER RESPONSE FAILURE]: Auxiliary network is not ready: authenticated[{}] requirement[{}] failure[{}] "
        "failureThreshold[{}]",
        IsAuthenticated() ? "True" : "False", EnumName(settings_.requirement), EnumName(failure_),
        EnumName(settings_.threshold));
  }
  return false;
}

Task<> AuxiliaryNetworkManager::CoWaitForAuxiliaryNetwork() {
  // While an attempt is running, neither the logged check nor a second connect signal is wanted.
  // The loop below checks without logging, so the error is written at most once per call.
  if (!isWaitingToConnect_) {
    if (IsAuxiliaryNetworkReady(true)) co_return;
    if (settings_.requirement == Requirement::PreAuth && !IsAuthenticated()) Connect();
  }
  Subscription waitingAlert;
  while (!IsAuxiliaryNetworkReady(false)) {
    co_await CoWaitUntilReadyOrRestored();
    // Hides the alert of the previous round before the dialog can open. In the first round there
    // is none to hide.
    waitingAlert.End();
    if (IsAuxiliaryNetworkReady(false) || !co_await CoAskToRetry()) co_return;
    Answer<> shown;
    events_.showWaitingAlertSignal.Dispatch(
        true, "ALERT/NETWORK_WAITING", [give = shown.Giver()](auto&) { give(); }, false);
    // Tied to the coroutine's scope, so the alert is hidden on any way out, also when the task is
    // stopped while it waits.
    waitingAlert = Subscription([this] { events_.hideWaitingAlertSignal.Dispatch({}); });
    co_await shown;
  }
}

/// Counts as a request, so the request timer's cut-off ends it with the restored signal.
Task<> AuxiliaryNetworkManager::CoWaitUntilReadyOrRestored() {
  events_.networkRequestStartSignal.Dispatch();
  // Pairs the start signal with a complete signal however the wait ends; without it, the request
  // would count as running for ever.
  const Subscription request([this] { events_.networkRequestCompleteSignal.Dispatch(); });
  bool isRestored = false;
  // The listener writes to a local variable. Declared after it, the subscription is destroyed
  // first, so no signal can reach a dead variable.
  const Subscription restored = events_.networkRestoredSignal.AddListener([&isRestored] { isRestored = true; });
  while (!isRestored && !IsAuxiliaryNetworkReady(false)) co_await Seconds(0.25);
}

Task<bool> AuxiliaryNetworkManager::CoAskToRetry() {
  Answer<bool> retry;
  dialogs_.ShowNetworkTimeoutDialog([give = retry.Giver()] { give(true); }, [give = retry.Giver()] { give(false); });
  // If the dialog drops both actions unanswered, there is no value, which counts as a cancel and
  // ends the wait.
  co_return (co_await retry).value_or(false);
}

}  // namespace velkor::network
