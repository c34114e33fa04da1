#pragma once

#include "base/async/signal.h"
#include "engine/input/pointers.h"
#include "engine/scene/component.h"
#include "engine/templates/fields.h"

namespace velkor {

/// Tells when it is clicked. Its object, or one below, needs a collider.
class Button : public Component, public PressTarget {
 public:
  /// The message that a template has given it goes out first.
  ReadOnlySignal<>& Clicked() { return clicked_; }
  /// As if the player had clicked it; nothing happens while it takes no clicks.
  void Click();

  bool IsInteractable() const { return isInteractable_; }
  void SetInteractable(bool isInteractable);
  bool IsPressed() const { return isPressed_; }

  void OnEnabled() override { Show(); }
  void OnPress(const Pointer&) override { SetPressed(true); }
  void OnRelease(const Pointer&) override { SetPressed(false); }
  void OnClick(const Pointer&) override { Click(); }

 private:
  friend void Describe(Fields& f, Button& button);
  void SetPressed(bool isPressed);
  /// Darkens its sprite while it is pressed or takes no clicks.
  void Show();

  MessageCall message_;
  Signal<> clicked_;
  bool isInteractable_ = true;
  bool isPressed_ = false;
  bool isDark_ = false;
};
void Describe(Fields& f, Button& button);

}  // namespace velkor
