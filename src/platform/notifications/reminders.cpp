/*
 * Works out which reminders a player should get, from a snapshot of the player's situation and,
 * for the configured plan, the settings document. Nothing is scheduled here: the result is a list
 * of keys, messages and delays counted from now. Reminders that exclude each other are chosen by
 * `if` chains whose first match wins, so the order of the branches is their priority.
 */
#include "platform/notifications/reminders.h"

#include <fmt/core.h>

namespace velkor::platform {

using namespace std::chrono_literals;

namespace {

// Both plans compare with `>`, so exactly 10,000,000 credits isn't enough.
constexpr int kManyChips = 10'000'000;

/// The text keys "NOTIF/<message>1" to "NOTIF/<message><count>", under one title.
NotificationMessages Messages(std::string_view title, std::string_view message, int count) {
  NotificationMessages messages;
  for (int i = 1; i <= count; ++i) {
    messages.push_back({fmt::format("NOTIF/{}_TITLE", title), fmt::format("NOTIF/{}{}", message, i)});
  }
  return messages;
}

// False without a known time, which is not the same as a bonus that is still to come.
bool IsHourlyBonusReady(const PlayerSituation& player) {
  return player.timeUntilHourlyBonus && *player.timeUntilHourlyBonus <= 0s;
}

// Locked features come before quests and balances, so a player without the boost inventory gets
// that item whatever the balance. For gems one balance is enough: 200 silver with no other premium
// will do. The result points into `config`, and is null when nothing fits.
const LocalNotificationItem* ChooseHour23Item(const PlayerSituation& player, const LocalNotificationConfig& config) {
  if (!player.hasBoostInventory) return &config.ftuePlayBooster;
  if (!player.hasGacha) return &config.ftuePlayMore;
  if (player.hasSagaQuest) return &config.challengeInProgress;
  if (player.credits > kManyChips) return &config.spendChips;
  if (player.premium >= 600 || player.premiumSilver >= 200 || player.premiumGold >= 150) return &config.spendGems;
  return nullptr;
}

}  // namespace

std::vector<Reminder> PlanFixedReminders(const PlayerSituation& player) {
  std::vector<Reminder> plan;
  // At most one of these three is planned, and a waiting daily bonus hides both hourly ones. With
  // 2 h left until the hourly bonus, its reminder comes after 2 h 30 min.
  if (player.isDailyBonusAvailable) {
    plan.push_back({"DailyBonusPending", Messages("DAILY_BONUS", "DAILY_BONUS_PENDING", 1), 30min});
  } else if (IsHourlyBonusReady(player)) {
    plan.push_back({"HourlyBonusPending", Messages("HOURLY_BONUS", "HOURLY_BONUS_PENDING", 1), 30min});
  } else if (player.timeUntilHourlyBonus) {
    plan.push_back({"HourlyBonusAvailable", Messages("HOURLY_BONUS", "HOURLY_BONUS_MESSAGE", 9),
                    *player.timeUntilHourlyBonus + 30min});
  }
  // Planned in every case, for 18 hours after local midnight: at 21:30 the delay is 2 h 30 min +
  // 18 h = 20 h 30 min.
  plan.push_back(
      {"DailyBonusAvailable", Messages("DAILY_BONUS", "DAILY_BONUS_MESSAGE", 9), player.timeUntilTomorrow + 18h});

  // Both branches use the key "Hour23", and chips win over gems when both balances are high.
  if (player.credits > kManyChips) {
    plan.push_back({"Hour23", Messages("INACTIVITY", "USE_CHIPS_MSG", 3), 23h});
  } else if (player.premium >= 300) {
    plan.push_back({"Hour23", Messages("INACTIVITY", "USE_GEMS_MSG", 3), 23h});
  }
  return plan;
}

std::vector<Reminder> PlanConfiguredReminders(const PlayerSituation& player, const LocalNotificationConfig& config) {
  std::vector<Reminder> plan;
  // Leaves out an item that is disabled or has no times, so `times[0]` exists. With `start` at 2 h
  // 30 min and a first time of 10 h, the delay is 12 h 30 min.
  const auto add = [&plan](const LocalNotificationItem& item, TimeSpan start) {
    if (item.enabled && !item.times.empty())
      plan.push_back({item.messageKey, item.messageConfigs, start + item.times[0]});
  };
  if (player.isDailyBonusAvailable) {
    add(config.dailyBonusPending, 0s);
  } else if (IsHourlyBonusReady(player)) {
    add(config.hourlyBonusPending, 0s);
  }
  // An empty optional compares as less than any value, so the time is read only when there is one.
  // Unlike in the fixed plan, this can be added next to a pending daily bonus.
  if (player.timeUntilHourlyBonus > 0s) add(config.hourlyBonusMessage, *player.timeUntilHourlyBonus);
  if (!player.isDailyBonusAvailable) add(config.dailyBonusMessage, player.timeUntilTomorrow);

  const LocalNotificationItem* nudge = ChooseHour23Item(player, config);
  // The item supplies only its messages; key and delay are the shared Hour23 ones. If the chosen
  // item is disabled, no other takes its place.
  if (nudge && nudge->enabled && !nudge->messageConfigs.empty()) {
    plan.push_back({config.hour23MessageKey, nudge->messageConfigs, config.hour23Time});
  }

  add(config.shortTermInactive, player.timeUntilTomorrow);
  if (!config.longTermInactive.enabled) return plan;
  for (const TimeSpan time : config.longTermInactive.times) {
    // The time is part of the key, so that several idle reminders don't replace each other. With 2
    // h 30 min until midnight, a time of 72 h gives a delay of 74 h 30 min.
    plan.push_back({"Idle" + ToText(time), config.longTermInactive.messageConfigs, player.timeUntilTomorrow + time});
  }
  return plan;
}

}  // namespace velkor::platform
