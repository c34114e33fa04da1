#pragma once

#include "base/reflect/inject.h"
#include "ui/forward.h"

#include <string_view>

namespace velkor::ui {

/// Remembers which dialogs the player has ever opened, for those on the watch list of the document "DialogMeta".
class DialogUtils {
 public:
  INJECT(DialogUtils(const ClientConfigLoader& configs, PlayerPrefs& prefs)) : configs_(configs), prefs_(prefs) {}

  void SetDialogOpenedFlag(std::string_view dialogId);
  bool GetDialogEverOpened(std::string_view dialogId) const;

 private:
  const ClientConfigLoader& configs_;
  PlayerPrefs& prefs_;
};

}  // namespace velkor::ui
