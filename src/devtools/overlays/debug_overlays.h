#pragma once

#include "base/log/log_history.h"
#include "base/reflect/inject.h"
#include "devtools/forward.h"
#include "devtools/overlays/log_viewer.h"
#include "engine/scene/ref.h"

namespace velkor::devtools {

/// Shows and hides the small diagnostic windows, and keeps the log for its viewer from the start.
class DebugOverlays {
 public:
  using Dependencies = Uses<config::Localizer, LogViewerServices, ui::ViewportManager>;

  INJECT(DebugOverlays(Dependencies services)) : services_(services) {}

  /// The frame rate, and the button that counts errors and opens the log viewer.
  void ToggleFPSCounterAndConsole();
  /// The memory overlay.
  void ToggleDetectLeaks();
  void ToggleSimpleLanguage();

 private:
  Dependencies services_;
  LogHistory history_;
  Ref<GameObject> fpsCounter_, reporter_, detectLeaks_, simpleLanguage_;
};

}  // namespace velkor::devtools
