#include "games/core/game_reloader.h"

#include "sequencer/routing/event_action.h"
#include "sequencer/routing/i_action_router.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"

namespace velkor::games {

void GameReloader::Reload() {
  if (reloading_) return;
  reloading_ = std::make_shared<GameReloader*>(this);

  ui::GenericDialog dialog;
  dialog.title = "DIALOG/GENERIC_RESTART_TITLE";
  dialog.message = "DIALOG/GENERIC_RESTART_CONTENT";
  dialog.ok = "DIALOG/GENERIC_RESTART_BUTTON";
  dialog.hideCloseButton = true;
  dialog.okPressed = [reloading = std::weak_ptr(reloading_)](ui::Dialog&) {
    if (const auto self = reloading.lock())
      (*self)->router_.StartAction((*self)->action_.Get().WithIsReroutable(false));
  };
  dialogs_.ShowDialog(ui::DialogPriority::ERROR, dialog);
}

}  // namespace velkor::games
