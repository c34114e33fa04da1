#pragma once

#include "lobby/forward.h"
#include "ui/dialogs/dialog.h"

namespace velkor::lobby {

/// Explains the points that the dice game costs. Its button "NP-viewTicketsButton" leads to that game, or to its card
/// when it has to be downloaded; below the game's level, "NP-unlockText" names the level instead.
class TicketEducationDialog final
    : public With<ui::Dialog, GameManager, sequencer::GameManifestModel, sequencer::IActionRouter,
                  config::IAssetBundleLoader, ui::IMainController, sequencer::PresetEventActionLoader,
                  player::UnlockablesManager> {
 public:
  void OnFirstFrame() override;

 private:
  void ShowTicketView();
  void OnGoToLobby();
};

}  // namespace velkor::lobby
