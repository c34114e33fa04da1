#pragma once

#include "engine/animation/tween.h"
#include "engine/draw/renderer.h"
#include "ui/widgets/buttons/base_button.h"
#include "ui/widgets/buttons/button_visuals.h"
#include "ui/widgets/gradient_controller.h"

#include <utility>
#include <vector>

namespace velkor::ui {

/// A button that shrinks while it is held. While it is disabled, the gradient on its child "Base/Fill" is grey and its
/// renderers use the template's "DisabledMaterial"; both are optional.
class ScalingButton : public BaseButton {
 public:
  /// The scale at rest; initially the object's own.
  void SetDefaultScale(Vector3 scale) { defaultScale_ = scale; }
  /// The factor while it is held.
  void SetTargetScale(float factor) { targetScale_ = factor; }
  void SetScaleTime(float seconds) { scaleTime_ = seconds; }
  void ResetScale();

  /// Whether entering the Up state restores the colours.
  void SetHandlingButtonUpColor(bool isHandling) { isHandlingButtonUpColor_ = isHandling; }
  /// Keeps the gradient's default colours.
  void SetButtonFillGradientColors(ColorGradient colors);
  ColorGradient GetDefaultButtonFillGradientColors() const;
  virtual void ColorButtonDeactivated(bool deactivate);

 protected:
  void SetupDerivedButton() override;
  void ButtonUp(bool isPlayingSound, bool isFiringEvent) override;
  void ButtonDown(bool isPlayingSound, bool isFiringEvent) override;
  void ButtonDisabled() override;

 private:
  friend void Describe(Fields& f, ScalingButton& button);
  void ScaleTo(float factor);

  float targetScale_ = 0.9f, scaleTime_ = 0.05f;
  Shared<Material> disabledMaterial_;

  Vector3 defaultScale_{1, 1, 1};
  Ref<GradientController> fillGradient_;
  std::vector<std::pair<Ref<Renderer>, Shared<Material>>> replacedMaterials_;
  bool isHandlingButtonUpColor_ = true;
  bool isDisabledColor_ = false;
  bool isShrunk_ = false;
  Tween scaling_;
};
void Describe(Fields& f, ScalingButton& button);

/// A scaling button that also swaps its children "Up", "Down" and "Disabled".
class ScalingGameObjectButton final : public ScalingButton {
 public:
  void ColorButtonDeactivated(bool deactivate) override;

 private:
  friend void Describe(Fields& f, ScalingGameObjectButton& button);
  void SetupDerivedButton() override;
  void ButtonUp(bool isPlayingSound, bool isFiringEvent) override;
  void ButtonDown(bool isPlayingSound, bool isFiringEvent) override;

  ButtonVisuals visuals_;
};

}  // namespace velkor::ui
