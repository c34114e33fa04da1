/*
 * Redraws a button from its current state when it goes down, comes up or is disabled. Entering
 * Pressed draws nothing by itself.
 */
#include "ui/widgets/buttons/game_object_button.h"

namespace velkor::ui {

void GameObjectButton::SetupDerivedButton() {
  if (visuals_.Find(Object())) ShowState();
}

// The visual changes before the base call, whose listeners may change the state again or destroy
// the button.
void GameObjectButton::ButtonUp(bool isPlayingSound, bool isFiringEvent) {
  ShowState();
  BaseButton::ButtonUp(isPlayingSound, isFiringEvent);
}

void GameObjectButton::ButtonDown(bool isPlayingSound, bool isFiringEvent) {
  ShowState();
  BaseButton::ButtonDown(isPlayingSound, isFiringEvent);
}

void GameObjectButton::ButtonDisabled() {
  ShowState();
  BaseButton::ButtonDisabled();
}

void GameObjectButton::SetVisuals(const ButtonVisuals& visuals) {
  visuals_ = visuals;
  ShowState();
}

void GameObjectButton::ShowState() const {
  const bool isDown = CurrentState() == ButtonStateEnum::Down;
  const Ref<GameObject>& visual = !IsButtonEnabled() ? visuals_.disabled : isDown ? visuals_.down : visuals_.up;
  // A missing down or disabled visual falls back to the up one.
  visuals_.ShowOnly(visual ? visual : visuals_.up);
}

void Describe(Fields& f, GameObjectButton& button) {
  Describe(f, static_cast<BaseButton&>(button));
  Describe(f, button.visuals_);
}

}  // namespace velkor::ui
