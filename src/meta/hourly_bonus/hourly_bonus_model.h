#pragma once

#include "base/async/signal.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "meta/forward.h"
#include "meta/hourly_bonus/hourly_bonus_api_controller.h"
#include "platform/platform_hooks.h"

#include <optional>

namespace velkor::meta {

/// Knows when the next hourly bonus is ready, and collects it.
class HourlyBonusModel final : public platform::IHourlyBonusReminders {
 public:
  using Dependencies = Uses<DeviceClock, EventManager, analytics::IEventTracker, ui::IDialogQueueManager, ui::IMainView,
                            sequencer::ITessivarController, PlayerPrefs, social::SocialAnalyticsTracker>;

  INJECT(HourlyBonusModel(CoroutineRunner& runner, Dependencies services, HourlyBonusApiController& api,
                          const ServerTime& time, network::StartupReplySteps& startup));

  std::optional<TimeSpan> TimeUntilHourlyBonus() const override;
  bool IsReady() const;
  void SetHourlyBonus(std::optional<DateTime> next);
  /// Before the bonus is ready, this only raises the campaign trigger "TappingWhenHourlyBonusNotReady".
  void Collect();

  /// The bonus has become ready, or has been collected.
  ReadOnlySignal<>& TimeUpdatedSignal() { return timeUpdated_; }
  /// The balances have it already.
  ReadOnlySignal<const network::HourlyBonus&>& CollectedSignal() { return collected_; }

 private:
  Task<> CoAnnounce();
  Task<> CoCollect();
  Task<> CoShowAlert(ui::WaitingAlertScope& alert);

  Dependencies services_;
  HourlyBonusApiController& api_;
  const ServerTime& time_;
  std::optional<DateTime> next_;
  Signal<> timeUpdated_;
  Signal<const network::HourlyBonus&> collected_;
  TaskHandle collecting_, announcing_;
  TaskScope tasks_;
  Subscription startup_;
};

}  // namespace velkor::meta
