/*
 * Ties the fields of the reminder settings to their names in the JSON document. `Read` in the
 * partner edition's scheduler goes through these descriptions, from the whole document down to
 * each item and its messages.
 */
#include "platform/notifications/local_notification_config.h"

#include "base/reflect/fields.h"

namespace velkor::platform {

void Describe(Fields& f, NotificationMessageConfig& c) {
  // Both keys are marked as required, unlike the fields of the other two descriptions.
  f.Required("TitleKey", c.titleKey).Required("MessageKey", c.messageKey);
}

void Describe(Fields& f, LocalNotificationItem& i) {
  // The quoted names are looked up in the document, so "MesageKey" has to be spelled here just as
  // it is there.
  f("Enabled", i.enabled)("MesageKey", i.messageKey)("MessageConfigs", i.messageConfigs)("Times", i.times);
}

void Describe(Fields& f, LocalNotificationConfig& c) {
  f("DailyBonusPending", c.dailyBonusPending)("DailyBonusMessage", c.dailyBonusMessage);
  f("HourlyBonusPending", c.hourlyBonusPending)("HourlyBonusMessage", c.hourlyBonusMessage);
  f("LongTermInactive", c.longTermInactive)("ChallengeInProgress", c.challengeInProgress);
  f("FtuePlayBooster", c.ftuePlayBooster)("FtuePlayMore", c.ftuePlayMore);
  f("SpendChips", c.spendChips)("SpendGems", c.spendGems)("ShortTermInactive", c.shortTermInactive);
  f("Hour23MessageKey", c.hour23MessageKey)("Hour23Time", c.hour23Time);
}

}  // namespace velkor::platform
