/*
 * Keeps a count towards a total and shows it on a round gauge with a tray that slides open and
 * shut. A gain opens the tray, shows the gain, fills the gauge and closes the tray again.
 * isGaining_ makes later gains and resets wait for the running one, while isOpen_ and
 * isInTransition_ keep tray movements from overlapping. On an inactive object the count changes at
 * once without tasks, and hiding the object settles the flags and the count. Inject must run
 * before Initialize.
 */
#include "games/slots/sidebar/base_accumulator.h"

#include "base/async/task_loop.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/scene/scene.h"
#include "engine/text/text.h"
#include "framework/event_manager.h"
#include "sequencer/actions/opacity.h"
#include "ui/effects/line_builders.h"
#include "ui/sound/sound_manager.h"
#include "ui/widgets/buttons/scaling_button.h"

namespace velkor::slots {

namespace {

constexpr Vector3 kMeterSlide{498, 0, 0}, kClosedScale{0, 1, 1}, kMeterEffectOffset{-103, 0, -100};
constexpr float kIconZ = -10, kGaugeDegrees = 84, kGaugeStartDegrees = 228;
constexpr std::string_view kMeter = "AccumMeter", kWedge = "AccumMeter/AccumMeterFill";
constexpr std::string_view kFill = "Accum_frame_fill", kEdge = "Accum_bar_edge", kCountBar = "Accum_frame_countbar",
                           kText = "Accum_desc_text";

// Only an exact 0 looks empty. With a total of 100, a count of 1 is drawn as 0.08 and a count of
// 100 as 0.93.
float ClampToGauge(float fill) { return fill == 0 ? 0 : std::clamp(fill, 0.08f, 0.93f); }

}  // namespace

void FadeSprites(GameObject& object, float alpha, double seconds, double delay) {
  for (const SpriteRenderer* sprite : object.GetComponentsInChildren<SpriteRenderer>(true)) {
    // Without a duration the opacity is set at once, and the delay is ignored.
    if (seconds <= 0) {
      sequencer::SetOpacity(sprite->Object(), alpha);
      continue;
    }
    Tween fade(sprite->Object(), seconds, Ease::Linear);
    sequencer::AddFade(fade.Delay(delay), sprite->Object(), alpha);
    fade.Start();
  }
}

void BaseAccumulator::Inject(CoroutineRunner& runner, ui::SoundManager& sounds, EventManager& events) {
  runner_ = &runner;
  sounds_ = &sounds;
  events_ = &events;
}

GameObject& BaseAccumulator::Bar() const { return Object().Require("AccumBar"); }

// The template must be laid out with its tray open: that layout is recorded as the target for
// opening before the parts are moved to their closed state. A second call would record the closed
// layout as the open one. Without an icon template icon_ stays null, and the icon setters do
// nothing.
void BaseAccumulator::Initialize(const Template* accumIconPrefab, Shared<Template> meterEffectPrefab) {
  meterEffect_ = std::move(meterEffectPrefab);
  if (accumIconPrefab) icon_ = GetScene().Instantiate(*accumIconPrefab, &Object().Require("AccumRoundel"));
  SetOffset({});

  GameObject &meter = Object().Require(kMeter), &text = Bar().Require(kText);
  openMeterPosition_ = meter.LocalPosition();
  openTextPosition_ = text.LocalPosition();
  openFillScale_ = Bar().Require(kFill).LocalScale();
  openCountBarScale_ = Bar().Require(kCountBar).LocalScale();
  meter.SetLocalPosition(openMeterPosition_ - kMeterSlide);
  text.SetLocalPosition(openTextPosition_ - kTraySlide);
  sequencer::SetOpacity(text, 0);
  for (const std::string_view part : {kFill, kEdge, kCountBar}) Bar().Require(part).SetLocalScale(kClosedScale);

  Keep(events_->wagerStartSignal.AddListener([this] { CloseTray(); }));
  if (auto* button = GetComponent<ui::ScalingButton>())
    Keep(button->ButtonPressedEvent().AddListener([this] { OnPressed(); }));
}

void BaseAccumulator::SetOffset(Vector3 offset) {
  if (icon_) icon_->SetLocalPosition(Vector3(icon_->LocalPosition().x, icon_->LocalPosition().y, kIconZ) + offset);
}

void BaseAccumulator::SetIconScale(Vector3 newScale) {
  if (icon_) icon_->SetLocalScale(newScale);
}

void BaseAccumulator::SetDescriptionText(std::string description) {
  Bar().Require<Text>(kText).SetText(std::move(description));
}

void BaseAccumulator::SetColor(Color barColor, Color wedgeColor) {
  Bar().Require<SpriteRenderer>(kFill).SetColor(barColor);
  Object().Require<ui::SpriteWheelWedge>(kWedge).SetColor(wedgeColor);
}

// The count and the gauge.

float BaseAccumulator::Fill() const {
  return total_ > 0 ? static_cast<float>(current_) / static_cast<float>(total_) : 0;
}

void BaseAccumulator::SetAccumulation(int accumulation) {
  // With a total of 10, 12 becomes 10 and -3 becomes 0. The outer max also gives 0 if the total is
  // negative, a range that std::clamp doesn't allow.
  current_ = std::max(0, std::min(accumulation, total_));
  SetMeterFill(Fill());
}

void BaseAccumulator::SetMeterFill(float fill) {
  meterFill_ = ClampToGauge(fill);
  auto& wedge = Object().Require<ui::SpriteWheelWedge>(kWedge);
  wedge.SetAngle(meterFill_ * kGaugeDegrees);
  // Adding half the angle holds one edge at 228 degrees for a wedge drawn around its middle. At
  // fill 0.5 the angle is 42 and the rotation 249, and 249 - 21 is 228.
  wedge.Object().SetRotation({0, 0, meterFill_ * kGaugeDegrees / 2 + kGaugeStartDegrees});
}

Task<> BaseAccumulator::CoMeterFillTo(float fill) {
  // The target is clamped like the shown fill, so the distance is the one really drawn. If they
  // are equal, the time is 0 and the loop, with its division, is skipped.
  const float target = ClampToGauge(fill), seconds = std::abs(target - meterFill_) / kFillRate;
  // Each step starts from the fill that is shown, so the gauge slows down towards the end.
  for (float elapsed = 0; elapsed < seconds; elapsed += runner_->DeltaTime()) {
    SetMeterFill(Lerp(meterFill_, target, elapsed / seconds));
    co_await NextFrame();
  }
  // On the way down to 0 the clamp holds the steps at 0.08, so only this call empties the gauge.
  SetMeterFill(target);
}

TaskHandle BaseAccumulator::Accumulate(int numSymbols) {
  if (Object().IsActiveInHierarchy()) return StartTask(CoAccumulate(numSymbols));
  // Limiting the gain before adding keeps a huge number from overflowing the sum; SetAccumulation
  // then limits the sum itself.
  SetAccumulation(current_ + std::min(numSymbols, total_));
  return {};
}

Task<> BaseAccumulator::CoAccumulate(int numSymbols) {
  co_await Until([this] { return !isGaining_; });
  // Worked out after the wait, since the gain before it may have used up the room. With 8 of 10
  // and 5 new symbols, 2 are gained; at 10 of 10 nothing is played.
  const int gained = std::min(numSymbols, total_ - current_);
  if (gained <= 0) co_return;
  // The count rises before the animation, so that OnDisabled can draw the final value if the
  // object is hidden midway.
  current_ += gained;

  isGaining_ = true;
  // Not awaited, as the tray may be open already or locked. The gain then plays with the same
  // timing.
  StartTask(CoShowBar());
  co_await Seconds(kTransitionSeconds);
  ShowGain(gained);
  co_await Seconds(0.3);
  CreateMeterEffect();
  co_await Seconds(0.4);
  co_await CoMeterFillTo(Fill());
  co_await CoWaitThenCloseBar(0.2);
  isGaining_ = false;
}

void BaseAccumulator::ResetAccumulation() {
  if (!Object().IsActiveInHierarchy()) return SetAccumulation(0);
  StartTask(CoResetAccumulation());
}

Task<> BaseAccumulator::CoResetAccumulation() {
  // Clearing the count during a gain would make its gauge run to 0, because CoAccumulate reads
  // Fill() only after its pauses.
  co_await Until([this] { return !isGaining_; });
  current_ = 0;
  ShowEmpty();
  co_await CoMeterFillTo(0);
}

void BaseAccumulator::CreateMeterEffect() {
  if (!meterEffect_) return;
  GameObject& effect = GetScene().Instantiate(*meterEffect_, &Object().Require(kMeter));
  effect.SetLocalPosition(effect.LocalPosition() + kMeterEffectOffset);
}

// The tray.

void BaseAccumulator::OnPressed() { StartTask(isOpen_ ? CoWaitThenCloseBar(0) : CoShowBar()); }

void BaseAccumulator::CloseTray() {
  if (Object().IsActiveInHierarchy()) StartTask(CoWaitThenCloseBar(0));
}

void BaseAccumulator::DisableInteraction(bool isDisabled) {
  // The lock stops only opening, so the tray can still close after isLocked_ is set.
  CloseTray();
  isLocked_ = isDisabled;
}

/// Hiding has ended all tasks, so nothing may go on waiting for them.
void BaseAccumulator::OnDisabled() {
  if (isOpen_ || isInTransition_) MoveTray(false);
  // The coroutines that would clear these flags are gone. A leftover isInTransition_ would turn
  // away all later opening and closing.
  isOpen_ = isInTransition_ = false;
  if (std::exchange(isGaining_, false)) SetAccumulation(current_);
}

Task<> BaseAccumulator::CoShowBar() {
  if (isOpen_ || isInTransition_ || isLocked_) co_return;
  // Set before the first suspension, so a second press or a gain during the slide doesn't start
  // another one.
  isInTransition_ = true;
  PlayTraySound();
  MoveTray(true);
  co_await Seconds(kTransitionSeconds);
  isOpen_ = true;
  isInTransition_ = false;
}

Task<> BaseAccumulator::CoWaitThenCloseBar(double waitSeconds) {
  if (isInTransition_ || !isOpen_) co_return;
  // This covers the wait as well as the slide: presses and further close requests do nothing until
  // the tray is shut.
  isInTransition_ = true;
  co_await Seconds(waitSeconds);
  PlayTraySound();
  MoveTray(false);
  co_await Seconds(kTransitionSeconds);
  isOpen_ = isInTransition_ = false;
}

void BaseAccumulator::PlayTraySound() {
  sounds_->PlaySoundEffect({"main", ui::SoundList::SFX_settings_button_toggle}, {.volume = 0.5f});
}

// All targets are absolute, taken from the recorded open layout, so closing a half-open tray still
// ends in the right place.
void BaseAccumulator::MoveTray(bool open) {
  const auto slide = [](GameObject& part) { return Tween(part, kTransitionSeconds, Ease::Linear); };
  Tween(Object().Require(kMeter), open ? kTransitionSeconds : 0.2375, Ease::Linear)
      .MoveTo(open ? openMeterPosition_ : openMeterPosition_ - kMeterSlide)
      .Start();
  for (const std::string_view part : {kFill, kEdge})
    slide(Bar().Require(part)).ScaleTo(open ? openFillScale_ : kClosedScale).Start();
  slide(Bar().Require(kCountBar)).ScaleTo(open ? openCountBarScale_ : kClosedScale).Start();

  GameObject& text = Bar().Require(kText);
  slide(text).MoveTo(open ? openTextPosition_ : openTextPosition_ - kTraySlide).Start();
  Tween fade(text, 0.15, Ease::Linear);
  // The text starts to appear 0.1 seconds into the opening and is done at 0.25; on closing it is
  // gone after 0.175.
  sequencer::AddFade(fade.Delay(open ? 0.1 : 0.025), text, open ? 1 : 0);
  fade.Start();
}

}  // namespace velkor::slots
