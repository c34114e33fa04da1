#pragma once

#include "base/async/subscription.h"
#include "base/reflect/inject.h"

namespace velkor::platform {

/// Reports each screenshot that the player takes, with the screen and the dialog that it shows.
class ScreenshotHandler {
 public:
  INJECT(ScreenshotHandler(Services& services)) : services_(services) {}
  void Init();

 private:
  void LogScreenshot() const;

  Services& services_;
  Subscription screenshots_;
};

}  // namespace velkor::platform
