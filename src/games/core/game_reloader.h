#pragma once

#include "base/reflect/inject.h"
#include "framework/source.h"
#include "games/forward.h"

#include <memory>

namespace velkor::games {

/// Reopens this context's game when it can't go on.
class GameReloader {
 public:
  INJECT(GameReloader(const Source<sequencer::EventAction>& action, sequencer::IActionRouter& router,
                      ui::ILegacyDialogFactory& dialogs, GameManager& games, EventManager& events))
      : action_(action), router_(router), dialogs_(dialogs), games_(games), events_(events) {}

  /// For every result code but the server's success.
  static bool ShouldReload(int resultCode) { return resultCode != 1; }

  /// Shows the restart dialog, once however often it is called. Its only button opens the game again. Every third
  /// time it restarts the application instead, which drops cached documents and leads out of a game that always fails.
  void Reload();

 private:
  void Reopen();

  const Source<sequencer::EventAction>& action_;
  sequencer::IActionRouter& router_;
  ui::ILegacyDialogFactory& dialogs_;
  GameManager& games_;
  EventManager& events_;
  std::shared_ptr<GameReloader*> reloading_;  // the dialog may outlive this context
};

}  // namespace velkor::games
