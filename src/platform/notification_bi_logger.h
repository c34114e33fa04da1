#pragma once

#include "base/async/subscription.h"
#include "base/reflect/inject.h"
#include "platform/forward.h"

namespace velkor::platform {

struct AppOpenCause {
  bool byLocalNotification = false, byRemoteNotification = false, hasDeeplink = false;
};

/// Reports that a notification or a link opened the app.
class NotificationBILogger {
 public:
  INJECT(NotificationBILogger(NativeBridge& bridge, analytics::IEventTracker& tracker, Named<Logger, "NOTIF"> log))
      : bridge_(bridge), tracker_(tracker), log_(log) {}

  /// Reports launches by a local notification, also one that has already happened.
  void Init();
  void LogAppOpen(AppOpenCause cause);

 private:
  void LogLocalLaunch();

  NativeBridge& bridge_;
  analytics::IEventTracker& tracker_;
  Logger& log_;
  Subscription launches_;
};

}  // namespace velkor::platform
