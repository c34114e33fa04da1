/*
 * Asks the player to restart, then either reopens the game or restarts the application.
 */
#include "games/core/game_reloader.h"

#include "framework/event_manager.h"
#include "framework/game_manager.h"
#include "sequencer/routing/event_action.h"
#include "sequencer/routing/i_action_router.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"

namespace velkor::games {

void GameReloader::Reload() {
  if (reloading_) return;
  // Stays set from here on, so later calls return early. The dialog holds it weakly: once this
  // object is gone, the button does nothing.
  reloading_ = std::make_shared<GameReloader*>(this);

  ui::GenericDialog dialog;
  dialog.title = "DIALOG/GENERIC_RESTART_TITLE";
  dialog.message = "DIALOG/GENERIC_RESTART_CONTENT";
  dialog.ok = "DIALOG/GENERIC_RESTART_BUTTON";
  dialog.hideCloseButton = true;
  dialog.okPressed = [reloading = std::weak_ptr(reloading_)](ui::Dialog&) {
    if (const auto self = reloading.lock()) (*self)->Reopen();
  };
  dialogs_.ShowDialog(ui::DialogPriority::ERROR, dialog);
}

void GameReloader::Reopen() {
  constexpr int kReloadsPerRestart = 3;
  // Counts before it tests: presses 1 and 2 reopen the game, press 3 restarts.
  if (++games_.reloads % kReloadsPerRestart == 0) {
    events_.restartAppWithStartup.Dispatch();
  } else {
    router_.StartAction(action_.Get().WithIsReroutable(false));
  }
}

}  // namespace velkor::games
