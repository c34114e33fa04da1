/*
 * Turns app-wide failure signals and the exceptions of failed tasks into dialogs. The constructor
 * ties each signal to a method, and most of these describe a Failure and pass it to ShowFailure.
 * BeginFailure hands out a token for the failure being shown, failure_ observes it weakly, and the
 * dialog's callbacks own it, so a dialog that is dropped also makes room for the next. Dismissing
 * a dialog runs the failure's own callback or, without one, Restart.
 */
#include "ui/dialogs/errors/network_event_handler.h"

#include "base/async/answer.h"
#include "base/log/log.h"
#include "base/not_supported_exception.h"
#include "config/i_asset_bundle_loader.h"
#include "engine/device/device.h"
#include "framework/config_manager.h"
#include "framework/event_manager.h"
#include "network/session_controller.h"
#include "network/transport/request.h"
#include "player/player_progress_manager.h"
#include "ui/dialogs/alerts/waiting_alert_controller.h"
#include "ui/dialogs/dialog_analytics.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"
#include "ui/dialogs/system_dialogs.h"
#include "ui/i_slots_tutorial_manager.h"
#include "ui/sound/sound_manager.h"

#include <utility>

namespace velkor::ui {

NetworkEventHandler::NetworkEventHandler(CoroutineRunner& runner, Dependencies services, EventManager& events,
                                         WaitingAlertController& waitingAlert, ILegacyDialogFactory& dialogs,
                                         analytics::IEventTracker& tracker, config::IAssetBundleLoader& bundles,
                                         Named<Logger, "DIALOG"> log)
    : services_(services),
      events_(events),
      waitingAlert_(waitingAlert),
      dialogs_(dialogs),
      tracker_(tracker),
      log_(log),
      tasks_(runner) {
  subscriptions_ += events.accountResetSignal.AddListener([this] { ShowAccountResetDialog(); });
  subscriptions_ += events.fatalFailureSignal.AddListener(
      [this] { ShowConnectionFailure({"DIALOG/CONNECTION_ERROR_TITLE", "DIALOG/CONNECTION_ERROR_CONTENT"}); });
  subscriptions_ += events.serverMaintenanceSignal.AddListener(
      [this] { ShowConnectionFailure({"DIALOG/SERVER_MAINTENANCE_TITLE", "DIALOG/SERVER_MAINTENANCE_CONTENT"}); });
  subscriptions_ += events.upgradeRequiredSignal.AddListener([this] { ShowUpgradeRequiredDialog(); });
  subscriptions_ += events.multipleDeviceActivitySignal.AddListener(
      [this] { return tasks_.Start(CoShowMultipleDeviceActivityDialog()); });
  subscriptions_ += bundles.AssetBundleErrorSignal().AddListener(
      [this](const auto&... error) { ShowAssetBundleErrorAlert(error...); });
}

// The error is logged before its type is known, so a NotSupportedException still reaches the log,
// though it gets neither a dialog nor an analytics event. Rethrowing is how the type behind an
// exception_ptr is found.
void NetworkEventHandler::Handle(const std::exception_ptr& error) {
  log_.Error(error, "Exception");
  try {
    std::rethrow_exception(error);
  } catch (const NotSupportedException&) {
    return;
  } catch (...) {
    LogNetworkDialog(tracker_, "e-Generic", MessageOf(error));
  }
  ShowFailure({.title = "DIALOG/GENERIC_ERROR_TITLE",
               .message = "DIALOG/GENERIC_ERROR_CONTENT",
               .button = "DIALOG/GENERIC_ERROR_BUTTON",
               .messageParams = {services_.Get<player::PlayerProgressManager>().GetAccountSupportCode()}});
}

std::shared_ptr<void> NetworkEventHandler::BeginFailure() {
  // The caller stops when it gets null, so the waiting alert has to be hidden here; otherwise it
  // could stay over the dialog that is already up.
  if (!failure_.expired()) {
    waitingAlert_.HideWaitingAlert();
    return nullptr;
  }
  services_.Get<ISlotsTutorialManager>().Reset();
  waitingAlert_.StopNetworkRequestTimer();
  // Only the lifetime of the token matters, not its value. The caller has to pass it on to
  // something that lasts as long as the dialog, or the failure counts as answered.
  const auto token = std::make_shared<bool>();
  failure_ = token;
  return token;
}

void NetworkEventHandler::ShowFailure(Failure failure) {
  if (std::shared_ptr<void> token = BeginFailure()) ShowFailure(std::move(failure), std::move(token));
}

// Doesn't check for another failure; that is up to the caller. The token may be null, and then the
// dialog doesn't keep others from being shown.
void NetworkEventHandler::ShowFailure(Failure failure, std::shared_ptr<void> token) {
  GenericDialog dialog;
  dialog.title = std::move(failure.title);
  dialog.message = std::move(failure.message);
  dialog.messageParams = std::move(failure.messageParams);
  dialog.ok = std::move(failure.button);
  dialog.hideCloseButton = true;
  // The token isn't used in the body. It is captured so that it lives while the dialog waits in
  // the queue and while it is open.
  dialog.shown = [this, token = std::move(token), dismissed = std::move(failure.dismissed)](Dialog& shown) {
    shown.SetAllowCloseByEscapeKey(true);  // the same as its only button
    shown.SetDismissedCallback([this, dismissed] {
      // Has to come before dismissed, which may show the next failure, as the upgrade dialog does.
      // The closing dialog can still hold the token, and BeginFailure would then refuse the new
      // one.
      failure_.reset();
      if (dismissed) return dismissed();
      Restart();
    });
  };
  // The dialog is queued only once the alert is hidden, so the callback owns everything it needs,
  // the token included.
  waitingAlert_.HideWaitingAlert([this, priority = failure.priority, dialog = std::move(dialog)] {
    services_.Get<SoundManager>().StopAllLoopingSoundEffects();
    dialogs_.ShowDialog(priority, dialog);
  });
}

void NetworkEventHandler::ShowConnectionFailure(Failure failure) {
  // Logged before ShowFailure decides, so a failure that finds another on screen is still counted.
  LogNetworkDialog(tracker_, "e-CErr");
  ShowFailure(std::move(failure));
}

/// It comes back after each dismissal: the player can only update the app or leave it.
void NetworkEventHandler::ShowUpgradeRequiredDialog() {
  const AppConfig& config = services_.Get<ConfigManager>().Config();
  ShowFailure({.title = "DIALOG/NEW_VERSION_TITLE",
               .message = "DIALOG/NEW_VERSION_CONTENT" + config.edition.regionSuffix,
               .button = "META/UI_UPDATE_BUTTON",
               .dismissed = [this, &config] {
                 // The store address is resolved against the network endpoint, so it may be
                 // relative. config is captured by reference and has to outlive the dialog.
                 services_.Get<Device>().OpenAddress(network::ResolveUri(config.networkEndpoint, config.AppStoreUrl()));
                 ShowUpgradeRequiredDialog();
               }});
}

void NetworkEventHandler::ShowAccountResetDialog() {
  const std::shared_ptr<void> token = BeginFailure();
  if (!token) return;
  // Comes after the check of the token, so a reset that is reported while another failure is up
  // doesn't expire the session.
  services_.Get<network::SessionController>().SessionExpired();
  waitingAlert_.HideWaitingAlert([this, token] {
    // Serves as both the dismissal callback and the fallback for a prefab that can't be shown, so
    // the player reaches the confirmation either way. Passing the token along keeps other failures
    // out between the two dialogs.
    const auto confirm = [this, token] { ShowAccountResetConfirmation(services_, token); };
    dialogs_.ShowDialogInAssetBundle(
        DialogPriority::ERROR, "main", "prefabs/Dialogs/AccountResetDialog",
        [confirm](Dialog& dialog) { dialog.SetDismissedCallback(confirm); }, confirm);
  });
}

Task<> NetworkEventHandler::CoShowMultipleDeviceActivityDialog() {
  Answer<> dismissed;
  ShowFailure({.title = "DIALOG/MULTIPLE_DEVICE_TITLE",
               .message = "DIALOG/MULTIPLE_DEVICE_CONTENT",
               .button = "DIALOG/MULTIPLE_DEVICE_BUTTON",
               .dismissed = dismissed.Giver()});
  // A failure with its own dismissed callback doesn't restart by itself, so the task does it here.
  // It thereby lasts until the dialog is answered, and restarts only if the answer is true.
  if (co_await dismissed) Restart();
}

void NetworkEventHandler::Restart() {
  services_.Get<IDialogQueueManager>().CleanQueue();  // what still waits there is about the play that has ended
  events_.restartAppWithStartup.Dispatch();
}

void NetworkEventHandler::ShowAssetBundleErrorAlert(const std::string& bundle, const std::string& assetPath,
                                                    const std::string& extraLog, bool shouldShowDialog) {
  // Logged even when no dialog follows. With a dialog, bundle "main", path "a/b" and extra text
  // "late", the event reads "True : main/a/b : late".
  LogNetworkDialog(tracker_, "e-Asset",
                   fmt::format("{} : {}/{} : {}", shouldShowDialog ? "True" : "False", bundle, assetPath, extraLog));
  if (!extraLog.empty()) log_.Error(extraLog);
  if (!shouldShowDialog) return;
  // Without a token: it isn't an error dialog, and must not keep one from being shown.
  services_.Get<ISlotsTutorialManager>().Reset();
  // BeginFailure, which is passed over here, would have made these same two calls.
  waitingAlert_.StopNetworkRequestTimer();
  // WARNING (9) ranks below ERROR (10), so a failure that arrives meanwhile goes first. No
  // dismissed callback is given, so answering this dialog restarts the app too.
  ShowFailure(
      {.title = "DIALOG/ASSET_ERROR_TITLE",
       .message = "DIALOG/ASSET_ERROR_CONTENT",
       .button = "DIALOG/ASSET_ERROR_BUTTON",
       .messageParams = {bundle, assetPath, services_.Get<player::PlayerProgressManager>().GetAccountSupportCode()},
       .priority = DialogPriority::WARNING},
      nullptr);
}

}  // namespace velkor::ui
