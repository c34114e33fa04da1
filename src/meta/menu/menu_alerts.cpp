/*
 * Sets the menu's badges and the inbox number when events arrive, and polls the server clock for a
 * new day. StartAlertUpdateLogic uses the pointers that Inject stores, so Inject has to come
 * first. Both event listeners end in UpdateAlertBadges, which asks the gift and the requests
 * afresh each time.
 */
#include "meta/menu/menu_alerts.h"

#include "engine/templates/fields.h"
#include "engine/text/text.h"
#include "framework/config_manager.h"
#include "framework/event_manager.h"
#include "framework/server_time.h"
#include "social/requests/social_request_controller.h"
#include "ui/effects/small_effects_controller.h"

namespace velkor::meta {
namespace {

constexpr double kDateCheckSeconds = 1;
constexpr const char* kBadgeEffects[] = {"effects/prefab/CMN_VFX_NotificationOutsideStart_P",
                                         "effects/prefab/CMN_VFX_NotificationOutsideIdle_P"};

}  // namespace

void MenuAlerts::Inject(CoroutineRunner& runner, EventManager& events, ConfigManager& config, const ServerTime& time,
                        ui::SmallEffectsController& effects, IDailyGift& dailyGift,
                        const social::ISocialRequestController& appRequests) {
  runner_ = &runner;
  events_ = &events;
  config_ = &config;
  time_ = &time;
  effects_ = &effects;
  dailyGift_ = &dailyGift;
  appRequests_ = &appRequests;
}

void MenuAlerts::StartAlertUpdateLogic(GameObject* alertBadge, GameObject* dailyGiftEntry, GameObject* inboxEntry) {
  alertBadge_ = alertBadge;
  dailyGiftBadge_ = dailyGiftEntry ? dailyGiftEntry->Find("AlertBadge") : nullptr;
  inboxNumber_ = inboxEntry ? inboxEntry->Find("InboxNumber") : nullptr;
  // No count has arrived yet, so the number starts out hidden. The call also gives the badges
  // their first state.
  UpdateInboxMessageCount(0);
  Keep(events_->pellaqAwardsAvailableChanged.AddListener([this] { UpdateAlertBadges(); }));
  Keep(events_->inboxMessageCountUpdated.AddListener([this](int count) { UpdateInboxMessageCount(count); }));
  // Not a task of this component: it has to go on while the HUD is hidden.
  Keep(Subscription([task = runner_->Start(CoWatchDate())]() mutable { task.Stop(); }));
}

void MenuAlerts::UpdateInboxMessageCount(int count) {
  if (inboxNumber_) {
    inboxNumber_->SetActive(count > 0);
    if (Text* text = inboxNumber_->GetComponentInChildren<Text>(true)) text->SetText(std::to_string(count));
  }
  UpdateAlertBadges();
}

void MenuAlerts::UpdateAlertBadges() {
  if (dailyGiftBadge_) dailyGiftBadge_->SetActive(dailyGift_->IsAvailableToday());
  // The gift's own badge is already set by now, so it works in a menu without the general one.
  if (!alertBadge_) return;
  const bool isWanted = appRequests_->HasAppRequests() || dailyGift_->IsAvailableToday();
  alertBadge_->SetActive(isWanted);
  // The effects stay attached, and play again each time the badge lights up.
  if (!isWanted || std::exchange(hasBadgeEffects_, true)) return;
  // Reached only the first time the badge is wanted, when the exchange above finds the flag still
  // false.
  for (const char* effect : kBadgeEffects) {
    effects_->CreateAndAttachEffects({config_->Config().bundleRootPath + "/common", effect}, *alertBadge_);
  }
}

/// The server decides which day it is.
Task<> MenuAlerts::CoWatchDate() {
  // Server time turned into a local date, so the day changes at local midnight and setting the
  // device's clock forward brings no new card.
  for (DateTime lastDate = time_->GetServerTime().ToLocal().Date();;) {
    co_await Seconds(kDateCheckSeconds);
    const DateTime today = time_->GetServerTime().ToLocal().Date();
    // The exchange stores the date whichever way it moved. If it goes back from the 5th to the
    // 4th, nothing is asked for, but the next step to the 5th asks again.
    if (today > std::exchange(lastDate, today)) dailyGift_->Prepare();
  }
}

void Describe(Fields& f, MainMenuAlertBanner&) { f.Message("SetVisible", &MainMenuAlertBanner::SetVisible); }

}  // namespace velkor::meta
