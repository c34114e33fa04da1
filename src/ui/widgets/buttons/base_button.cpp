/*
 * Turns touches into the states Up, Down, Pressed and Disabled, with their sounds and events.
 * HandlePress follows the finger and picks a state; ChangeState decides whether the change may
 * happen and calls the method for the new state. Click takes the same path without a finger. A
 * press ends in FireEvent, which serves both the listeners and the message target.
 */
#include "ui/widgets/buttons/base_button.h"

#include "base/log/static_logger.h"
#include "engine/input/box_collider.h"
#include "engine/input/input.h"
#include "engine/input/input_gate.h"
#include "engine/scene/scene.h"
#include "engine/text/text.h"
#include "ui/widgets/tap_effect.h"
#include "ui/widgets/widget_dependencies.h"
#include "ui/widgets/widget_parts.h"

namespace velkor::ui {

using enum ButtonStateEnum;

void BaseButton::OnCreated() {
  GuiWidgetBase::OnCreated();
  SetupDerivedButton();
  isAwake_ = true;
}

void BaseButton::OnDisabled() {
  GuiWidgetBase::OnDisabled();
  isInputHandled_ = false;
}

bool BaseButton::UpdateWidget() {
  // While this flag is set, ChangeState still changes the state and plays sounds but dispatches no
  // events.
  isInputHandled_ = false;
  return GuiWidgetBase::UpdateWidget();
}

void BaseButton::PressCanceled() {
  GuiWidgetBase::PressCanceled();
  isArmed_ = false;
  if (state_ == Down) ChangeState(Up, false, false);
}

/// A pressed button shrinks, and may move with a dialog that opens. A finger that rests hasn't left it for that.
bool BaseButton::HoldsFinger(const Touch& touch) const {
  return state_ == Down && touch.delta == Vector2() && GetScene().System<InputGate>().Reaches(Object().Position().z);
}

// Returns true once the press is over and false while the finger is held. A plain tap goes Down,
// then Pressed and Up on release. Sliding off gives Up but leaves the button armed: sliding back
// doesn't bring Down again, yet a release over it still gives Pressed.
bool BaseButton::HandlePress() {
  if (const Touch* touch = PressingTouch()) {
    const bool isHeld = touch->IsDown(), isOver = HoldsFinger(*touch) || ColliderHit(touch->position);
    if (!isOver) {
      ChangeState(Up, true, true);
    } else if (!isArmed_ && GetScene().System<Input>().CountHeldTouches() == (isHeld ? 1 : 0)) {
      isArmed_ = true;
      ChangeState(Down, true, true);
    }
    if (state_ == Down) autoFireEvent_.Dispatch();
    if (!IsTrackingPress()) return true;  // a listener has disabled, hidden or destroyed the button
    if (isHeld) return false;
    if (isOver && isArmed_) {
      ChangeState(Pressed, true, true);
      if (IsActiveAndEnabled()) ResetPressWaitTimer();
    }
  }
  isArmed_ = false;
  // A listener may have disabled the button during the press; then the state is Disabled and stays
  // so.
  if (state_ == Down || state_ == Pressed) ChangeState(Up, true, true);
  return true;
}

void BaseButton::SetButtonEnabled(bool isEnabled) {
  if (isEnabled == IsButtonEnabled()) return;
  // ButtonDisabled turns input off and ButtonUp doesn't turn it on, so that happens here.
  if (isEnabled) SetAcceptingInput(true);
  ChangeState(isEnabled ? Up : Disabled, false, false);
}

void BaseButton::ChangeState(ButtonStateEnum state, bool isPlayingSound, bool isFiringEvent) {
  // The callback is asked before the comparison, so it may hear of a state that the button already
  // has.
  if (!IsAlive() || (shouldAllowChangeState_ && !shouldAllowChangeState_(state)) || state == state_) return;
  // Set before anything is dispatched, so that listeners find the new state and may change it
  // again.
  state_ = state;
  isFiringEvent = isFiringEvent && !isInputHandled_;
  switch (state) {
    case Down:
      return ButtonDown(isPlayingSound, isFiringEvent);
    case Up:
      return ButtonUp(isPlayingSound, isFiringEvent);
    case Pressed:
      return ButtonPressed(isPlayingSound, isFiringEvent);
    case Disabled:
      return ButtonDisabled();
  }
}

void BaseButton::Click(bool isPlayingSound) {
  // Taken before Pressed replaces the state, so that a disabled button returns to Disabled.
  const ButtonStateEnum released = IsButtonEnabled() ? Up : Disabled;
  isInputHandled_ = false;
  ChangeState(Pressed, isPlayingSound, true);
  // Skipped if the callback refused Pressed or a listener has moved the button to another state.
  if (state_ == Pressed) ChangeState(released, isPlayingSound, true);
}

void BaseButton::SetShouldAllowChangeStateCallback(std::function<bool(ButtonStateEnum)> callback) {
  shouldAllowChangeState_ = std::move(callback);
}

void BaseButton::ButtonDown(bool isPlayingSound, bool isFiringEvent) {
  if (isPlayingSound) PlaySound(downSound_);
  if (isFiringEvent) downEvent_.Dispatch();
}

void BaseButton::ButtonUp(bool isPlayingSound, bool isFiringEvent) {
  if (isPlayingSound) PlaySound(upSound_);
  if (isFiringEvent) upEvent_.Dispatch();
}

void BaseButton::ButtonPressed(bool isPlayingSound, bool isFiringEvent) {
  if (isPlayingSound) PlaySound(pressedSound_);
  if (isTapEffectEnabled_) GetWidgetDependencies().tapEffect->CreateTapEffect();
  if (isFiringEvent) FireEvent();
}

void BaseButton::ButtonDisabled() {
  isArmed_ = false;
  SetAcceptingInput(false);
}

void BaseButton::FireEvent() {
  if (pressedEvent_->HasListeners() && message_.target) {
    QvLog::Log(this,
               "Using event delegates and target object at the same time, should avoid this, pick one or the other");
  }
  // Built before the dispatch, so that what listeners change doesn't alter it.
  const Json argument(sendsSourceObject_ ? Object().Path() : messageString_);
  pressedEvent_->Dispatch();
  message_.Send(argument);
}

GameObject* BaseButton::FindLabel() const {
  GameObject* label = Object().FindDeep("btnText");
  return label ? label : Object().FindDeep("Text");
}

GameObject* BaseButton::RequireLabel() const {
  GameObject* label = FindLabel();
  if (!label) {
    QvLog::LogError("Trying to set text on button named {} which doesn't have a GameObject called Text or btnText!",
                    Object().Name());
  }
  return label;
}

void BaseButton::SetButtonTextKey(std::string_view key) { SetLabelKey(RequireLabel(), key); }
void BaseButton::SetButtonText(std::string text) { SetLabelText(RequireLabel(), std::move(text)); }

void BaseButton::SetButtonTextColor(Color color) {
  // Goes through FindLabel rather than RequireLabel, so a missing label isn't logged here.
  if (auto* text = ComponentOf<Text>(FindLabel())) text->SetColor(color);
}

void Describe(Fields& f, BaseButton& button) {
  Describe(f, static_cast<GuiWidgetBase&>(button));
  Describe(f, button.message_);
  f("MessageString", button.messageString_)("SendSourceObject", button.sendsSourceObject_);
  f("DownSound", button.downSound_)("UpSound", button.upSound_)("PressedSound", button.pressedSound_);
  f("IsTapEffectEnabled", button.isTapEffectEnabled_);
}

// Reuses a button that the search finds. Otherwise the new one goes onto the object that holds the
// collider, or onto the given object if no collider is found.
BaseButton& GetOrAddButton(GameObject& object) {
  if (auto* button = object.GetComponentInChildren<BaseButton>(true)) return *button;
  auto* touched = object.GetComponentInChildren<BoxCollider>(!object.IsActiveInHierarchy());
  return (touched ? touched->Object() : object).AddComponent<BaseButton>();
}

}  // namespace velkor::ui
