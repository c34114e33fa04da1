/*
 * Turns failure signals, unhandled exceptions and network errors into dialogs with a single
 * button. There are two kinds. EndPlay shows one dialog at a time for failures that end play, most
 * of which lead to a restart. ShowNetworkDialog gathers the actions of failed calls in a list and
 * runs them all on one press. The two watch each other's state: no network dialog opens over an
 * end of play, and the list is cleared once a restart makes it pointless.
 */
#include "startup/failure_dialogs.h"

#include "base/log/log.h"
#include "engine/device/device.h"
#include "framework/config_manager.h"
#include "framework/event_manager.h"
#include "network/session_controller.h"
#include "platform/persistent_player_prefs_manager.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"
#include "ui/sound/sound_manager.h"

#include <utility>

namespace velkor::startup {

FailureDialogs::FailureDialogs(CoroutineRunner& runner, EventManager& events, ui::ILegacyDialogFactory& dialogs,
                               ui::SoundManager& sounds, Device& device, ConfigManager& config,
                               Lazy<network::SessionController> session, platform::PersistentPlayerPrefsManager& prefs,
                               Named<Logger, "DIALOG"> log)
    : events_(events),
      dialogs_(dialogs),
      sounds_(sounds),
      device_(device),
      config_(config),
      session_(session),
      prefs_(prefs),
      log_(log),
      tasks_(runner) {
  // Copied into the listeners below. It dispatches the same signal that the boot or the restarter
  // listens to.
  const Action restart = [this] { events_.restartAppWithStartup.Dispatch(); };
  failures_ += events.fatalFailureSignal.AddListener(
      [this, restart] { EndPlay({"DIALOG/CONNECTION_ERROR_TITLE", "DIALOG/CONNECTION_ERROR_CONTENT"}, restart); });
  failures_ += events.serverMaintenanceSignal.AddListener(
      [this, restart] { EndPlay({"DIALOG/SERVER_MAINTENANCE_TITLE", "DIALOG/SERVER_MAINTENANCE_CONTENT"}, restart); });
  failures_ += events.upgradeRequiredSignal.AddListener([this] { AskForUpgrade(); });
  failures_ += events.accountResetSignal.AddListener([this] {
    EndPlay({"DIALOG/ACCOUNT_RESET_TITLE", "DIALOG/ACCOUNT_RESET_CONTENT", "META/UI_RESET_BUTTON"},
            [this] { ResetAccount(); });
  });
  // Runs as a task, since it waits for the press before it asks for the restart.
  failures_ += events.multipleDeviceActivitySignal.AddListener([this] { return tasks_.Start(CoTellOfOtherDevice()); });
}

// Both kinds of dialog come through here. The close button is hidden, so the action passed in is
// the only way on.
void FailureDialogs::Show(const Notice& notice, Action pressed) {
  sounds_.StopAllLoopingSoundEffects();
  ui::GenericDialog dialog;
  dialog.title = notice.title;
  dialog.message = notice.message;
  // Read when the dialog is shown, so it carries the support code of the session at that moment.
  dialog.messageParams = {session_->Session().accountSupportCode};
  dialog.messageWrapText = true;
  dialog.ok = notice.button;
  dialog.hideCloseButton = true;
  dialog.okPressed = [pressed = std::move(pressed)](ui::Dialog&) { pressed(); };
  dialogs_.ShowDialog(ui::DialogPriority::ERROR, dialog);
}

/// Once until the player has pressed: calls that fail together mostly do so for one reason, and after the restart a
/// second dialog would end play again.
void FailureDialogs::EndPlay(const Notice& notice, Action pressed) {
  // The weak pointer is alive as long as the open dialog's callback holds the action. A further
  // failure until then is dropped along with its action.
  if (!endOfPlay_.expired()) return;
  const auto end = std::make_shared<Action>(std::move(pressed));
  endOfPlay_ = end;
  Show(notice, [this, end] {
    // Reset before the action runs, because the action may open the next dialog: AskForUpgrade
    // does, and would otherwise be turned away.
    endOfPlay_.reset();
    (*end)();
    // If the action opened another end of play, or a network dialog is still open, the waiting
    // actions are kept for that press.
    const bool isOver = endOfPlay_.expired() && !isNetworkDialogOpen_;
    if (isOver) waiting_.clear();  // what they would have tried again, the restart does
  });
}

/// The last that can be done for a task that failed.
void FailureDialogs::Handle(const std::exception_ptr& error) {
  // Logged in any case, even when a dialog is already open and EndPlay shows no other.
  log_.Error(error, "Exception");
  EndPlay({"DIALOG/GENERIC_ERROR_TITLE", "DIALOG/GENERIC_ERROR_CONTENT", "DIALOG/GENERIC_ERROR_BUTTON"},
          [this] { events_.restartAppWithStartup.Dispatch(); });
}

// The way out is the store, not a restart. After each press the dialog opens again, so play can't
// go on in this version.
void FailureDialogs::AskForUpgrade() {
  const bool isKorean = config_.Config().appName.ends_with("KO");
  EndPlay({"DIALOG/NEW_VERSION_TITLE", isKorean ? "DIALOG/NEW_VERSION_CONTENT_KO" : "DIALOG/NEW_VERSION_CONTENT",
           "META/UI_UPDATE_BUTTON"},
          [this] {
            device_.OpenAddress(config_.Config().AppStoreUrl());
            AskForUpgrade();
          });
}

/// The server knows this account no more: the restart makes another.
void FailureDialogs::ResetAccount() {
  // Both must be done before the restart is asked for, or the new boot could start from the old
  // account's data.
  prefs_.ClearNonPersistentPrefs();
  session_->SessionExpired();
  events_.restartAppWithStartup.Dispatch();
}

// The button only gives the answer; the restart is dispatched from this task. If EndPlay turns the
// notice down, the action is destroyed with its giver, hence the test of the result.
Task<> FailureDialogs::CoTellOfOtherDevice() {
  Answer<> pressed;
  EndPlay({"DIALOG/MULTIPLE_DEVICE_TITLE", "DIALOG/MULTIPLE_DEVICE_CONTENT", "DIALOG/MULTIPLE_DEVICE_BUTTON"},
          [giver = pressed.Giver()] { giver(); });
  if (co_await pressed) events_.restartAppWithStartup.Dispatch();
}

// Three calls that fail together show one dialog, with the first one's text, and one press runs
// all three actions.
void FailureDialogs::ShowNetworkDialog(const Notice& notice, Action pressed) {
  waiting_.push_back(std::move(pressed));
  if (isNetworkDialogOpen_ || !endOfPlay_.expired()) return;
  isNetworkDialogOpen_ = true;
  Show(notice, [this] {
    // Cleared before the actions run, so that a retry that fails at once can open a new dialog.
    // The list is swapped out for the same reason: actions added meanwhile go into a fresh one and
    // don't disturb the loop.
    isNetworkDialogOpen_ = false;
    for (const Action& action : std::exchange(waiting_, {})) {
      // An empty action may be passed by a caller that has nothing to do afterwards.
      if (action) action();
    }
  });
}

// With no close button there is nothing to cancel, so only the retry is kept.
void FailureDialogs::ShowNetworkTimeoutDialog(Action retry, Action) {
  ShowNetworkDialog({"DIALOG/CONNECTION_TIMEOUT_TITLE", "DIALOG/CONNECTION_TIMEOUT_CONTENT"}, std::move(retry));
}

void FailureDialogs::ShowNetworkErrorDialog(Action dismissed) {
  ShowNetworkDialog({"DIALOG/CONNECTION_ERROR_TITLE", "DIALOG/CONNECTION_ERROR_CONTENT"}, std::move(dismissed));
}

void FailureDialogs::ShowNetworkUnreachableDialog(Action retry, Action) {
  ShowNetworkDialog({"DIALOG/CONNECTION_MISSING_TITLE", "DIALOG/CONNECTION_MISSING_CONTENT"}, std::move(retry));
}

void FailureDialogs::ShowCoreUserForgottenDialog(Action dismissed) {
  ShowNetworkDialog({"DIALOG/CORE_USER_FORGOTTEN_TITLE", "DIALOG/CORE_USER_FORGOTTEN_CONTENT"}, std::move(dismissed));
}

}  // namespace velkor::startup
