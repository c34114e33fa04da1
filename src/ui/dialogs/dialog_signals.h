#pragma once

#include "base/async/signal.h"

namespace velkor::ui {

class IActiveDialog;

/// Shared by all contexts.
struct DialogSignals {
  Signal<IActiveDialog&> dialogOpened;
  Signal<IActiveDialog&> dialogClosed;  // when it starts to close
  Signal<> allDialogsClosed;
  /// A request: open dialogs and alerts act as if OK had been pressed.
  Signal<> autoDismissDialog;
};

}  // namespace velkor::ui
