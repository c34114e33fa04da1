#pragma once

#include "base/async/subscription.h"
#include "base/reflect/inject.h"
#include "social/forward.h"

namespace velkor::social {

struct BraskSdkEvent;

/// Hands the push messages that the player opens to the notification manager.
class BraskRemoteNotificationProcessor {
 public:
  INJECT(BraskRemoteNotificationProcessor(BraskSdkEventPoller& poller, platform::NotificationManager& notifications,
                                          Named<Logger, "NOTIF"> log));

 private:
  void OnEvent(const BraskSdkEvent& event);

  platform::NotificationManager& notifications_;
  Logger& log_;
  Subscription events_;
};

}  // namespace velkor::social
