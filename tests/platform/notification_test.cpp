/*
 * Checks which reminders are planned for a player and how the notification manager hands them to
 * the phone. The planning tests call the two plan functions directly and compare a text summary.
 * The others run the program on a simulated phone, where pausing schedules the reminders and
 * resuming or restarting cancels them. Edition and language are set before the start, because they
 * decide the plan and its texts.
 */
#include "base/files.h"
#include "base/reflect/fields.h"
#include "config/localizer.h"
#include "platform/notifications/notification_manager.h"
#include "platform/notifications/reminders.h"
#include "platform/platform_hooks.h"
#include "tests/platform/simulated_phone.h"
#include "tests/support/test_context.h"

namespace velkor::platform {
namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;

// Reads the real content document, so changing its values can change the expected plan below. The
// file must exist, as the result is dereferenced unchecked.
LocalNotificationConfig SampleConfig() {
  return Read<LocalNotificationConfig>(Json::Parse(*ReadFile("content/documents/platform/LocalNotification.json")));
}

std::string Summary(const std::vector<Reminder>& plan) {
  std::string text;
  for (const Reminder& reminder : plan) {
    // For Hour23 the choice of message is what matters, so its first message key is printed in
    // place of the time.
    const bool isNudge = reminder.key == "Hour23";
    text += fmt::format("{} {}; ", reminder.key,
                        isNudge ? reminder.messages.at(0).messageKey : ToText(reminder.timeIntoFuture));
  }
  return text;
}

TEST(RemindersTest, TheFixedPlanFollowsBonusesAndBalances) {
  // Half an hour is added to the bonus time, so 40 minutes give 01:10, and a bonus that is ready
  // gives 00:30. The daily reminder comes 18 hours after tomorrow begins: 2h + 18h = 20:00. Hour23
  // needs more than 10,000,000 credits or at least 300 premium, and credits win when both apply.
  const std::pair<PlayerSituation, std::string_view> cases[] = {
      {{.isDailyBonusAvailable = true, .timeUntilHourlyBonus = 0s, .timeUntilTomorrow = 2h, .premium = 300},
       "DailyBonusPending 00:30:00; DailyBonusAvailable 20:00:00; Hour23 NOTIF/USE_GEMS_MSG1; "},
      {{.timeUntilHourlyBonus = 40min, .credits = 10'000'000, .premium = 299},
       "HourlyBonusAvailable 01:10:00; DailyBonusAvailable 18:00:00; "},
      {{.timeUntilHourlyBonus = 0s, .credits = 10'000'001, .premium = 300},
       "HourlyBonusPending 00:30:00; DailyBonusAvailable 18:00:00; Hour23 NOTIF/USE_CHIPS_MSG1; "}};
  for (const auto& [player, expected] : cases) EXPECT_EQ(Summary(PlanFixedReminders(player)), expected);
}

TEST(RemindersTest, TheConfiguredPlanFollowsItsDocument) {
  LocalNotificationConfig config = SampleConfig();
  EXPECT_EQ(Summary(PlanConfiguredReminders({.timeUntilHourlyBonus = 40min, .timeUntilTomorrow = 1h}, config)),
            "HourlyBonusAvailable 01:10:00; DailyBonusAvailable 19:00:00; ShortTermInactive 1.20:00:00; "
            "Idle3.19:00:00 3.20:00:00; Idle7.19:00:00 7.20:00:00; ");

  // Switching off the daily, short and long reminders leaves only the bonus and Hour23 entries to
  // compare. The pending daily bonus is still announced.
  config.longTermInactive.enabled = config.dailyBonusMessage.enabled = false;
  config.shortTermInactive.times.clear();
  // A negative bonus time counts as ready. Where several Hour23 messages fit, the saga challenge
  // goes before the chips and the chips before the gems. In the last row premium and gold are one
  // below the 600 and 150 used above, and nothing is planned.
  const std::pair<PlayerSituation, std::string_view> cases[] = {
      {{.isDailyBonusAvailable = true, .timeUntilHourlyBonus = -1s}, "DailyBonusPending 00:30:00; "},
      {{.timeUntilHourlyBonus = -1s}, "HourlyBonusPending 00:30:00; "},
      {{.premium = 600, .hasBoostInventory = false, .hasGacha = false}, "Hour23 NOTIF/FTUE_PLAY_BOOSTER1; "},
      {{.hasGacha = false, .hasSagaQuest = true}, "Hour23 NOTIF/FTUE_PLAY_MORE_MSG1; "},
      {{.credits = 10'000'001, .hasSagaQuest = true}, "Hour23 NOTIF/CHALLENGE_IN_PROGRESS1; "},
      {{.credits = 10'000'001, .premium = 600}, "Hour23 NOTIF/USE_CHIPS_MSG1; "},
      {{.premiumGold = 150}, "Hour23 NOTIF/USE_GEMS_MSG1; "},
      {{.premium = 599, .premiumSilver = 199, .premiumGold = 149}, ""}};
  for (const auto& [player, expected] : cases) EXPECT_EQ(Summary(PlanConfiguredReminders(player, config)), expected);
}

// The fixture itself stands in as the source of the hourly bonus time, a constant 40 minutes,
// which makes the scheduled delays predictable.
struct NotificationTest : PhoneTest, IHourlyBonusReminders {
  NotificationTest() {
    // Set in the constructor so that the bindings are in place before a test starts the program.
    bindMore = [this](TestModule& module) {
      module.Rebind<IPunchCardReminders>().ToSelf().CrossContext();
      module.Rebind<IHourlyBonusReminders>().To(static_cast<IHourlyBonusReminders&>(*this)).CrossContext();
    };
  }
  std::optional<TimeSpan> TimeUntilHourlyBonus() const override { return 40min; }
  NotificationManager& Manager() { return Get<NotificationManager>(); }
  void SetPaused(bool isPaused) { Get<Device>().SetPaused(isPaused); }
};

TEST_F(NotificationTest, TheBackgroundSchedulesAndReturningCancels) {
  edition = "social";
  StartProgram();
  SetPaused(true);
  EXPECT_THAT(phone.scheduled, IsEmpty()) << "nothing is known of the player yet";
  SetPaused(false);
  ASSERT_TRUE(ArriveHome());

  SetPaused(true);
  ASSERT_EQ(phone.scheduled.size(), 2);
  // The 40 minutes of the fixture plus the half hour of the plan are 70 minutes, given to the
  // phone in seconds.
  EXPECT_EQ(phone.scheduled.at(1), (SimulatedPhone::Notification{"Free chips", 70 * 60}));
  // Delays are whole seconds, so a dropped fraction could make the time read 17:59. The added
  // second carries it to 18:00 local time.
  const DateTime due = (clock.UtcNow() + std::chrono::seconds(phone.scheduled.at(2).delaySeconds + 1)).ToLocal();
  EXPECT_EQ(due.ToText("HH:mm"), "18:00");
  SetPaused(false);
  EXPECT_THAT(phone.scheduled, IsEmpty());

  SetPaused(true);
  StartProgram();
  EXPECT_THAT(phone.scheduled, IsEmpty()) << "a new start cancels them too";
}

TEST_F(NotificationTest, NothingIsScheduledWithoutItsTextsWhileAnotherLanguageLoads) {
  edition = "social";
  language = "ja";
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  // The pause follows the switch at once, while the German texts are still loading. Nothing may be
  // scheduled without them.
  Get<config::Localizer>().SetCurrentLanguageCode("de");
  SetPaused(true);
  EXPECT_THAT(phone.scheduled, IsEmpty());
}

TEST_F(NotificationTest, ThePartnerEditionSchedulesFromItsDocument) {
  // The changed provider selects the configured plan. Its Idle3 entry does not occur in the fixed
  // one.
  configure = [](AppConfig& config) { config.socialAuthProvider = SocialAuthProvider::Brask; };
  Launch();
  SetPaused(true);
  EXPECT_EQ(CountLogged("msgKey=Idle3.19:00:00, title=The fair is open"), 1);
}

TEST_F(NotificationTest, SwitchingOffCancelsAndIsRemembered) {
  Launch();
  // Something has to be scheduled first, or the empty list after the toggle would prove nothing.
  Manager().ScheduleLocalNotification("Quest", "Title", "Text", 60);
  Manager().ToggleNotif();
  EXPECT_THAT(phone.scheduled, IsEmpty());
  SetPaused(true);
  // The second launch must still know that notifications are off, so pausing schedules nothing.
  Launch();
  SetPaused(true);
  EXPECT_THAT(phone.scheduled, IsEmpty());
}

TEST_F(NotificationTest, AKeyHasOneNotificationAndABadRequestKeepsIt) {
  Launch();
  const NotificationMessages messages = {{"NOTIF/HOURLY_BONUS_TITLE", "NOTIF/HOURLY_BONUS_MESSAGE1"}};
  Manager().ScheduleLocalNotification("Quest", messages, 1h);
  // In whole seconds -400 ms is 0 and -1500 ms is -1. The first is accepted and replaces the
  // one-hour entry under the same key. The second is refused, as is the request without messages,
  // so a single entry with delay 0 remains.
  Manager().ScheduleLocalNotification("Quest", messages, -400ms);
  Manager().ScheduleLocalNotification("Quest", messages, -1500ms);
  Manager().ScheduleLocalNotification("Quest", {}, 1h);
  EXPECT_THAT(phone.scheduled, ElementsAre(testing::Pair(2, SimulatedPhone::Notification{"Free chips", 0})));
}

TEST_F(NotificationTest, EveryBuiltInMessageHasAText) {
  Launch();
  // Together these players draw out the pending and available forms of both bonuses and both
  // Hour23 messages of the fixed plan.
  const PlayerSituation players[] = {{.isDailyBonusAvailable = true, .premium = 300},
                                     {.timeUntilHourlyBonus = 0s, .credits = 20'000'000},
                                     {.timeUntilHourlyBonus = 1h}};
  const auto& texts = Get<config::Localizer>();
  for (const PlayerSituation& player : players) {
    for (const Reminder& reminder : PlanFixedReminders(player)) {
      for (const auto& [title, message] : reminder.messages) {
        EXPECT_TRUE(texts.HasTranslation(title) && texts.HasTranslation(message)) << message;
      }
    }
  }
}

}  // namespace
}  // namespace velkor::platform
