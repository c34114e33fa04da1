/*
 * Turns each loyalty block into a coin fill, a bar fill and a reward text. Setup draws a block at
 * once, while HandleLoyaltyAccumulation stores it and, on a visible object, plays it: with
 * CoRollOverCoin when the coin has filled up, else with CoShowLatest. Both read latest_ again
 * after their first animation, so a block that arrives in the middle isn't lost. barFill_ holds
 * what the bar shows now. Inject and then Initialize have to run before either, since Initialize
 * uses the texts and puts the frame in its closed place.
 */
#include "games/slots/sidebar/loyalty_bar_accumulator.h"

#include "base/async/task_loop.h"
#include "base/log/static_logger.h"
#include "config/localizer.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/scene/game_object.h"
#include "engine/templates/fields.h"
#include "framework/event_manager.h"
#include "games/slots/sidebar/accumulator_coin.h"
#include "games/slots/sidebar/loyalty_unavailable_tooltip.h"
#include "meta/menu/menu_alerts.h"
#include "ui/hud/currency_fly.h"
#include "ui/hud/i_main_view.h"

namespace velkor::slots {

using network::LoyaltyAccumulator;

namespace {

constexpr Vector2 kFullBarSize{299, 16};
constexpr float kMarkerTravel = 400;
constexpr double kTooltipSeconds = 4;
constexpr std::string_view kBackground = "Accum_frame_background", kProgress = "Accum_frame_progressbar",
                           kMarker = "Accum_frame_progresscoin";

float CoinFillOf(const LoyaltyAccumulator& loyalty) {
  return std::clamp(static_cast<float>(loyalty.fishbowlFillPercent.ToDouble()), 0.f, 1.f);
}

/// A bar that has rolled over reports more than 1.
float BarFillOf(const LoyaltyAccumulator& loyalty) {
  // Keeps the fraction alone: 2.25 gives 0.25, and exactly 1 gives 0, which is why ShowAtOnce
  // tests for 1 itself.
  return std::max(static_cast<float>((loyalty.bananaFillPercent - loyalty.bananaFillPercent.Truncate()).ToDouble()),
                  0.f);
}

}  // namespace

void Describe(Fields& f, LoyaltyBarAccumulator& a) {
  f("LockIcon", a.lockIcon_)("LoyaltyUnavailableTooltip", a.tooltip_)("IconOffset", a.iconOffset_);
}

void LoyaltyBarAccumulator::Inject(CoroutineRunner& runner, ui::SoundManager& sounds, EventManager& events,
                                   config::Localizer& texts, Dependencies services) {
  BaseAccumulator::Inject(runner, sounds, events);
  services_ = services;
  texts_ = &texts;
}

AccumulatorCoin& LoyaltyBarAccumulator::Coin() const {
  if (!icon_) throw std::logic_error("The loyalty accumulator has no coin.");
  return icon_->Require<AccumulatorCoin>();
}

GameObject& LoyaltyBarAccumulator::Frame() const { return Bar().Require("Accum_frame_progressframe"); }

void LoyaltyBarAccumulator::Initialize(const Template* accumIconPrefab, Shared<Template> meterEffectPrefab) {
  BaseAccumulator::Initialize(accumIconPrefab, std::move(meterEffectPrefab));
  SetAccumulationTotal(100);
  Coin().Initialize();
  // The template is laid out for the open tray, so this place is noted before the frame moves to
  // the closed one, 370 lower in x.
  openFramePosition_ = Frame().LocalPosition();
  Frame().SetLocalPosition(openFramePosition_ - kTraySlide);
  FadeProgress(0);
  SetBarFill(0);
  ToggleBarEffects(false);
  SetOffset(iconOffset_);
  Keep(texts_->LanguageChanged().AddListener([this] {
    // While an award flies there is no reward to name, and a change of language must leave the
    // text blank.
    if (nextReward_) SetLoyaltyRewardText(*nextReward_);
  }));
}

void LoyaltyBarAccumulator::SetLoyaltyRewardText(int nextRewardAmount) {
  nextReward_ = nextRewardAmount;
  SetDescriptionText(texts_->GetTranslation("META/LOYALTY_ACC_NEXT_AWARD1") +
                     texts_->GetTranslation("META/LOYALTY_ACC_NEXT_AWARD2", {nextRewardAmount}));
}

void LoyaltyBarAccumulator::ShowNextReward() {
  // The upper bound keeps the value within an int before the cast.
  SetLoyaltyRewardText(static_cast<int>(std::clamp(latest_.bananaLoyaltyFull.ToDouble(), 0.0, 1e9)));
}

void LoyaltyBarAccumulator::Setup(const LoyaltyAccumulator& loyalty, bool isLoyaltyAvailable) {
  latest_ = loyalty;
  isAvailable_ = isLoyaltyAvailable;
  ShowAtOnce();
  ApplyAvailability();
}

void LoyaltyBarAccumulator::ShowAtOnce() {
  const float barFill = latest_.bananaFillPercent == 1 ? 1 : BarFillOf(latest_);
  SetAccumulation(static_cast<int>(barFill * 100));
  SetBarFill(barFill);
  Coin().SetCoinFill(CoinFillOf(latest_));
  ShowNextReward();
}

TaskHandle LoyaltyBarAccumulator::HandleLoyaltyAccumulation(const LoyaltyAccumulator& loyalty,
                                                            bool isLoyaltyAvailable) {
  latest_ = loyalty;
  isAvailable_ = isLoyaltyAvailable;
  current_ = static_cast<int>(BarFillOf(loyalty) * 100);

  const bool isShown = Object().IsActiveInHierarchy();
  if (isShown && loyalty.fishbowlRolledOver) return rollingOver_ = StartTask(CoRollOverCoin(loyalty));
  if (loyalty.HasBananaRolledOver()) {  // nothing flies to the meter
    events_->updateCurrencyDisplaySignal.Dispatch(network::MetaCurrencyTypes::Loyalty, true, true);
  }
  if (!isShown) {
    ShowAtOnce();
    ApplyAvailability();
  }
  // A roll-over ends by showing the latest block.
  return isShown && !rollingOver_.IsRunning() ? StartTask(CoShowLatest()) : TaskHandle();
}

Task<> LoyaltyBarAccumulator::CoShowLatest() {
  ShowNextReward();
  co_await Coin().FillCoinTo(CoinFillOf(latest_));
  // A roll-over may have started while the coin was filling; it then moves the bar and applies the
  // availability itself.
  if (rollingOver_.IsRunning()) co_return;
  const float barFill = BarFillOf(latest_);
  // The time follows the distance: from 0.25 to 0.75 takes 0.5 / 0.5 = 1 second.
  BarFillInTime(barFill, std::abs(barFill - barFill_) / kFillRate);
  co_await CoMeterFillTo(barFill);
  ApplyAvailability();
}

// Takes its own copy of the block, since it is still needed after the first wait, when latest_ may
// already hold a newer one.
Task<> LoyaltyBarAccumulator::CoRollOverCoin(LoyaltyAccumulator loyalty) {
  const bool isAwarded = loyalty.HasBananaRolledOver();
  Subscription held = isAwarded ? services_.Get<ui::IMainView>().HoldMeters() : Subscription();
  if (isAwarded) {
    nextReward_.reset();
    SetDescriptionText("");
  }
  co_await Coin().FillCoinTo(1);
  co_await CoShowBar();

  // Coin, bar and meter move together, as none of them is awaited. Counted from here, the award
  // takes off after 0.7 seconds, the wait to close the tray ends after 1.4, and the rest goes on
  // after 1.55.
  Coin().CoinFillInTime(0, 1);
  BarFillInTime(BarFillOf(loyalty), 1);
  StartTask(CoMeterFillTo(BarFillOf(loyalty)));
  CreateMeterEffect();
  StartTask(CoWaitThenCloseBar(1.4));
  co_await Seconds(0.7);
  if (isAwarded) {
    // The callback holds events_ and not this, so it doesn't depend on the accumulator still being
    // there when the flight ends.
    services_.Get<ui::CurrencyFly>().Fly(
        network::MetaCurrencyTypes::Loyalty, loyalty.loyaltyAwarded.value_or(0), Object().Position(),
        {.complete = [events = events_] { events->loyaltyDooberFlyCompleteSignal.Dispatch(); }});
    held.End();
  }
  co_await Seconds(0.85);
  ShowNextReward();
  Coin().FillCoinTo(CoinFillOf(latest_));
  // These differ only when another block has come in since this one; the bar then moves on to the
  // newer value.
  if (BarFillOf(latest_) != BarFillOf(loyalty)) {
    BarFillInTime(BarFillOf(latest_), 0.25);
    co_await CoMeterFillTo(BarFillOf(latest_));
  }
  ApplyAvailability();
}

void LoyaltyBarAccumulator::ApplyAvailability() {
  isLocked_ = !isAvailable_;
  Coin().ToggleParticles(isAvailable_);
  if (lockIcon_) lockIcon_->SetActive(!isAvailable_);
}

/// Hiding has ended the change that was to be shown first.
void LoyaltyBarAccumulator::OnDisabled() {
  BaseAccumulator::OnDisabled();
  if (icon_) ApplyAvailability();
}

void LoyaltyBarAccumulator::OnPressed() {
  BaseAccumulator::OnPressed();
  if (!isLocked_ || !tooltip_ || services_.Get<meta::IDailyGift>().IsAvailableToday()) return;
  QvLog::Log("Showing LoyaltyUnavailableTooltip");
  tooltip_->Require<LoyaltyUnavailableTooltip>().Show(kTooltipSeconds);
}

void LoyaltyBarAccumulator::BarFillInTime(float newFill, double seconds) {
  barFilling_.Stop();
  // Starts from barFill_, which SetBarFill updates at each step, so a move that was stopped goes
  // on from where it was, without a jump.
  barFilling_ = Tween(Object(), seconds, Ease::Linear);
  barFilling_.Value(barFill_, newFill, [this](float fill) { SetBarFill(fill); }).Start();
}

void LoyaltyBarAccumulator::SetBarFill(float fill) {
  barFill_ = fill;
  Frame().Require<SpriteRenderer>(kProgress).SetSize(Vector2(kFullBarSize.x * fill, kFullBarSize.y));
  GameObject& marker = Frame().Require(kMarker);
  // The marker travels around the middle: a fill of 0 gives -200, 0.25 gives -100 and 1 gives 200.
  marker.SetLocalPosition({(fill - 0.5f) * kMarkerTravel, marker.LocalPosition().y, marker.LocalPosition().z});
}

void LoyaltyBarAccumulator::MoveTray(bool open) {
  BaseAccumulator::MoveTray(open);
  // When the tray closes, the effects go off before the slide; when it opens, they come on after
  // it, in WhenDone.
  if (!open) ToggleBarEffects(false);
  Tween(Frame(), kTransitionSeconds, Ease::Linear)
      .MoveTo(open ? openFramePosition_ : openFramePosition_ - kTraySlide)
      .WhenDone([this, open] { ToggleBarEffects(open); })
      .Start();
  // Opening waits until the slide of 0.25 seconds is nearly over; closing fades at once and is
  // done before the slide ends.
  FadeProgress(open ? 1 : 0, 0.15, open ? 0.2 : 0);
}

void LoyaltyBarAccumulator::FadeProgress(float alpha, double seconds, double delay) {
  for (const std::string_view part : {kBackground, kProgress, kMarker})
    FadeSprites(Frame().Require(part), alpha, seconds, delay);
}

void LoyaltyBarAccumulator::ToggleBarEffects(bool activate) {
  Frame().Require(kProgress).Require("Bubbles").SetActive(activate);
  for (const std::string_view effect : {"Glow", "Pulse"}) Frame().Require(kMarker).Require(effect).SetActive(activate);
}

}  // namespace velkor::slots
