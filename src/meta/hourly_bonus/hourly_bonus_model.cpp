/*
 * Keeps the time of the next hourly bonus and collects it from the server. The time arrives with
 * the startup reply, a successful collection or a refusal, and each way goes through one setter
 * that restarts the wait and informs listeners. Collecting runs as a single task that holds the
 * meters, shows a waiting alert if the reply is slow, and then passes the bonus to listeners,
 * analytics and campaigns. Readiness is judged by server time, so a changed device clock doesn't
 * decide it.
 */
#include "meta/hourly_bonus/hourly_bonus_model.h"

#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/i_event_tracker.h"
#include "base/time/device_clock.h"
#include "framework/event_manager.h"
#include "framework/prefs/player_prefs.h"
#include "framework/server_time.h"
#include "network/controllers/startup_reply_steps.h"
#include "network/models/startup_response.h"
#include "sequencer/campaigns/i_tessivar_controller.h"
#include "social/auth/social_analytics_tracker.h"
#include "ui/dialogs/alerts/waiting_alert_scope.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/hud/i_main_view.h"

namespace velkor::meta {

namespace {

/// The next time that a refusal names. Without one, the player can try again in a minute.
DateTime ReadNextTime(const std::string& refusal, DateTime now) {
  const DateTime soon = now + std::chrono::minutes(1);
  try {
    // A missing or unreadable time falls back to a minute from now: a refusal at 12:00 without one
    // gives 12:01. A body that isn't JSON throws and ends in the same fallback.
    return DateTime::Parse(Json::Parse(refusal)["NextHourlyBonusCollectAt"].AsText("")).value_or(soon);
  } catch (const JsonError&) {
    return soon;
  }
}

}  // namespace

HourlyBonusModel::HourlyBonusModel(CoroutineRunner& runner, Dependencies services, HourlyBonusApiController& api,
                                   const ServerTime& time, network::StartupReplySteps& startup)
    : services_(services), api_(api), time_(time), tasks_(runner) {
  startup_ = startup.hourlyBonus.AddListener(
      [this](const network::StartUpResponse& reply) { SetHourlyBonus(reply.nextHourlyBonusCollectAt); });
}

// Negative once the bonus is due: with a next time of 12:00, it gives minus five minutes at 12:05.
// Nothing is returned while no time is known.
std::optional<TimeSpan> HourlyBonusModel::TimeUntilHourlyBonus() const {
  return next_ ? std::optional(*next_ - time_.GetServerTime()) : std::nullopt;
}

// An unknown time counts as not ready, so there is no collecting before the startup reply has
// named one.
bool HourlyBonusModel::IsReady() const { return next_ && *next_ <= time_.GetServerTime(); }

// The old wait is stopped first, or it would announce a time that no longer applies. A new wait
// starts just for a time still ahead, as a bonus that is already due is announced by the dispatch
// at the end.
void HourlyBonusModel::SetHourlyBonus(std::optional<DateTime> next) {
  next_ = next ? std::optional(next->ToUtc()) : std::nullopt;
  announcing_.Stop();
  if (next_ && !IsReady()) announcing_ = tasks_.Start(CoAnnounce());
  timeUpdated_.Dispatch();
}

Task<> HourlyBonusModel::CoAnnounce() {
  // The value exists here, because SetHourlyBonus starts this task just after storing a time and
  // stops it whenever the time is replaced.
  co_await time_.CoWaitUntil(*next_);
  timeUpdated_.Dispatch();
}

void HourlyBonusModel::Collect() {
  // A second press during a request is dropped, so that one bonus isn't asked for twice.
  if (collecting_.IsRunning()) return;
  if (IsReady()) {
    collecting_ = tasks_.Start(CoCollect());
  } else {
    services_.Get<sequencer::ITessivarController>().TriggerEvent("TappingWhenHourlyBonusNotReady", false);
  }
}

/// Only when the reply takes its time: an alert that comes and goes at once is a flicker. Once a dialog is open or has
/// asked for the alert's place, the alert would cover it for good.
Task<> HourlyBonusModel::CoShowAlert(ui::WaitingAlertScope& alert) {
  constexpr double kSecondsWithoutAlert = 0.4;
  bool isUnwanted = false;
  // Someone may ask for the alert to be hidden before it has appeared. The flag remembers that
  // through the delay, and the subscription ends with this coroutine.
  const Subscription hidden = services_.Get<EventManager>().hideWaitingAlertSignal.AddListener(
      [&isUnwanted](const auto&) { isUnwanted = true; });
  co_await RealSeconds(kSecondsWithoutAlert);
  if (!isUnwanted && services_.Get<ui::IDialogQueueManager>().AreDialogsFinished()) alert.Show("ALERT/LOAD_AWARD");
}

// The meters and the alert are held by local objects, so leaving early after a failure releases
// them as well.
Task<> HourlyBonusModel::CoCollect() {
  const Subscription meters = services_.Get<ui::IMainView>().HoldMeters();  // until a widget has booked its claim
  ui::WaitingAlertScope alert(services_.Get<EventManager>());
  TaskHandle waiting = tasks_.Start(CoShowAlert(alert));
  const network::ApiReply<network::HourlyBonus> bonus = co_await api_.Collect();
  // Stopped before the alert is hidden; otherwise the delay could run out afterwards and show an
  // alert for a reply that is already here.
  waiting.Stop();
  co_await alert.CoHide();
  // Must come before the failure check, since a refusal has no bonus but may tell the next time.
  // The button then counts down instead of inviting another refused press. Other failures leave
  // the time as it was.
  if (bonus.status == HourlyBonusApiController::kNotReady)
    SetHourlyBonus(ReadNextTime(bonus.errorText, time_.GetServerTime()));
  if (!bonus) co_return;

  // The new time is set before the bonus is announced, so listeners of the collection already find
  // the model waiting for the next one.
  SetHourlyBonus(bonus->nextHourlyBonusCollectAt);
  collected_.Dispatch(*bonus);
  services_.Get<PlayerPrefs>().SetInt(PlayerPrefsKey::FirstHourlyBonusCollected, 1);
  analytics::AWSBIEventDetails details;
  details.chipsUp = bonus->creditsCollected;
  details.loyaltyUp = bonus->loyaltyCollected;
  details.premiumUp = bonus->premiumCollected;
  // Analytics gets the device's local time, unlike the readiness check, which uses the server's.
  details.deviceLocalDateTimeInEpoch = analytics::GetCurrentLocalEpochTime(services_.Get<DeviceClock>());
  services_.Get<analytics::IEventTracker>().LogEvent(analytics::BIEventsList::PeriodicBonusCollect, details);
  services_.Get<social::SocialAnalyticsTracker>().LogAppEvent("pb_c Collect Hourly Bonus", {});
  services_.Get<sequencer::ITessivarController>().TriggerEvent("HourlyBonusCollected");
}

}  // namespace velkor::meta
