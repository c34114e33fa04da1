#pragma once

#include "base/reflect/inject.h"
#include "framework/source.h"

#include <memory>

namespace velkor::sequencer {
class EventAction;
class IActionRouter;
}  // namespace velkor::sequencer
namespace velkor::ui {
class ILegacyDialogFactory;
}

namespace velkor::games {

/// Reopens this context's game when it can't go on.
class GameReloader {
 public:
  INJECT(GameReloader(const Source<sequencer::EventAction>& action, sequencer::IActionRouter& router,
                      ui::ILegacyDialogFactory& dialogs))
      : action_(action), router_(router), dialogs_(dialogs) {}

  /// For every result code but the server's success.
  static bool ShouldReload(int resultCode) { return resultCode != 1; }

  /// Shows the restart dialog, once however often it is called. Its only button opens the game again.
  void Reload();

 private:
  const Source<sequencer::EventAction>& action_;
  sequencer::IActionRouter& router_;
  ui::ILegacyDialogFactory& dialogs_;
  std::shared_ptr<GameReloader*> reloading_;  // the dialog may outlive this context
};

}  // namespace velkor::games
