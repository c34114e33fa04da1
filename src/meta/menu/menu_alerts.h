#pragma once

#include "engine/scene/component.h"
#include "meta/forward.h"

namespace velkor::meta {

/// The daily punch card, as the menu sees it.
class IDailyGift {
 public:
  virtual ~IDailyGift() = default;
  virtual bool IsOffered() const { return false; }
  virtual bool IsAvailableToday() const { return false; }
  /// Asks the server for today's card.
  virtual void Prepare() {}
};

/// Keeps the menu's badges and its inbox count up to date, and asks for a new punch card when a new day begins. Goes on
/// the object of the `MainMenu`.
class MenuAlerts final : public Component {
 public:
  void Inject(CoroutineRunner& runner, EventManager& events, ConfigManager& config, const ServerTime& time,
              ui::SmallEffectsController& effects, IDailyGift& dailyGift,
              const social::ISocialRequestController& appRequests);

  /// Each may be null.
  void StartAlertUpdateLogic(GameObject* alertBadge, GameObject* dailyGiftEntry, GameObject* inboxEntry);

 private:
  void UpdateInboxMessageCount(int count);
  void UpdateAlertBadges();
  Task<> CoWatchDate();

  CoroutineRunner* runner_ = nullptr;
  EventManager* events_ = nullptr;
  ConfigManager* config_ = nullptr;
  const ServerTime* time_ = nullptr;
  ui::SmallEffectsController* effects_ = nullptr;
  IDailyGift* dailyGift_ = nullptr;
  const social::ISocialRequestController* appRequests_ = nullptr;
  Ref<GameObject> alertBadge_, dailyGiftBadge_, inboxNumber_;
  bool hasBadgeEffects_ = false;
};

/// A banner that can be shown or hidden.
class MainMenuAlertBanner final : public Component {
 public:
  void SetVisible(bool isVisible) { Object().SetActive(isVisible); }
  bool IsVisible() const { return Object().IsActiveInHierarchy(); }

 private:
  friend void Describe(Fields& f, MainMenuAlertBanner& banner);
};

}  // namespace velkor::meta
