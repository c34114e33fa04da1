/*
 * Gives a button two looks, each a container with its own up, down and disabled visuals, and flips
 * between them on each press. The visuals of the chosen look are handed to the base class, which
 * picks among them by button state.
 */
#include "ui/widgets/buttons/toggle_button.h"

#include "base/log/static_logger.h"
#include "ui/widgets/widget_parts.h"

namespace velkor::ui {

void ToggleButton::Look::Find(const GameObject& button, std::string_view name) {
  // Only a complete look from the template is kept. Otherwise the container is looked up by name
  // and, if found, its children replace all three visuals.
  if (container && visuals.up && visuals.down && visuals.disabled) return;
  container = button.Find(name);
  if (container) visuals = {container->Find("up"), container->Find("down"), container->Find("disabled")};
}

// The base set-up isn't called, since the visuals come from the two looks.
void ToggleButton::SetupDerivedButton() {
  inactive_.Find(Object(), "inactive");
  active_.Find(Object(), "active");
  const std::string& name = Object().Name();
  constexpr std::string_view kResult = "and isn't going to function correctly!";
  if (!inactive_.visuals.IsUsable()) {
    QvLog::LogError("Button \"{}\" is lacking both a down and up state for inactive state {}", name, kResult);
  } else if (!active_.visuals.IsUsable()) {
    QvLog::LogError("Button named \"{}\" is lacking both a down and up state for active state {}", name, kResult);
  } else if (!inactive_.container || !active_.container) {
    QvLog::LogError("Button named \"{}\" is lacking active or inactive state {}", name, kResult);
  } else {
    ToggleVisual();
  }
}

void ToggleButton::SetButtonActive(bool state, bool isFiringToggleEvent) {
  // Stored first because OnButtonActiveChanged may read it, as TabButton does to disable an active
  // tab.
  isButtonActive_ = state;
  OnButtonActiveChanged();
  if (isFiringToggleEvent) toggledEvent_.Dispatch(state);
  ToggleVisual();
}

void ToggleButton::ButtonPressed(bool isPlayingSound, bool isFiringEvent) {
  // The toggle precedes the base call, so click listeners already see the new state.
  SetButtonActive(!isButtonActive_, true);
  // A toggle listener may have destroyed the button.
  if (IsAlive()) GameObjectButton::ButtonPressed(isPlayingSound, isFiringEvent);
}

void ToggleButton::ToggleVisual() {
  ShowPart(active_.container, isButtonActive_);
  ShowPart(inactive_.container, !isButtonActive_);
  SetVisuals((isButtonActive_ ? active_ : inactive_).visuals);
}

void Describe(Fields& f, ToggleButton& button) {
  Describe(f, static_cast<GameObjectButton&>(button));
  f("IsButtonActive", button.isButtonActive_);
  f("InactiveContainer", button.inactive_.container)("InactiveVisualStates", button.inactive_.visuals);
  f("ActiveContainer", button.active_.container)("ActiveVisualStates", button.active_.visuals);
}

}  // namespace velkor::ui
