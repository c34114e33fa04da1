/*
 * Stores a flag in the player's preferences when a watched dialog first opens, and reads it back.
 */
#include "ui/dialogs/dialog_utils.h"

#include "framework/prefs/player_prefs.h"
#include "sequencer/ombr_config.h"
#include "ui/client_config_loader.h"

#include <algorithm>

namespace velkor::ui {

void DialogUtils::SetDialogOpenedFlag(std::string_view dialogId) {
  const auto& watched = configs_.DialogMetaConfig().dialogFirstTimeOpenWatchList;
  // The flag is written once; later openings return here and cause no save.
  if (std::ranges::find(watched, dialogId) == watched.end() || GetDialogEverOpened(dialogId)) return;
  prefs_.SetBool(GetDialogEverOpenedKey(dialogId), true);
  prefs_.DelaySave();
}

bool DialogUtils::GetDialogEverOpened(std::string_view dialogId) const {
  return prefs_.GetBool(GetDialogEverOpenedKey(dialogId));
}

}  // namespace velkor::ui
