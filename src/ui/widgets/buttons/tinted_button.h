#pragma once

#include "ui/widgets/buttons/scaling_button.h"

#include <optional>

namespace velkor::ui {

/// A scaling button whose tint fades between a normal and a disabled colour. By default it tints its child "Fill".
class TintedButton : public ScalingButton {
 public:
  static constexpr float kColorInterval = 0.25f;  // seconds of a fade
  static constexpr Color kColorInactive = Color::FromBytes(200, 200, 200);

  void SetButtonEnabled(bool isEnabled) override;
  void SetButtonEnabledWithColor(bool isEnabled, Color color);
  /// Fades from the present tint. Activates the button's object.
  virtual void SetColor(Color target);
  /// Also makes it the colour of the enabled button.
  void SetDefaultColor(Color target);
  virtual void SetColorInstant(Color color);

  /// The colour on which the last fade ended.
  Color GetColor() const { return reached_; }
  bool CheckButtonColor(Color color) const { return color == reached_; }
  Color NormalColor() const { return normalColor_; }
  Color DisabledColor() const { return disabledColor_; }

 protected:
  explicit TintedButton(Color normalColor) : normalColor_(normalColor) {}
  void SetupDerivedButton() override;
  std::optional<Color> TargetColor() const { return target_; }
  /// The label that the template names as "UniqueText"; may be null.
  GameObject* UniqueText() const { return uniqueText_.Get(); }

 private:
  friend void Describe(Fields& f, TintedButton& button);

  Color normalColor_, disabledColor_ = kColorInactive;
  Ref<GameObject> uniqueText_;
  Color shown_, reached_;
  std::optional<Color> target_;
  Tween fade_;
};
void Describe(Fields& f, TintedButton& button);

}  // namespace velkor::ui
