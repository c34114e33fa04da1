/*
 * Turns presses into clicks and tints the sprite to match. Changes of the pressed and interactable
 * flags go through Show.
 */
#include "engine/gui/button.h"

#include "engine/draw/sprite_renderer.h"

namespace velkor {

void Button::Click() {
  if (!isInteractable_ || !IsActiveAndEnabled()) return;
  // What the message sets off may destroy the button, so the signal goes out only if it still
  // exists.
  const Ref<Button> self(*this);
  message_.Send();
  if (self) clicked_.Dispatch();
}

void Button::SetInteractable(bool isInteractable) {
  isInteractable_ = isInteractable;
  Show();
}

void Button::SetPressed(bool isPressed) {
  isPressed_ = isPressed;
  Show();
}

void Button::Show() {
  const bool isDark = isPressed_ || !isInteractable_, wasDark = std::exchange(isDark_, isDark);
  auto* sprite = GetComponent<SpriteRenderer>();
  if (!sprite || (!isDark && !wasDark)) return;  // others may have changed how it looks
  MaterialValues values;
  if (!isInteractable_) {
    values.Set("_Color", Color{0.5f, 0.5f, 0.5f, 0.7f});
  } else if (isPressed_) {
    values.Set("_Color", Color{0.8f, 0.8f, 0.8f, 1});
  }
  // When the button has just become bright again, the values are empty and take the tint away.
  sprite->SetOverrides(std::move(values));
}

void Describe(Fields& f, Button& button) {
  Describe(f, button.message_);
  f("Interactable", button.isInteractable_);
}

}  // namespace velkor
