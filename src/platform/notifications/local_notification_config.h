#pragma once

#include "base/time/date_time.h"
#include "platform/forward.h"

#include <string>
#include <vector>

namespace velkor::platform {

/// One wording of a notification, as text keys.
struct NotificationMessageConfig {
  std::string titleKey, messageKey;
};
void Describe(Fields& f, NotificationMessageConfig& c);

using NotificationMessages = std::vector<NotificationMessageConfig>;

struct LocalNotificationItem {
  bool enabled = false;
  std::string messageKey;  // identifies the scheduled notification
  NotificationMessages messageConfigs;
  std::vector<TimeSpan> times;  // most items use only the first
};
void Describe(Fields& f, LocalNotificationItem& i);

/// The document "LocalNotification": the partner edition's reminders.
struct LocalNotificationConfig {
  LocalNotificationItem dailyBonusPending, dailyBonusMessage, hourlyBonusPending, hourlyBonusMessage;
  LocalNotificationItem shortTermInactive, longTermInactive;
  // At most one of these is scheduled, with the key and the delay below.
  LocalNotificationItem challengeInProgress, ftuePlayBooster, ftuePlayMore, spendChips, spendGems;
  std::string hour23MessageKey;
  TimeSpan hour23Time{};
};
void Describe(Fields& f, LocalNotificationConfig& c);

}  // namespace velkor::platform
