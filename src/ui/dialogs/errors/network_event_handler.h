#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "base/text/format.h"
#include "framework/context.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/dialogs/system_dialogs.h"
#include "ui/forward.h"

#include <exception>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace velkor::ui {

class WaitingAlertController;

/// Shows the failures that end play: each has a dialog with one button, and most lead to a restart. Requests that fail
/// together mostly do so for one reason, so there is one such dialog at a time and further failures are only logged.
class NetworkEventHandler final : public IExceptionHandler {
 public:
  using Dependencies =
      Uses<ConfigManager, Device, IDialogQueueManager, ISlotsTutorialManager, player::PlayerProgressManager,
           network::SessionController, SoundManager, SystemDialogsServices>;

  INJECT(NetworkEventHandler(CoroutineRunner& runner, Dependencies services, EventManager& events,
                             WaitingAlertController& waitingAlert, ILegacyDialogFactory& dialogs,
                             analytics::IEventTracker& tracker, config::IAssetBundleLoader& bundles,
                             Named<Logger, "DIALOG"> log));

  /// The last resort for a task that failed.
  void Handle(const std::exception_ptr& error) override;

  struct Failure {
    std::string title, message, button = "META/UI_OK_BUTTON";
    std::vector<FormatArgument> messageParams = {};
    DialogPriority priority = DialogPriority::ERROR;
    std::function<void()> dismissed = {};  // restarts the app when empty
  };
  void ShowFailure(Failure failure);

 private:
  /// Returns a token that represents the failure until the player has answered it; null while there is one already.
  std::shared_ptr<void> BeginFailure();
  void ShowFailure(Failure failure, std::shared_ptr<void> token);
  void ShowConnectionFailure(Failure failure);
  void Restart();
  void ShowUpgradeRequiredDialog();
  void ShowAccountResetDialog();
  Task<> CoShowMultipleDeviceActivityDialog();
  void ShowAssetBundleErrorAlert(const std::string& bundle, const std::string& assetPath, const std::string& extraLog,
                                 bool shouldShowDialog);

  Dependencies services_;
  EventManager& events_;
  WaitingAlertController& waitingAlert_;
  ILegacyDialogFactory& dialogs_;
  analytics::IEventTracker& tracker_;
  Logger& log_;
  std::weak_ptr<void> failure_;
  Subscriptions subscriptions_;
  TaskScope tasks_;
};

}  // namespace velkor::ui
