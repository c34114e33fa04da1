#include "ui/hud/hud_meters.h"

#include "framework/event_manager.h"
#include "player/player_progress_manager.h"
#include "ui/hud/effects_manager.h"
#include "ui/hud/vip_meter.h"
#include "ui/sound/sound_manager.h"
#include "ui/view_locker_manager.h"
#include "ui/widgets/roll_up_text_field.h"

#include <stdexcept>

namespace velkor::ui {
namespace {

using enum MeterCurrency;

constexpr MeterCurrency kCurrencies[] = {Chips, LocalChips, Loyalty, Premium};
/// By `MeterCurrency`.
constexpr std::string_view kFillEffects[] = {"ChipMeterFill", "LocalChipMeterFill", "LoyaltyMeterFill",
                                             "PremiumMeterFill"};
constexpr SoundList kCountSound = SoundList::SFX_generic_chip_count_loop;
constexpr double kCountSoundSeconds = 3;
/// Idle time after which the counters catch up with the balances, and after which pending claims are given up.
constexpr double kSettleSeconds = 0.5, kClaimSeconds = 8;

struct FlyOffTarget {
  MeterCurrency currency;
  Vector3 withoutMeter;
};

FlyOffTarget TargetOf(ResourceFlyOffType type) {
  switch (type) {
    case ResourceFlyOffType::Chip:
      return {Chips, {1338, 1294, 146}};
    case ResourceFlyOffType::Loyalty:
      return {Loyalty, {962, 1294, 146}};
    case ResourceFlyOffType::Premium:
      return {Premium, {635, 1294, 146}};
    default:
      throw std::out_of_range(fmt::format("resourceType: {} has no meter.", EnumName(type)));
  }
}

}  // namespace

HudMeters::HudMeters(CoroutineRunner& runner, EventManager& events, player::PlayerProgressManager& player,
                     EffectsManager& effects, SoundManager& sounds, ViewLockerManager& locker)
    : runner_(runner), player_(player), effects_(effects), sounds_(sounds), locker_(locker), tasks_(runner) {
  const auto rollUp = [this](MeterCurrency currency) {
    return [this, currency](bool rolls, bool playSound) { OnRollUp(currency, rolls, playSound); };
  };
  const auto claim = [this](MeterCurrency currency) {
    return [this, currency](int claimId, bool = false) { OnClaim(currency, claimId); };
  };
  subscriptions_ += events.updateChipDisplaySignal.AddListener(rollUp(Chips));
  subscriptions_ += events.updateLocalChipDisplaySignal.AddListener(rollUp(LocalChips));
  subscriptions_ += events.updateLoyaltyDisplaySignal.AddListener([this] { OnRollUpLoyalty(); });
  subscriptions_ += events.updatePremiumDisplaySignal.AddListener(rollUp(Premium));
  subscriptions_ += events.updateVipDisplaySignal.AddListener([this] { OnUpdateIndexPointDisplay(); });
  subscriptions_ += events.claimChipsSignal.AddListener(claim(Chips));
  subscriptions_ += events.claimLocalChipsSignal.AddListener(claim(LocalChips));
  subscriptions_ += events.claimLoyaltySignal.AddListener(claim(Loyalty));
  subscriptions_ += events.claimPremiumSignal.AddListener(claim(Premium));
  tasks_.Start(CoSettle());
}

void HudMeters::SetMeter(MeterCurrency currency, RollUpTextField* counter, GameObject* icon) {
  Meter& meter = MeterOf(currency) = {counter, icon, {}};
  if (!counter) return;
  meter.completion =
      counter->OnRollUpTargetComplete().AddListener([this] { sounds_.StopLoopingSoundEffect(kCountSound); });
}

void HudMeters::SetVipMeter(VIPMeter* meter, GameObject* icon) {
  vipMeter_ = meter;
  vipIcon_ = icon;
}

VIPMeter* HudMeters::GetVIPMeter() const { return vipMeter_.Get(); }

Decimal HudMeters::Balance(MeterCurrency currency) const {
  switch (currency) {
    case Chips:
      return player_.CreditsBalance();
    case LocalChips:
      return player_.LocalCreditsBalance();
    case Loyalty:
      return player_.LoyaltyBalance();
    case Premium:
      return player_.PremiumBalance();
  }
  return {};
}

int HudMeters::AddClaim(MeterCurrency currency, Decimal value) {
  const Ref<RollUpTextField>& counter = MeterOf(currency).counter;
  idleSeconds_ = 0;
  return counter ? counter->AddClaim(value) : 0;
}

Subscription HudMeters::Hold() {
  ++*holds_;
  return Subscription([holds = holds_] { --*holds; });
}

void HudMeters::Update() {
  player_.UpdatePlayerLevel();
  for (MeterCurrency currency : kCurrencies) {
    if (const auto& counter = MeterOf(currency).counter) counter->SetRollUpTarget(Balance(currency), true);
  }
}

void HudMeters::Reset() {
  lastIndexPoint_ = player_.LevelIndexPointBalance();
  lastLevel_ = player_.CurrentLevel();
  if (vipMeter_) vipMeter_->JumpToValues(lastLevel_, lastIndexPoint_);
  for (MeterCurrency currency : kCurrencies) {
    const Ref<RollUpTextField>& counter = MeterOf(currency).counter;
    if (!counter) continue;
    counter->ClearAllClaims();
    counter->ForceJumpToValue(Balance(currency));
  }
}

void HudMeters::OnRollUp(MeterCurrency currency, bool rollUp, bool playSound) {
  const Meter& meter = MeterOf(currency);
  const Decimal balance = Balance(currency);
  if (!meter.counter || (meter.counter->DisplayedValue() == balance && !meter.counter->IsRolling())) return;
  if (rollUp) {
    meter.counter->SetRollUpTarget(balance, true);
  } else {
    meter.counter->ForceJumpToValue(balance);
  }
  Bounce(meter.icon);
  if (!playSound) return;
  sounds_.PlaySoundEffect({"main", kCountSound}, {.volume = 0.5f, .delay = 0.1, .loop = true});
  countSound_.Stop();
  countSound_ = tasks_.Start(CoLimitCountSound());
}

Task<> HudMeters::CoLimitCountSound() {
  co_await RealSeconds(kCountSoundSeconds);
  sounds_.StopLoopingSoundEffect(kCountSound);
}

void HudMeters::OnRollUpLoyalty() {
  const Meter& meter = MeterOf(Loyalty);
  if (!meter.counter || meter.counter->CurrentValue() == Balance(Loyalty)) return;
  meter.counter->SetRollUpTarget(Balance(Loyalty), true);
  Bounce(meter.icon);
  sounds_.PlaySoundEffect({"main", SoundList::SFX_generic_coin_count_loop_V2}, {.volume = 0.5f});
}

void HudMeters::OnClaim(MeterCurrency currency, int claimId) {
  const Meter& meter = MeterOf(currency);
  if (!meter.counter) return;
  const Decimal limit = std::max(Balance(currency), meter.counter->GetRollupTarget());
  meter.counter->RedeemRollup(claimId);
  // The counter may have reached the balance before the claim was booked.
  if (meter.counter->GetRollupTarget() > limit) meter.counter->RollOnTo(limit);
  Fill(kFillEffects[static_cast<size_t>(currency)], meter.icon);
}

void HudMeters::OnUpdateIndexPointDisplay() {
  if (!vipMeter_) return;
  const Decimal points = player_.LevelIndexPointBalance();
  const int level = player_.CurrentLevel();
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
    const bool isBusy = *holds_ > 0 || locker_.IsLocked();
    idleSeconds_ = isBusy ? 0 : idleSeconds_ + runner_.Loop().Clock().UnscaledDeltaTime();
    if (idleSeconds_ < kSettleSeconds) continue;
    for (MeterCurrency currency : kCurrencies) Settle(currency, idleSeconds_ >= kClaimSeconds);
  }
}

void HudMeters::Settle(MeterCurrency currency, bool dropsClaims) {
  const Meter& meter = MeterOf(currency);
  if (!meter.counter) return;
  if (dropsClaims) meter.counter->ClearAllClaims();
  const Decimal balance = Balance(currency), target = meter.counter->GetRollupTarget();
  if (target > balance) {
    meter.counter->RollOnTo(balance);
  } else if (const Decimal due = balance - meter.counter->ClaimedTotal(); target < due) {
    meter.counter->RollOnTo(due);
    Bounce(meter.icon);
  }
}

GameObject* HudMeters::GetBezierTarget(ResourceFlyOffType type) const {
  return meters_[static_cast<size_t>(TargetOf(type).currency)].icon.Get();
}

Vector3 HudMeters::GetResourceFlyoffTargetPos(ResourceFlyOffType type) const {
  const GameObject* icon = GetBezierTarget(type);
  return icon ? icon->Position() : TargetOf(type).withoutMeter;
}

}  // namespace velkor::ui
