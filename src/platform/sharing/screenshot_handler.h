#pragma once

#include "base/async/subscription.h"
#include "base/reflect/inject.h"
#include "platform/forward.h"

namespace velkor::platform {

/// Reports each screenshot that the player takes, with the screen and the dialog that it shows.
class ScreenshotHandler {
 public:
  using Dependencies =
      Uses<FeatureRegistry, ui::IDialogQueueManager, analytics::IEventTracker, ui::IMainController, NativeBridge>;

  INJECT(ScreenshotHandler(Dependencies services)) : services_(services) {}
  void Init();

 private:
  void LogScreenshot() const;

  Dependencies services_;
  Subscription screenshots_;
};

}  // namespace velkor::platform
