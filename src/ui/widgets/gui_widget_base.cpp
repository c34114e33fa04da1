/*
 * Follows a press on a widget from the touch that begins it to its end. While enabled, the widget
 * is registered with the manager, which calls UpdateWidget; that looks for a new touch and, once
 * it has one, leaves the press to HandlePress until this returns true. The finger is remembered so
 * that later frames follow the same touch. The services must be injected before the widget is
 * created or enabled.
 */
#include "ui/widgets/gui_widget_base.h"

#include "engine/audio/audio_clip.h"
#include "engine/draw/camera.h"
#include "engine/input/box_collider.h"
#include "engine/input/colliders.h"
#include "engine/input/input.h"
#include "engine/input/input_gate.h"
#include "engine/scene/scene.h"
#include "engine/templates/fields.h"
#include "ui/rendered_bounds.h"
#include "ui/sound/sound_manager.h"
#include "ui/viewport/camera_manager.h"
#include "ui/widgets/gui_widget_manager.h"
#include "ui/widgets/raycast_manager.h"
#include "ui/widgets/widget_dependencies.h"

#include <algorithm>

namespace velkor::ui {

void GuiWidgetBase::OnCreated() {
  if (!viewCamera_) viewCamera_ = services_->cameras.MainCamera();
  collider_ = GetComponent<BoxCollider>();
  // A collider from the template keeps its bounds; only one added here is fitted to what is
  // rendered.
  if (collider_) return;
  collider_ = Object().AddComponent<BoxCollider>();
  UpdateColliderBounds();
}

void GuiWidgetBase::OnEnabled() { services_->manager.AddGuiWidget(*this); }

void GuiWidgetBase::OnDisabled() {
  services_->manager.RemoveGuiWidget(*this);
  // A press left open would be taken up again when the widget is next enabled.
  if (isTrackingPress_) PressCanceled();
}

void GuiWidgetBase::SetAcceptingInput(bool isAccepting) {
  isAcceptingInput_ = isAccepting;
  if (!isAccepting && isTrackingPress_) PressCanceled();
}

void GuiWidgetBase::PressCanceled() {
  isTrackingPress_ = false;
  pressTimer_ = 0;
}

bool GuiWidgetBase::UpdateWidget() {
  // This also holds up a press in progress: during the cooldown neither HandlePress nor the timer
  // runs.
  if (!isAcceptingInput_ || GetScene().Clock().Time() < waitsUntil_) return false;
  if (!isTrackingPress_) {
    isTrackingPress_ = IsBeingPressed();
    if (isTrackingPress_) pressTimer_ = 0;
    return isTrackingPress_;
  }
  try {
    if (HandlePress()) isTrackingPress_ = false;
  } catch (...) {
    PressCanceled();  // or it would keep the input from the others
    throw;
  }
  pressTimer_ += GetScene().Clock().DeltaTime();
  return isTrackingPress_;
}

bool GuiWidgetBase::IsBeingPressed() {
  const auto& input = GetScene().System<Input>();
  for (const Touch& touch : input.Touches()) {
    // Every new touch off the widget counts here, even one of several, whereas a press needs a
    // single new touch.
    if (touch.phase == TouchPhase::Began && !ColliderHit(touch.position)) NotBeingPressed();
  }
  const Touch* touch = input.FindSingleNewTouch();
  if (!touch || !ColliderHit(touch->position)) return false;
  // ColliderHit ignores what is in front of the widget, so a second ray, over all of the camera's
  // layers, finds the nearest collider.
  const std::optional<RayHit> front = GetScene().System<Colliders>().Raycast(
      Ray::Through(*viewCamera_, touch->position), Ray::kEndless, viewCamera_->Layers());
  if (!front || front->collider != collider_.Get()) return false;
  finger_ = touch->finger;
  return GetScene().System<InputGate>().MayBegin(Object(), front->point.z);
}

bool GuiWidgetBase::HandlePress() {
  const Touch* touch = PressingTouch();
  if (touch && touch->IsDown()) return false;
  // Without a touch, because it was lost or became a drag, the press ends but is no tap.
  if (touch && ColliderHit(touch->position)) OnTapped();
  return true;
}

void GuiWidgetBase::UpdateColliderBounds() {
  if (!collider_ || !Object().IsActiveInHierarchy()) return;
  const Bounds bounds = RenderedBounds(Object());
  collider_->SetCenter(bounds.Center());
  collider_->SetSize(bounds.Size());
}

const Touch* GuiWidgetBase::PressingTouch() const {
  const Touch* touch = GetScene().System<Input>().FindContinuingTouch(finger_);
  return touch && !touch->isDrag ? touch : nullptr;
}

std::optional<RayHit> GuiWidgetBase::ColliderHit(Vector2 screenPoint) const {
  if (!collider_ || !viewCamera_) return {};  // a template's own camera may go before the widget
  return services_->raycasts.Raycast(*collider_, screenPoint, *viewCamera_);
}

// At 10 s with a wait of 0.5 s, UpdateWidget does nothing until 10.5 s.
void GuiWidgetBase::ResetPressWaitTimer() { waitsUntil_ = GetScene().Clock().Time() + pressedWaitTime_; }

void GuiWidgetBase::PlaySound(const Shared<AudioClip>& clip) const { services_->sounds.PlaySoundEffect(clip); }

void Describe(Fields& f, GuiWidgetBase& widget) {
  f("ViewCamera", widget.viewCamera_)("PressedWaitTime", widget.pressedWaitTime_);
}

}  // namespace velkor::ui
