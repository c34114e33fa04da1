/*
 * Adds a tap effect and a sound to the engine's button and toggle. Each click handler plays the
 * feedback first and then hands the click to its base class, which does the control's real work.
 */
#include "ui/author_components/widgets/canvas_controls.h"

#include "ui/sound/sound_manager.h"
#include "ui/widgets/tap_effect.h"
#include "ui/widgets/widget_dependencies.h"
#include "ui/widgets/widget_parts.h"

namespace velkor::ui {

namespace {

void DescribeFeedback(Fields& f, TapFeedback& feedback) {
  f("TapEffect", feedback.hasTapEffect)("ClickSound", feedback.clickSound);
}

}  // namespace

// Inject must have set services before a click if either kind of feedback is configured; with
// neither, the pointer isn't used.
void TapFeedback::Play() const {
  if (hasTapEffect) services->tapEffect->CreateTapEffect();
  if (clickSound) services->sounds.PlaySoundEffect(clickSound, {.volume = 4});
}

void UIButton::OnClick(const Pointer& pointer) {
  if (IsInteractable()) feedback_.Play();
  Button::OnClick(pointer);
}

void Describe(Fields& f, UIButton& button) {
  Describe(f, static_cast<Button&>(button));
  DescribeFeedback(f, button.feedback_);
}

void UIToggleSwap::OnClick(const Pointer& pointer) {
  feedback_.Play();
  Toggle::OnClick(pointer);
}

// Both parts follow IsOn, so showing one goes with hiding the other.
void UIToggleSwap::Show() {
  Toggle::Show();
  ShowPart(selectedObject_, IsOn());
  ShowPart(unselectedObject_, !IsOn());
}

void Describe(Fields& f, UIToggleSwap& toggle) {
  Describe(f, static_cast<Toggle&>(toggle));
  DescribeFeedback(f, toggle.feedback_);
  f("SelectedObject", toggle.selectedObject_)("UnselectedObject", toggle.unselectedObject_);
  f.Message("SetValueWithoutTriggerEvent", &UIToggleSwap::SetValueWithoutTriggerEvent);
}

}  // namespace velkor::ui
