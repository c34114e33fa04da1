#pragma once

#include "base/decimal.h"
#include "platform/notifications/local_notification_config.h"

#include <optional>
#include <string>
#include <vector>

namespace velkor::platform {

/// What the choice of reminders depends on, at the moment when the player leaves.
struct PlayerSituation {
  bool isDailyBonusAvailable = false;
  std::optional<TimeSpan> timeUntilHourlyBonus = {};  // zero or less: ready; empty: the player has none
  TimeSpan timeUntilTomorrow{};                       // local midnight
  Decimal credits = 0, premium = 0, premiumSilver = 0, premiumGold = 0;
  bool hasBoostInventory = true, hasGacha = true, hasSagaQuest = false;
};

struct Reminder {
  std::string key;
  NotificationMessages messages;
  TimeSpan timeIntoFuture;
};

/// The reminders of the social-network and regional editions, with built-in times and text keys.
std::vector<Reminder> PlanFixedReminders(const PlayerSituation& player);
/// The reminders of the partner edition. An item without times is skipped.
std::vector<Reminder> PlanConfiguredReminders(const PlayerSituation& player, const LocalNotificationConfig& config);

}  // namespace velkor::platform
