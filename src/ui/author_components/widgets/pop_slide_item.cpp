/*
 * Turns drags on a slider into the opening and closing of a bar. A drag past the threshold, or a
 * call from outside, is checked against state and lock and ends in Animate, which switches the
 * slider off and replaces the running task. CoAnimate then waits for the derived animation before
 * it settles the state and decides whether the slider may move again. Inject must come before any
 * opening or closing, because sounds, raycasts and tasks depend on it.
 */
#include "ui/author_components/widgets/pop_slide_item.h"

#include "base/exceptions.h"
#include "engine/input/input.h"
#include "engine/input/input_gate.h"
#include "engine/scene/scene.h"
#include "framework/config_manager.h"
#include "ui/sound/sound_manager.h"
#include "ui/widgets/buttons/base_button.h"
#include "ui/widgets/raycast_manager.h"
#include "ui/widgets/tap_effect.h"
#include "ui/widgets/widget_dependencies.h"
#include "ui/widgets/widget_parts.h"

namespace velkor::ui {

namespace {

constexpr float kVolume = 0.5f;

/// Whether the distance goes at least as far as the threshold, in its direction.
bool Reaches(float distance, float threshold) {
  // A threshold of 30 is reached by 35 but not by -35, and -30 the other way round. A threshold of
  // 0 is reached by every distance.
  return (threshold >= 0 && distance >= threshold) || (threshold <= 0 && distance <= threshold);
}

}  // namespace

void PopSlideItem::Inject(WidgetDependencies& services, CoroutineRunner& runner, ConfigManager& config) {
  services_ = &services;
  commonBundle_ = config.Config().bundleRootPath + "/common";
  tasks_.emplace(runner);
}

void PopSlideItem::OnCreated() {
  if (!slider_) slider_ = FindComponent<Slider>(Object(), "Slider");
  if (!slider_) throw ViewNotFoundException("A pop-slide item needs a child \"Slider\" with a slider.");
  Keep(slider_->DraggingEvent().AddListener([this](Vector2 offset) { OnDragging(offset); }));
  // Turns the buttons back on after a drag that switched them off; on a locked bar they stay off.
  Keep(slider_->EndDragEvent().AddListener([this](Vector2) {
    if (!areButtonsActive_ && !isLocked_) SetButtonsActive(true);
  }));
  slider_->SetUIAnchorPosition({});
  slider_->SetUIBounds(0, 0, 0, 0);
  Reset();
}

void PopSlideItem::PopOpen(bool force) {
  // Dragging reports again and again, so the calls that arrive during Opening or Closing must fall
  // through here, or each would restart the animation and its sound.
  if (state_ != State::Closed || (isLocked_ && !force)) return;
  services_->sounds.PlaySoundEffect({commonBundle_, SoundList::CMN_SFX_max_bet_bar_up}, {.volume = kVolume});
  state_ = State::Opening;
  Animate(State::Open);
}

void PopSlideItem::PopClose() {
  if (state_ != State::Open || isLocked_) return;
  services_->sounds.PlaySoundEffect({"main", SoundList::SFX_message_click_vanish_generic}, {.volume = kVolume});
  state_ = State::Closing;
  Animate(State::Closed);
}

void PopSlideItem::Reset() {
  if (!isLocked_ && (state_ == State::Opening || state_ == State::Open)) Animate(State::Closed);
}

void PopSlideItem::Lock() {
  // Set before the slider is stopped, so that the end of a drag can't turn the buttons on again.
  isLocked_ = true;
  SetButtonsActive(false);
  if (state_ == State::Closed) {
    if (slider_) slider_->SetSlideable(false);
  } else if (Object().IsActiveInHierarchy()) {
    Animate(State::Closed);
  }
}

void PopSlideItem::Unlock() {
  isLocked_ = false;
  SetButtonsActive(true);
  // While the bar is closing, the slider stays off; CoAnimate switches it on at the end, as the
  // lock is gone by then.
  if (slider_ && state_ != State::Closing) slider_->SetSlideable(true);
}

void PopSlideItem::Animate(State goal) {
  if (slider_) {
    slider_->SetSlideable(false);
    slider_->ForceEndDrag();
  }
  if (!tasks_) return;
  // A stopped animation never reaches the line that sets the state, so the last goal wins.
  tasks_->StopAll();
  tasks_->Start(CoAnimate(goal));
}

Task<> PopSlideItem::CoAnimate(State goal) {
  if (goal == State::Open) {
    co_await CoOnOpen();
  } else {
    services_->tapEffect->CreateTapEffect();
    co_await CoOnClose();
  }
  state_ = goal;
  if (slider_) slider_->SetSlideable(goal == State::Open || !isLocked_);
}

Task<> PopSlideItem::CoOnOpen() { co_await NextFrame(); }
Task<> PopSlideItem::CoOnClose() { co_await NextFrame(); }

void PopSlideItem::OnDragging(Vector2 offset) {
  if (areButtonsActive_ && Length(offset) >= buttonMoveThreshold_) SetButtonsActive(false);
  // The closing drag mirrors the opening one: with a threshold of 50 the bar opens at 50 and
  // closes at -50.
  const float threshold = state_ == State::Open ? -popThreshold_ : popThreshold_;
  const bool pops = (slider_->IsHorizontalEnabled() && Reaches(offset.x, threshold)) ||
                    (slider_->IsVerticalEnabled() && Reaches(offset.y, threshold));
  if (pops) state_ == State::Open ? PopClose() : Open();
}

void PopSlideItem::SetButtonsActive(bool areActive) {
  areButtonsActive_ = areActive;
  const GameObject* content = slider_ ? slider_->GetUITransform() : nullptr;
  if (!content) return;
  for (BaseButton* button : content->GetComponentsInChildren<BaseButton>(true)) {
    // A button that is disabled for its own reasons stays off when the bar's buttons come back.
    button->SetAcceptingInput(areActive && button->IsButtonEnabled());
  }
}

void PopSlideItem::OnUpdate() {
  if (state_ != State::Open || !GetScene().System<InputGate>().IsOpen()) return;
  const std::span<const Touch> touches = GetScene().System<Input>().Touches();
  if (std::ranges::find(touches, TouchPhase::Began, &Touch::phase) == touches.end()) return;
  const auto isOnBar = [this](const Touch& touch) {
    const std::optional<RayHit> hit = services_->raycasts.Raycast(touch.position);
    return hit && (&hit->collider->Object() == &Object() || hit->collider->Object().IsBelow(Object()));
  };
  // Looks at all touches, not just the new one: a finger resting on the bar keeps it open while
  // another taps elsewhere.
  if (std::ranges::none_of(touches, isOnBar)) PopClose();
}

void Describe(Fields& f, PopSlideItem& item) {
  f("Slider", item.slider_)("ButtonMoveThreshold", item.buttonMoveThreshold_)("PopThreshold", item.popThreshold_);
  f("IsLocked", item.isLocked_);
  f.Message("PopOpen", &PopSlideItem::PopOpen).Message("Open", &PopSlideItem::Open);
  f.Message("PopClose", &PopSlideItem::PopClose).Message("Reset", &PopSlideItem::Reset);
  f.Message("Lock", &PopSlideItem::Lock).Message("Unlock", &PopSlideItem::Unlock);
}

}  // namespace velkor::ui
