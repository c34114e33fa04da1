/*
 * Keeps the HUD's counters and VIP meter in step with the player's balances. Once SetMeter and
 * SetVipMeter have registered the widgets, gains reach them by display signals, by claims that
 * end, or through CoSettle, which runs from construction on and makes up for the rest while the
 * HUD is idle. These paths share each counter's target and pending claims; holds_ and idleSeconds_
 * decide when CoSettle may act.
 */
#include "ui/hud/hud_meters.h"

#include "framework/event_manager.h"
#include "player/player_progress_manager.h"
#include "ui/hud/effects_manager.h"
#include "ui/hud/hud_currencies.h"
#include "ui/hud/vip_meter.h"
#include "ui/sound/sound_manager.h"
#include "ui/view_locker_manager.h"
#include "ui/widgets/roll_up_text_field.h"

namespace velkor::ui {
namespace {

constexpr SoundList kCountSound = SoundList::SFX_generic_chip_count_loop;
constexpr double kCountSoundSeconds = 3;
/// Idle time after which the counters catch up with the balances, and after which pending claims are given up.
constexpr double kSettleSeconds = 0.5, kClaimSeconds = 8;

}  // namespace

HudMeters::HudMeters(CoroutineRunner& runner, EventManager& events, player::PlayerProgressManager& player,
                     EffectsManager& effects, SoundManager& sounds, ViewLockerManager& locker)
    : runner_(runner), player_(player), effects_(effects), sounds_(sounds), locker_(locker), tasks_(runner) {
  subscriptions_ += events.updateCurrencyDisplaySignal.AddListener([this](auto... update) { OnRollUp(update...); });
  subscriptions_ += events.updateVipDisplaySignal.AddListener([this] { OnUpdateIndexPointDisplay(); });
  tasks_.Start(CoSettle());
}

void HudMeters::SetMeter(const HudCurrency& currency, RollUpTextField& counter, GameObject* icon) {
  // The entry keeps the listener that ends the looping count sound when the counter arrives;
  // setting the same currency again replaces the whole entry.
  meters_[currency.type] = {&currency, counter, icon, counter.OnRollUpTargetComplete().AddListener([this] {
                              sounds_.StopLoopingSoundEffect(kCountSound);
                            })};
}

void HudMeters::SetVipMeter(VIPMeter* meter, GameObject* icon) {
  vipMeter_ = meter;
  vipIcon_ = icon;
}

VIPMeter* HudMeters::GetVIPMeter() const { return vipMeter_.Get(); }

// A meter whose counter is gone counts as missing, so callers can use the counter unchecked, but
// must still check the icon.
const HudMeters::Meter* HudMeters::FindMeter(network::MetaCurrencyTypes currency) const {
  const auto found = meters_.find(currency);
  return found != meters_.end() && found->second.counter ? &found->second : nullptr;
}

Decimal HudMeters::Balance(const Meter& meter) const { return player_.Balance(meter.currency->type); }

Subscription HudMeters::AtEnd(std::function<void()> end) {
  // The subscription's holder may outlive this object. The weak pointer expires with alive_, and
  // the captured this is then left untouched.
  return Subscription([alive = std::weak_ptr(alive_), end = std::move(end)] {
    if (!alive.expired()) end();
  });
}

Subscription HudMeters::Claim(network::MetaCurrencyTypes currency, Decimal amount) {
  // Without this, a claim made after 9 idle seconds would be dropped in the next pass of CoSettle,
  // since that is past the 8 seconds of kClaimSeconds.
  idleSeconds_ = 0;
  const Meter* meter = FindMeter(currency);
  if (!meter) return {};
  return AtEnd([this, currency, claimId = meter->counter->AddClaim(amount)] { Redeem(currency, claimId); });
}

Subscription HudMeters::Hold() {
  ++holds_;
  return AtEnd([this] { --holds_; });
}

void HudMeters::Update() {
  player_.UpdatePlayerLevel();
  if (holds_ > 0) return;
  for (const auto& [currency, meter] : meters_) {
    if (meter.counter) meter.counter->SetRollUpTarget(Balance(meter), true);
  }
}

// Also takes over level and points as the new baseline, so gains from before the reset cause no
// bounce at the next display signal.
void HudMeters::Reset() {
  lastIndexPoint_ = player_.LevelIndexPointBalance();
  lastLevel_ = player_.CurrentLevel();
  if (vipMeter_) vipMeter_->JumpToValues(lastLevel_, lastIndexPoint_);
  for (const auto& [currency, meter] : meters_) {
    if (!meter.counter) continue;
    meter.counter->ClearAllClaims();
    meter.counter->ForceJumpToValue(Balance(meter));
  }
}

void HudMeters::OnRollUp(network::MetaCurrencyTypes currency, bool rollUp, bool playSound) {
  const Meter* meter = FindMeter(currency);
  if (!meter) return;
  const Decimal balance = Balance(*meter);
  // Being equal is not enough to stop here: a rolling counter may just be passing the balance on
  // its way to another target.
  if (meter->counter->DisplayedValue() == balance && !meter->counter->IsRolling()) return;
  if (rollUp) {
    meter->counter->SetRollUpTarget(balance, true);
  } else {
    meter->counter->ForceJumpToValue(balance);
  }
  Bounce(meter->icon);
  if (!playSound) return;
  sounds_.PlaySoundEffect({"main", meter->currency->countSound}, meter->currency->countOptions);
  if (!meter->currency->countOptions.loop) return;
  // Restarts the limit for the newest gain: with gains at 0 and 2 seconds, the sound is stopped at
  // 5 seconds, not at 3.
  countSound_.Stop();
  countSound_ = tasks_.Start(CoLimitCountSound());
}

Task<> HudMeters::CoLimitCountSound() {
  co_await RealSeconds(kCountSoundSeconds);
  sounds_.StopLoopingSoundEffect(kCountSound);
}

void HudMeters::Redeem(network::MetaCurrencyTypes currency, int claimId) {
  const Meter* meter = FindMeter(currency);
  if (!meter) return;
  // Taken before the claim is redeemed, as that moves the target. With balance and target both at
  // 1000, a claim of 200 that lifts the target to 1200 is brought back to 1000.
  const Decimal limit = std::max(Balance(*meter), meter->counter->GetRollupTarget());
  meter->counter->RedeemRollup(claimId);
  // The counter may have reached the balance before the claim was booked.
  if (meter->counter->GetRollupTarget() > limit) meter->counter->RollOnTo(limit);
  Fill(meter->currency->fillEffect, meter->icon);
}

void HudMeters::OnUpdateIndexPointDisplay() {
  if (!vipMeter_) return;
  const Decimal points = player_.LevelIndexPointBalance();
  const int level = player_.CurrentLevel();
  // A last value of 0 means that nothing is known yet, so the first update never counts as a rise.
  // A level that goes from 3 to 4 counts even if the points fall from 90 to 10.
  const bool hasRisen = (lastIndexPoint_ > 0 && points > lastIndexPoint_) || (lastLevel_ > 0 && level > lastLevel_);
  vipMeter_->JumpToValues(level, points);
  lastIndexPoint_ = points;
  lastLevel_ = level;
  if (!hasRisen) return;
  Bounce(vipIcon_);
  Fill("VipMeterFill", vipIcon_);
}

void HudMeters::Bounce(const Ref<GameObject>& icon) {
  if (icon) effects_.BounceTargetObject(*icon, {.shownTime = 5});
}

void HudMeters::Fill(std::string_view effectKey, const Ref<GameObject>& icon) {
  if (icon && icon->IsActiveInHierarchy()) effects_.CreateMeterFill(effectKey, *icon);
}

/// Games, dialogs and transitions lock the screen for as long as they may have a gain to present.
Task<> HudMeters::CoSettle() {
  for (;;) {
    co_await NextFrame();
    const bool isBusy = holds_ > 0 || locker_.IsLocked();
    // Keeps growing while idle, so from half a second on the counters are settled every frame, and
    // from 8 seconds on without their claims.
    idleSeconds_ = isBusy ? 0 : idleSeconds_ + runner_.Loop().Clock().UnscaledDeltaTime();
    if (idleSeconds_ < kSettleSeconds) continue;
    for (const auto& [currency, meter] : meters_) {
      if (meter.counter) Settle(meter, idleSeconds_ >= kClaimSeconds);
    }
  }
}

void HudMeters::Settle(const Meter& meter, bool dropsClaims) {
  if (dropsClaims) meter.counter->ClearAllClaims();
  const Decimal balance = Balance(meter), target = meter.counter->GetRollupTarget();
  // A balance of 1000 with 200 claimed leaves 800 due: a target of 500 rolls on to 800, one of 900
  // stays, and one of 1100 goes back to 1000 without a bounce.
  if (target > balance) {
    meter.counter->RollOnTo(balance);
  } else if (const Decimal due = balance - meter.counter->ClaimedTotal(); target < due) {
    meter.counter->RollOnTo(due);
    Bounce(meter.icon);
  }
}

Vector3 HudMeters::GetResourceFlyoffTargetPos(const HudCurrency& currency) const {
  const Meter* meter = FindMeter(currency.type);
  return meter && meter->icon ? meter->icon->Position() : currency.placeWithoutMeter;
}

}  // namespace velkor::ui
