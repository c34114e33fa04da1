/*
 * Sends the analytics event for an opened app, with flags for what opened it. Launches by a local
 * notification come from the bridge, through its signal or its stored flag; other causes are
 * passed straight to `LogAppOpen` by the caller.
 */
#include "platform/notification_bi_logger.h"

#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/i_event_tracker.h"
#include "base/log/log.h"
#include "platform/native_bridge.h"

namespace velkor::platform {

void NotificationBILogger::Init() {
  launches_ = bridge_.LaunchByLocalNotificationHandleEvent().AddListener([this] { LogLocalLaunch(); });
  log_.Debug("MetaBILogger -> Init");
  // A launch that was signalled before the line above subscribed is known only from the flag.
  if (bridge_.IsLaunchedByLocalNotification()) LogLocalLaunch();
}

void NotificationBILogger::LogLocalLaunch() {
  LogAppOpen({.byLocalNotification = true});
  // Resetting the flag keeps one launch from being reported again by a later check.
  bridge_.ResetLaunchByLocalNotification();
}

void NotificationBILogger::LogAppOpen(AppOpenCause cause) {
  analytics::AWSBIEventDetails details;
  details.localNotification = cause.byLocalNotification;
  details.remotePush = cause.byRemoteNotification;
  details.deeplink = cause.hasDeeplink;
  tracker_.LogEvent(analytics::BIEventsList::AppOpenEvent, details);

  const auto text = [](bool flag) { return flag ? "True" : "False"; };
  log_.Debug("LogAppOpen byLocalNotification={} byRemoteNotification={} hasDeeplink={}",
             text(cause.byLocalNotification), text(cause.byRemoteNotification), text(cause.hasDeeplink));
}

}  // namespace velkor::platform
