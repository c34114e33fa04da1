#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/decimal.h"
#include "base/reflect/inject.h"
#include "engine/scene/game_object.h"
#include "ui/hud/i_main_view.h"

#include <array>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <string_view>

namespace velkor {
class EventManager;
}
namespace velkor::player {
class PlayerProgressManager;
}

namespace velkor::ui {

class EffectsManager;
class RollUpTextField;
class SoundManager;
class VIPMeter;
class ViewLockerManager;

enum class MeterCurrency : uint8_t { Chips, LocalChips, Loyalty, Premium };

/// Makes the HUD's counters and level meter follow the player's progress. The HUD may lack any of them.
///
/// A gain shows when its presenter redeems a claim or dispatches a display signal. Whatever nobody presents is made up
/// for here: once the screen has been unlocked and unheld for a moment, each counter rolls to its balance less the
/// pending claims, and a claim that stays pending is given up. No counter ever exceeds its balance through a claim.
class HudMeters {
 public:
  INJECT(HudMeters(CoroutineRunner& runner, EventManager& events, player::PlayerProgressManager& player,
                   EffectsManager& effects, SoundManager& sounds, ViewLockerManager& locker));

  /// `icon` is where tokens fly to.
  void SetMeter(MeterCurrency currency, RollUpTextField* counter, GameObject* icon);
  void SetVipMeter(VIPMeter* meter, GameObject* icon);
  VIPMeter* GetVIPMeter() const;

  /// 0 without such a meter.
  int AddClaim(MeterCurrency currency, Decimal value);
  Subscription Hold();
  /// Refreshes the level, and rolls all counters to their balances without effects. Drops all claims.
  void Update();
  /// The same at once, without rolling.
  void Reset();
  GameObject* GetBezierTarget(ResourceFlyOffType type) const;
  Vector3 GetResourceFlyoffTargetPos(ResourceFlyOffType type) const;

 private:
  struct Meter {
    Ref<RollUpTextField> counter;
    Ref<GameObject> icon;
    Subscription completion;
  };

  Meter& MeterOf(MeterCurrency currency) { return meters_[static_cast<size_t>(currency)]; }
  Decimal Balance(MeterCurrency currency) const;
  void OnRollUp(MeterCurrency currency, bool rollUp, bool playSound);
  void OnRollUpLoyalty();
  void OnClaim(MeterCurrency currency, int claimId);
  void OnUpdateIndexPointDisplay();
  void Bounce(const Ref<GameObject>& icon);
  void Fill(std::string_view effectKey, const Ref<GameObject>& icon);
  Task<> CoLimitCountSound();
  Task<> CoSettle();
  void Settle(MeterCurrency currency, bool dropsClaims);

  CoroutineRunner& runner_;
  player::PlayerProgressManager& player_;
  EffectsManager& effects_;
  SoundManager& sounds_;
  ViewLockerManager& locker_;
  std::array<Meter, 4> meters_;
  Ref<VIPMeter> vipMeter_;
  Ref<GameObject> vipIcon_;
  Decimal lastIndexPoint_;
  int lastLevel_ = 0;
  std::shared_ptr<int> holds_ = std::make_shared<int>();  // shared with the holds, which may outlive this
  double idleSeconds_ = 0;
  TaskHandle countSound_;
  Subscriptions subscriptions_;
  TaskScope tasks_;
};

}  // namespace velkor::ui
