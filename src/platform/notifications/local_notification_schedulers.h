#pragma once

#include "platform/notifications/notification_manager.h"

namespace velkor::platform {

/// For the social-network and regional editions: see `PlanFixedReminders`.
class DMLocalNotificationScheduler final : public ILocalNotificationScheduler {
 public:
  INJECT(DMLocalNotificationScheduler(Services& services)) : services_(services) {}
  void ScheduleLocalNotifications() override;

 private:
  Services& services_;
};

/// For the partner edition: see `PlanConfiguredReminders`.
class HQLocalNotificationScheduler final : public ILocalNotificationScheduler {
 public:
  INJECT(HQLocalNotificationScheduler(Services& services)) : services_(services) {}
  void ScheduleLocalNotifications() override;

 private:
  Services& services_;
};

}  // namespace velkor::platform
