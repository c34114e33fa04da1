/*
 * Holds the lock flag, colours and clickability of a button, and passes its presses on as a
 * signal. The locked, unlocked and active looks share one path that stores the flag and then
 * recolours the gradient; the lock picture is switched separately.
 */
#include "ui/author_components/widgets/popsicle_button.h"

#include "engine/text/text.h"
#include "ui/widgets/buttons/base_button.h"
#include "ui/widgets/widget_parts.h"

namespace velkor::ui {

void PopsicleButton::OnAutoSpin(const std::string& spinString) {
  // Presses are dropped until SetClickable(true), since the button starts out not clickable.
  if (isClickable_) clickReceived_.Dispatch(spinString);
}

void PopsicleButton::ShowLock(bool show) {
  showsLock_ = show;
  ShowPart(lockObject_, show);
}

void PopsicleButton::ShowHighlight(bool show) { ShowPart(highlight_, show); }

// Unlocked and active both clear the flag, so they differ in colours alone.
void PopsicleButton::SetState(bool isLocked, ColorGradient colors) {
  isLocked_ = isLocked;
  SetGradient(colors);
}

void PopsicleButton::SetGradient(ColorGradient colors) {
  if (gradient_) gradient_->SetGradient(GradientDirection::TopToBottom, colors, true);
}

void PopsicleButton::SetText(std::string text, std::optional<std::string> message) {
  // Without a message the button keeps its old string. Button and label are looked up
  // independently, so either may be absent.
  if (auto* button = GetComponent<BaseButton>(); button && message) button->SetMessageString(std::move(*message));
  if (auto* label = Object().GetComponentInChildren<Text>(true)) SetLabelText(&label->Object(), std::move(text));
}

void Describe(Fields& f, PopsicleButton& button) {
  f("GradientController", button.gradient_)("LockObject", button.lockObject_)("Highlight", button.highlight_);
  f("ActiveColor", button.activeColor)("LockedColor", button.lockedColor)("UnlockedColor", button.unlockedColor);
  f.Message("OnAutoSpin", &PopsicleButton::OnAutoSpin).Message("SetClickable", &PopsicleButton::SetClickable);
  f.Message("ShowLock", &PopsicleButton::ShowLock).Message("ShowHighlight", &PopsicleButton::ShowHighlight);
  f.Message("SetLocked", &PopsicleButton::SetLocked).Message("SetUnlocked", &PopsicleButton::SetUnlocked);
  f.Message("SetActive", &PopsicleButton::SetActive).Message("SetGradient", &PopsicleButton::SetGradient);
}

}  // namespace velkor::ui
