#pragma once

#include "base/async/signal.h"
#include "base/color.h"
#include "engine/audio/audio_clip.h"
#include "engine/templates/fields.h"
#include "ui/widgets/gui_widget_base.h"

#include <any>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

namespace velkor::ui {

enum class ButtonStateEnum : uint8_t { Down, Up, Pressed, Disabled };

/// The button of every screen. It follows one finger from touch to release and reports the press to its listeners, or
/// as a message to the object that its template names:
///
///   Keep(button.ButtonPressedEvent().AddListener([this] { Collect(); }));
///   "ScalingButton": { "Target": ".", "Message": "Collect" }
///
/// A completed press goes through Down, Pressed and Up. A listener may destroy the button.
class BaseButton : public GuiWidgetBase {
 public:
  /// The click.
  ReadOnlySignal<>& ButtonPressedEvent() { return *pressedEvent_; }
  ReadOnlySignal<>& ButtonDownEvent() { return downEvent_; }
  ReadOnlySignal<>& ButtonUpEvent() { return upEvent_; }
  /// Every frame while the button is held down.
  ReadOnlySignal<>& ButtonAutoFireEvent() { return autoFireEvent_; }
  /// Disconnects all listeners of the click.
  void ClearButtonPressedEvent() { pressedEvent_.emplace(); }

  ButtonStateEnum CurrentState() const { return state_; }
  bool IsButtonEnabled() const { return state_ != ButtonStateEnum::Disabled; }
  bool IsButtonAwake() const { return isAwake_; }
  /// Disabling cancels a press.
  virtual void SetButtonEnabled(bool isEnabled);
  void ChangeState(ButtonStateEnum state, bool isPlayingSound, bool isFiringEvent);
  /// Presses and releases the button from code, even a disabled one.
  void Click(bool isPlayingSound = true);
  /// A veto on state changes; null removes it.
  void SetShouldAllowChangeStateCallback(std::function<bool(ButtonStateEnum)> callback);

  // The label is the first descendant named "btnText", or else "Text".
  void SetButtonTextKey(std::string_view key);
  void SetButtonText(std::string text);
  void SetButtonTextColor(Color color);

  /// The receiver of the press message, and its argument.
  const MessageCall& GetMessage() const { return message_; }
  void SetMessage(MessageCall message) { message_ = std::move(message); }
  void SetMessageString(std::string argument) { messageString_ = std::move(argument); }
  void SetTapEffectEnabled(bool isEnabled) { isTapEffectEnabled_ = isEnabled; }
  /// Any value of the owner's.
  std::any& Tag() { return tag_; }

  void OnCreated() override;
  void OnDisabled() override;
  bool UpdateWidget() override;
  void NotBeingPressed() override { isInputHandled_ = true; }
  void PressCanceled() override;

 protected:
  virtual void SetupDerivedButton() {}
  // Called on entering a state. Overrides call their base, whose listeners may have changed the state again.
  virtual void ButtonDown(bool isPlayingSound, bool isFiringEvent);
  virtual void ButtonUp(bool isPlayingSound, bool isFiringEvent);
  virtual void ButtonPressed(bool isPlayingSound, bool isFiringEvent);
  virtual void ButtonDisabled();

  bool HandlePress() override;

 private:
  friend void Describe(Fields& f, BaseButton& button);

  struct PressedSignal : Signal<> {
    bool HasListeners() const { return bool(core_); }
  };

  bool HoldsFinger(const Touch& touch) const;
  void FireEvent();
  GameObject* FindLabel() const;
  GameObject* RequireLabel() const;

  Shared<AudioClip> downSound_, upSound_, pressedSound_;
  MessageCall message_;
  std::string messageString_;
  bool sendsSourceObject_ = false;  // the argument is the button's path instead
  bool isTapEffectEnabled_ = true;

  ButtonStateEnum state_ = ButtonStateEnum::Up;
  bool isInputHandled_ = false;  // by a widget in front of this one
  bool isAwake_ = false;
  bool isArmed_ = false;  // the tracked press has gone down on the button
  std::any tag_;
  std::function<bool(ButtonStateEnum)> shouldAllowChangeState_;
  std::optional<PressedSignal> pressedEvent_{std::in_place};
  Signal<> downEvent_, upEvent_, autoFireEvent_;
};
void Describe(Fields& f, BaseButton& button);

/// For art that is to be tapped: the button on the object or below it. Without one, the part that has
/// a collider becomes a button, or else the object.
BaseButton& GetOrAddButton(GameObject& object);

}  // namespace velkor::ui
