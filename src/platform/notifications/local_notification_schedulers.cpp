/*
 * Collects what the planners in `reminders.h` need to know about the player, lets one of them make
 * the plan, and hands each reminder to `NotificationManager`. Both schedulers share
 * `ReadSituation` and `Schedule`; they differ in the planner, and in the unlocks and the
 * configuration that only the partner edition reads. The quests add their campaign notifications
 * last.
 */
#include "platform/notifications/local_notification_schedulers.h"

#include "base/log/log.h"
#include "base/reflect/fields.h"
#include "base/time/device_clock.h"
#include "platform/notifications/reminders.h"
#include "platform/platform_hooks.h"
#include "player/player_progress_manager.h"
#include "player/unlockables_manager.h"
#include "ui/client_config_loader.h"

namespace velkor::platform {
namespace {

using LocalNotificationSchedulersServices =
    Uses<DeviceClock, IHourlyBonusReminders, IPunchCardReminders, IQuestReminders, player::PlayerProgressManager>;

PlayerSituation ReadSituation(LocalNotificationSchedulersServices services) {
  const DateTime now = services.Get<DeviceClock>().UtcNow();
  // The day ends by the player's local clock, while `now` is UTC, so midnight is converted back
  // before subtracting. At 21:30 local time `timeUntilTomorrow` is 2 h 30 min.
  const DateTime midnight = now.ToLocal().Date() + std::chrono::days(1);
  const auto& player = services.Get<player::PlayerProgressManager>();
  return {.isDailyBonusAvailable = services.Get<IPunchCardReminders>().IsAvailableToday(),
          .timeUntilHourlyBonus = services.Get<IHourlyBonusReminders>().TimeUntilHourlyBonus(),
          .timeUntilTomorrow = midnight.ToUtc() - now,
          .credits = player.CreditsBalance(),
          .premium = player.PremiumBalance(),
          .premiumSilver = player.PremiumSilverBalance(),
          .premiumGold = player.PremiumGoldBalance(),
          .hasSagaQuest = services.Get<IQuestReminders>().HasActiveSagaQuest()};
}

// The manager replaces a notification of the same key, so of two reminders with one key the later
// in the plan stays. The campaign notifications are requested even when the plan is empty.
void Schedule(Uses<IQuestReminders, NotificationManager> services, const std::vector<Reminder>& plan) {
  Logger::Get("NOTIF").Info("Scheduling local notifications");
  auto& notifications = services.Get<NotificationManager>();
  for (const Reminder& reminder : plan) {
    notifications.ScheduleLocalNotification(reminder.key, reminder.messages, reminder.timeIntoFuture);
  }
  services.Get<IQuestReminders>().ScheduleCampaignNotifications();
}

}  // namespace

void DMLocalNotificationScheduler::ScheduleLocalNotifications() {
  Schedule(services_, PlanFixedReminders(ReadSituation(services_)));
}

void HQLocalNotificationScheduler::ScheduleLocalNotifications() {
  // `ReadSituation` leaves the two unlock flags alone. Only the configured plan looks at them, so
  // they are filled in here.
  PlayerSituation situation = ReadSituation(services_);
  const auto& unlocks = services_.Get<player::UnlockablesManager>();
  situation.hasBoostInventory = unlocks.IsGameOrMetaFeatureUnlock("BoostInventory");
  situation.hasGacha = unlocks.IsOptionalFeatureUnlock("Gacha");

  LocalNotificationConfig config;
  try {
    config = Read<LocalNotificationConfig>(services_.Get<ui::ClientConfigLoader>().LocalNotificationConfig());
  } catch (const JsonError& error) {
    // After this error `config` keeps its defaults, in which no item is enabled. The plan is then
    // empty, but `Schedule` still runs for the campaign notifications.
    Logger::Get("NOTIF").Error(error, "The document LocalNotification can't be read:");
  }
  Schedule(services_, PlanConfiguredReminders(situation, config));
}

}  // namespace velkor::platform
