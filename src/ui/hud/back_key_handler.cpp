/*
 * Decides what one press of the Android back button does, by asking in a fixed order and stopping
 * at the first taker. Alerts and the dialog queue come first, then a running transition, open
 * panels and a disabled back arrow; only then does the press navigate back or, at home, possibly
 * offer to quit. A press that a transition or the disabled arrow blocks is dropped, not kept for
 * later.
 */
#include "ui/hud/back_key_handler.h"

#include "engine/device/device.h"
#include "framework/config_manager.h"
#include "framework/event_manager.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "ui/dialogs/alerts/i_alert_manager.h"
#include "ui/dialogs/dialog.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"
#include "ui/dialogs/interruptions.h"
#include "ui/navigation/i_main_controller.h"
#include "ui/view_locker_manager.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::ui {

BackKeyHandler::BackKeyHandler(Lazy<IMainController> navigation, IAlertManager& alerts, IDialogQueueManager& queue,
                               Interruptions& interruptions, ILegacyDialogFactory& dialogs, ViewLockerManager& locker,
                               EventManager& events, const sequencer::PresetEventActionLoader& presets,
                               ConfigManager& config, Device& device, Named<Logger, "VIEW"> log)
    : navigation_(navigation),
      alerts_(alerts),
      queue_(queue),
      interruptions_(interruptions),
      dialogs_(dialogs),
      locker_(locker),
      events_(events),
      presets_(presets),
      config_(config),
      device_(device),
      log_(log) {}

void BackKeyHandler::ProcessAndroidBackButton(const BaseButton* backButton) {
  // The queue is asked only if no alert took the press.
  if (alerts_.OnAndroidBackButtonPressed() || queue_.OnAndroidBackButtonPressed()) return;
  if (navigation_->IsTransitioning()) return log_.Debug("Blocking android back button during transition");
  if (interruptions_.IsAnythingOpen()) return interruptions_.ClosePanels();
  // A null button means that there is no arrow to respect, and the press goes on.
  if (backButton && !backButton->IsAcceptingInput()) {
    return log_.Debug("Blocking android back button because back arrow button is disabled");
  }
  if (!IsHome()) return events_.transitionToPreviousSignal.Dispatch();
  // The locker gets the press only at home, where it can keep the quit dialog from appearing.
  if (!locker_.OnAndroidBackButtonPressed()) OfferToQuit();
}

bool BackKeyHandler::IsHome() const {
  const sequencer::EventAction* current = navigation_->GetCurrentAction();
  // Without a current action there is no screen to leave, so this counts as home and the press
  // doesn't dispatch a transition.
  return !current || current->Matches(presets_.GetActionFromPreset(sequencer::EventActionPreset::Home), false);
}

void BackKeyHandler::OfferToQuit() {
  const bool isBooting = !navigation_->GetCurrentAction();  // there may be no bundles yet
  const EditionTraits& edition = config_.Config().edition;
  if (isBooting || edition.quitDialog.empty()) return ShowQuitDialog();
  // The generic dialog is handed over as the fallback for the edition's own.
  dialogs_.ShowDialogInAssetBundle(
      DialogPriority::WARNING, edition.publisherBundle, edition.quitDialog,
      [this](Dialog& dialog) { dialog.SetOkCallback([this](Dialog&) { device_.Quit(); }); },
      [this] { ShowQuitDialog(); });
}

void BackKeyHandler::ShowQuitDialog() {
  GenericDialog dialog;
  dialog.title = "DIALOG/QUIT_GAME_TITLE";
  dialog.message = "DIALOG/QUIT_GAME_CONTENT";
  dialog.ok = "META/UI_YES_BUTTON";
  dialog.cancel = "META/UI_NO_BUTTON";
  dialog.hideCloseButton = true;
  dialog.okPressed = [this](Dialog&) { device_.Quit(); };
  dialog.shown = [](Dialog& shown) { shown.SetAllowCloseByEscapeKey(true); };  // a second press stays
  dialogs_.ShowDialog(DialogPriority::WARNING, dialog);
}

}  // namespace velkor::ui
