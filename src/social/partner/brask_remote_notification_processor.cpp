/*
 * Listens to the partner SDK's events for as long as the object lives and picks out three
 * notification types. Token registrations and received pushes are only logged, while the payload
 * of a clicked push goes on to the notification manager.
 */
#include "social/partner/brask_remote_notification_processor.h"

#include "base/log/log.h"
#include "platform/notifications/notification_manager.h"
#include "social/partner/brask_sdk_event_poller.h"

namespace velkor::social {

// `events_` is declared last, so the manager and the logger are set before the listener can use
// them.
BraskRemoteNotificationProcessor::BraskRemoteNotificationProcessor(BraskSdkEventPoller& poller,
                                                                   platform::NotificationManager& notifications,
                                                                   Named<Logger, "NOTIF"> log)
    : notifications_(notifications),
      log_(log),
      events_(poller.BraskEventSignal().AddListener([this](const BraskSdkEvent& event) { OnEvent(event); })) {}

void BraskRemoteNotificationProcessor::OnEvent(const BraskSdkEvent& event) {
  using enum brask::EventType;
  // Null if the event carries no push record; a click without one has nothing to hand over and is
  // dropped.
  const auto* push = event.As<brask::EventNotificationsPush>();
  if (event.type == NotificationsTokenRegistration) {
    log_.Info("EventNotificationsTokenRegistration received!");
  } else if (event.type == NotificationsPushReceived) {
    log_.Info("EventNotificationsPushReceived received!");
    if (push) log_.Info("OnPushReceived {}", push->payload);
  } else if (event.type == NotificationsPushClicked) {
    log_.Info("EventNotificationsPushClicked received!");
    if (!push) return;
    log_.Info("OnPushClicked {}", push->payload);
    notifications_.OnRemoteMessagesReceived(push->payload);
  }
}

}  // namespace velkor::social
