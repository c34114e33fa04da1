/*
 * Fades a button's tint when its colour or enabled state is set. It tracks the target, the colour
 * on screen and the colour of the last finished fade, so a new fade can start from wherever an
 * unfinished one stopped.
 */
#include "ui/widgets/buttons/tinted_button.h"

#include "engine/draw/sprite_renderer.h"
#include "ui/widgets/widget_parts.h"

namespace velkor::ui {

void TintedButton::SetupDerivedButton() {
  ScalingButton::SetupDerivedButton();
  // An empty target means that no colour was asked for before the set-up; otherwise that request
  // is kept.
  if (!target_) target_ = shown_ = reached_ = normalColor_;
  SetColorInstant(shown_);
}

void TintedButton::SetButtonEnabled(bool isEnabled) {
  SetButtonEnabledWithColor(isEnabled, isEnabled ? normalColor_ : disabledColor_);
}

void TintedButton::SetButtonEnabledWithColor(bool isEnabled, Color color) {
  ScalingButton::SetButtonEnabled(isEnabled);
  SetColor(color);
}

void TintedButton::SetColor(Color target) {
  Object().SetActive(true);
  if (!target_) shown_ = reached_ = normalColor_;  // below an inactive parent, before the set-up
  target_ = target;
  fade_.Stop();
  const auto show = [this](Color color) { SetColorInstant(shown_ = color); };
  fade_ = Tween(Object(), kColorInterval, Ease::CubicOut).Value<Color>(shown_, target, show);
  fade_.WhenDone([this, target] { reached_ = target; }).Start();
}

void TintedButton::SetDefaultColor(Color target) {
  SetColor(target);
  // Stored afterwards because SetColor starts from the old normal colour if none was set before.
  normalColor_ = target;
}

void TintedButton::SetColorInstant(Color color) {
  if (auto* fill = FindComponent<SpriteRenderer>(Object(), "Fill")) fill->SetColor(color);
}

void Describe(Fields& f, TintedButton& button) {
  Describe(f, static_cast<ScalingButton&>(button));
  f("ButtonNormalColor", button.normalColor_)("ButtonDisabledColor", button.disabledColor_);
  f("UniqueText", button.uniqueText_);
}

}  // namespace velkor::ui
