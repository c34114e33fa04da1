/*
 * Declares one reminder scheduler per group of editions, both behind the interface that
 * `NotificationManager` calls when the app goes to the background. Neither keeps any state between
 * calls but its services.
 */
#pragma once

#include "platform/forward.h"
#include "platform/notifications/notification_manager.h"

namespace velkor::platform {

// These are only named in the `Uses` lists here, for which a declaration is enough.
class IHourlyBonusReminders;
class IPunchCardReminders;
class IQuestReminders;

/// For the social-network and regional editions: see `PlanFixedReminders`.
class DMLocalNotificationScheduler final : public ILocalNotificationScheduler {
 public:
  using Dependencies = Uses<DeviceClock, IHourlyBonusReminders, IPunchCardReminders, IQuestReminders,
                            NotificationManager, player::PlayerProgressManager>;

  INJECT(DMLocalNotificationScheduler(Dependencies services)) : services_(services) {}
  void ScheduleLocalNotifications() override;

 private:
  // Handed on to helpers that take shorter `Uses` lists, so a service that a helper asks for has
  // to be in `Dependencies` too.
  Dependencies services_;
};

/// For the partner edition: see `PlanConfiguredReminders`.
class HQLocalNotificationScheduler final : public ILocalNotificationScheduler {
 public:
  using Dependencies =
      Uses<ui::ClientConfigLoader, DeviceClock, IHourlyBonusReminders, IPunchCardReminders, IQuestReminders,
           NotificationManager, player::PlayerProgressManager, player::UnlockablesManager>;

  INJECT(HQLocalNotificationScheduler(Dependencies services)) : services_(services) {}
  void ScheduleLocalNotifications() override;

 private:
  Dependencies services_;
};

}  // namespace velkor::platform
