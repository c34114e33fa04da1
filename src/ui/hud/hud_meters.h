#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/decimal.h"
#include "base/reflect/inject.h"
#include "engine/scene/game_object.h"
#include "network/models/inventory.h"
#include "ui/forward.h"

#include <functional>
#include <map>
#include <memory>
#include <string_view>

namespace velkor::ui {

/// Makes the HUD's counters and level meter follow the player's progress. The HUD may lack any of them.
///
/// A gain shows when its presenter ends a claim or dispatches a display signal. Whatever nobody presents is made up
/// for here: once the screen has been unlocked and unheld for a moment, each counter rolls to its balance less the
/// pending claims, and a claim that stays pending is given up. No counter ever exceeds its balance through a claim.
class HudMeters {
 public:
  INJECT(HudMeters(CoroutineRunner& runner, EventManager& events, player::PlayerProgressManager& player,
                   EffectsManager& effects, SoundManager& sounds, ViewLockerManager& locker));

  /// `icon` is where tokens fly to.
  void SetMeter(const HudCurrency& currency, RollUpTextField& counter, GameObject* icon);
  void SetVipMeter(VIPMeter* meter, GameObject* icon);
  VIPMeter* GetVIPMeter() const;

  /// See `IMainView::Claim` and `IMainView::HoldMeters`.
  Subscription Claim(network::MetaCurrencyTypes currency, Decimal amount);
  Subscription Hold();
  /// Refreshes the level. Unless held, all counters roll to their balances without effects, and drop all claims.
  void Update();
  /// The same at once, without rolling.
  void Reset();
  /// Where tokens land.
  Vector3 GetResourceFlyoffTargetPos(const HudCurrency& currency) const;

 private:
  struct Meter {
    const HudCurrency* currency;
    Ref<RollUpTextField> counter;
    Ref<GameObject> icon;
    Subscription completion;
  };

  const Meter* FindMeter(network::MetaCurrencyTypes currency) const;
  Decimal Balance(const Meter& meter) const;
  /// Calls `end` when the subscription ends, unless this has gone by then.
  Subscription AtEnd(std::function<void()> end);
  void OnRollUp(network::MetaCurrencyTypes currency, bool rollUp, bool playSound);
  void Redeem(network::MetaCurrencyTypes currency, int claimId);
  void OnUpdateIndexPointDisplay();
  void Bounce(const Ref<GameObject>& icon);
  void Fill(std::string_view effectKey, const Ref<GameObject>& icon);
  Task<> CoLimitCountSound();
  Task<> CoSettle();
  void Settle(const Meter& meter, bool dropsClaims);

  CoroutineRunner& runner_;
  player::PlayerProgressManager& player_;
  EffectsManager& effects_;
  SoundManager& sounds_;
  ViewLockerManager& locker_;
  std::map<network::MetaCurrencyTypes, Meter> meters_;
  Ref<VIPMeter> vipMeter_;
  Ref<GameObject> vipIcon_;
  Decimal lastIndexPoint_;
  int lastLevel_ = 0;
  int holds_ = 0;
  std::shared_ptr<void> alive_ = std::make_shared<int>();
  double idleSeconds_ = 0;
  TaskHandle countSound_;
  Subscriptions subscriptions_;
  TaskScope tasks_;
};

}  // namespace velkor::ui
