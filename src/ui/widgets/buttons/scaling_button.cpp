/*
 * Shrinks a button while it is held and greys it while it is disabled. Each scale is computed from
 * the resting scale instead of the present one, so interrupted tweens cause no drift. The disabled
 * look remembers the materials that it replaces, to put them back later. The derived variant keeps
 * the scaling but swaps child objects in place of colours and materials.
 */
#include "ui/widgets/buttons/scaling_button.h"

#include "ui/viewport/portrait_place.h"
#include "ui/widgets/widget_parts.h"

namespace velkor::ui {

namespace {

constexpr Color kDisabledGrey = Color::FromBytes(118, 118, 118);

/// The screen may have turned since the button was made.
Vector3 RestingScaleOf(const GameObject& button, Vector3 defaultScale) {
  const auto* place = button.GetComponent<PortraitPlace>();
  return place ? place->RestingScale().value_or(defaultScale) : defaultScale;
}

}  // namespace

void ScalingButton::SetupDerivedButton() {
  defaultScale_ = Object().LocalScale();
  fillGradient_ = FindComponent<GradientController>(Object(), "Base/Fill");
  if (!IsButtonEnabled()) ColorButtonDeactivated(true);  // disabled before its object was first active
}

void ScalingButton::ButtonDown(bool isPlayingSound, bool isFiringEvent) {
  isShrunk_ = true;
  // With the default factor of 0.9, a resting scale of (2, 2, 1) becomes (1.8, 1.8, 0.9).
  ScaleTo(targetScale_);
  BaseButton::ButtonDown(isPlayingSound, isFiringEvent);
}

void ScalingButton::ButtonUp(bool isPlayingSound, bool isFiringEvent) {
  if (isHandlingButtonUpColor_) ColorButtonDeactivated(false);
  // Only a shrunk button has to grow back; entering Up at rest starts no tween.
  if (std::exchange(isShrunk_, false)) ScaleTo(1);
  BaseButton::ButtonUp(isPlayingSound, isFiringEvent);
}

void ScalingButton::ButtonDisabled() {
  BaseButton::ButtonDisabled();
  // Until then the resting scale and the gradient may not have been read; SetupDerivedButton greys
  // the button later.
  if (!IsButtonAwake()) return;
  // A released button may still be growing back, so a running tween also needs the reset.
  if (isShrunk_ || scaling_.IsRunning()) ResetScale();
  ColorButtonDeactivated(true);
}

void ScalingButton::ScaleTo(float factor) {
  // Two tweens would otherwise pull at the same scale.
  scaling_.Stop();
  const Vector3 scale = RestingScaleOf(Object(), defaultScale_) * factor;
  if (Object().IsActiveInHierarchy()) {
    scaling_ = Tween(Object(), scaleTime_, Ease::Linear).ScaleTo(scale).Unscaled().Start();
  } else {
    Object().SetLocalScale(scale);
  }
}

void ScalingButton::ResetScale() {
  scaling_.Stop();
  isShrunk_ = false;
  Object().SetLocalScale(RestingScaleOf(Object(), defaultScale_));
}

void ScalingButton::SetButtonFillGradientColors(ColorGradient colors) {
  if (fillGradient_) fillGradient_->SetGradient(fillGradient_->GetDirection(), colors, false);
}

ColorGradient ScalingButton::GetDefaultButtonFillGradientColors() const {
  return fillGradient_ ? fillGradient_->DefaultColors() : ColorGradient();
}

void ScalingButton::ColorButtonDeactivated(bool deactivate) {
  // ButtonUp may come here on every release; without this check it would overwrite a gradient set
  // by SetButtonFillGradientColors with the defaults.
  if (deactivate == std::exchange(isDisabledColor_, deactivate)) return;
  SetButtonFillGradientColors(deactivate ? ColorGradient{kDisabledGrey, kDisabledGrey}
                                         : GetDefaultButtonFillGradientColors());
  // The list is emptied as it is restored, so a later change can't put back stale materials. A
  // renderer may have been destroyed since.
  for (const auto& [renderer, material] : std::exchange(replacedMaterials_, {})) {
    if (renderer) renderer->SetSharedMaterial(material);
  }
  if (!deactivate || !disabledMaterial_) return;
  for (Renderer* renderer : Object().GetComponentsInChildren<Renderer>(true)) {
    replacedMaterials_.emplace_back(renderer, renderer->SharedMaterial());
    renderer->SetSharedMaterial(disabledMaterial_);
  }
}

void Describe(Fields& f, ScalingButton& button) {
  Describe(f, static_cast<BaseButton&>(button));
  f("TargetScale", button.targetScale_)("ScaleTime", button.scaleTime_)("DisabledMaterial", button.disabledMaterial_);
}

void ScalingGameObjectButton::SetupDerivedButton() {
  // The up visual comes first because the base set-up may then switch to the disabled one.
  if (visuals_.Find(Object())) visuals_.ShowOnly(visuals_.up);
  ScalingButton::SetupDerivedButton();
}

void ScalingGameObjectButton::ButtonUp(bool isPlayingSound, bool isFiringEvent) {
  visuals_.ShowOnly(visuals_.up);
  ScalingButton::ButtonUp(isPlayingSound, isFiringEvent);
}

void ScalingGameObjectButton::ButtonDown(bool isPlayingSound, bool isFiringEvent) {
  visuals_.ShowOnly(visuals_.down);
  ScalingButton::ButtonDown(isPlayingSound, isFiringEvent);
}

// The base isn't called, so the gradient and the materials stay as they are.
void ScalingGameObjectButton::ColorButtonDeactivated(bool deactivate) {
  visuals_.ShowOnly(deactivate ? visuals_.disabled : visuals_.up);
}

void Describe(Fields& f, ScalingGameObjectButton& button) {
  Describe(f, static_cast<ScalingButton&>(button));
  Describe(f, button.visuals_);
}

}  // namespace velkor::ui
