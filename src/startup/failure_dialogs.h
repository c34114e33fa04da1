/*
 * Declares the one object that handles both exceptions from tasks and errors from network calls,
 * and that also listens to failure signals from its construction on. Both routes share the state
 * that keeps dialogs from piling up, which is why they live in one class.
 */
#pragma once

#include "base/async/answer.h"
#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "framework/context.h"
#include "network/i_network_error_handler.h"

#include <exception>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace velkor {
class ConfigManager;
class Device;
class EventManager;
class Logger;
class PlayerPrefs;
}  // namespace velkor
namespace velkor::network {
class SessionController;
}
namespace velkor::platform {
class PersistentPlayerPrefsManager;
}
namespace velkor::ui {
class ILegacyDialogFactory;
class SoundManager;
}  // namespace velkor::ui

namespace velkor::startup {

/// Tells the player what has failed and what to press. Every way out leads on: to another attempt, or to a restart.
class FailureDialogs final : public IExceptionHandler, public network::INetworkErrorHandler {
 public:
  INJECT(FailureDialogs(CoroutineRunner& runner, EventManager& events, ui::ILegacyDialogFactory& dialogs,
                        ui::SoundManager& sounds, Device& device, ConfigManager& config,
                        Lazy<network::SessionController> session, platform::PersistentPlayerPrefsManager& prefs,
                        Named<Logger, "DIALOG"> log));

  // Reached with the exception of a failed task; offers a restart.
  void Handle(const std::exception_ptr& error) override;

  // Of these four, each ends in ShowNetworkDialog, so they share one dialog and one list of
  // actions.
  void ShowNetworkTimeoutDialog(Action retry, Action cancel) override;
  void ShowNetworkErrorDialog(Action dismissed) override;
  void ShowNetworkUnreachableDialog(Action retry, Action cancel) override;
  void ShowCoreUserForgottenDialog(Action dismissed) override;

 private:
  // The notice owns no text. Its views point to string literals, which last as long as the
  // program.
  struct Notice {
    std::string_view title, message, button = "META/UI_OK_BUTTON";
  };
  // Shows without asking whether another dialog is open: that is for EndPlay and ShowNetworkDialog
  // to decide.
  void Show(const Notice& notice, Action pressed);
  void EndPlay(const Notice& notice, Action pressed);
  void ShowNetworkDialog(const Notice& notice, Action pressed);
  void AskForUpgrade();
  void ResetAccount();
  Task<> CoTellOfOtherDevice();

  EventManager& events_;
  ui::ILegacyDialogFactory& dialogs_;
  ui::SoundManager& sounds_;
  Device& device_;
  ConfigManager& config_;
  // Lazy, so the session controller is looked up on use and needn't exist when this object is
  // made.
  Lazy<network::SessionController> session_;
  platform::PersistentPlayerPrefsManager& prefs_;
  Logger& log_;
  std::vector<Action> waiting_;  // for the player to press
  // Set when the dialog is shown and cleared by its press, before the waiting actions run.
  bool isNetworkDialogOpen_ = false;
  std::weak_ptr<Action> endOfPlay_;  // lasts as long as the dialog that tells of one
  // Ends the listening when this object goes, since the listeners hold a pointer to it.
  Subscriptions failures_;
  // Last, so destroyed first: a task that waits for a press uses the members above.
  TaskScope tasks_;
};

}  // namespace velkor::startup
