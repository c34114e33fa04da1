/*
 * Turns one finger's screen positions into world positions, a drag flag and a speed. `Begin`
 * stores the finger and its starting point, after which `Update` has to run once a frame. Both
 * pass the touch to `Follow`, whose timed samples `Velocity` averages. `ApproachShare` stands
 * apart from the tracker and gives the easing step for one frame.
 */
#include "ui/widgets/scrolling/drag_tracker.h"

#include "engine/input/box_collider.h"
#include "engine/input/input.h"
#include "engine/input/input_gate.h"
#include "engine/input/pointers.h"
#include "engine/scene/scene.h"
#include "ui/viewport/camera_manager.h"
#include "ui/widgets/raycast_manager.h"
#include "ui/widgets/widget_dependencies.h"

namespace velkor::ui {

namespace {

constexpr double kVelocityWindow = 0.1;  // seconds

}  // namespace

bool DragTracker::Begin(WidgetDependencies& services, BoxCollider& collider) {
  Scene& scene = collider.GetScene();
  const Touch* touch = scene.System<Input>().FindSingleNewTouch();
  if (!touch) return false;
  const std::optional<RayHit> hit = services.raycasts.Raycast(collider, touch->position);
  if (!hit || !scene.System<InputGate>().MayBegin(collider.Object(), hit->point.z)) return false;
  Begin(services, scene, *touch);
  return true;
}

void DragTracker::Begin(WidgetDependencies& services, Scene& scene, const Touch& touch) {
  services_ = &services;
  scene_ = &scene;
  finger_ = touch.finger;
  hasMoved_ = false;
  samples_.clear();
  Follow(touch);
  // `Follow` has to run first, because it sets `position_`; the offset then starts at zero.
  start_ = position_;
}

DragTracker::Phase DragTracker::Update() {
  auto& input = scene_->System<Input>();
  const Touch* touch = input.FindContinuingTouch(finger_);
  if (!touch || !scene_->System<InputGate>().IsOpen()) return Phase::Lost;
  // A release without movement says nothing about the speed.
  if (touch->IsDown() || touch->delta != Vector2()) Follow(*touch);
  // Once set, this stays set until the next `Begin`, so moving back to the start doesn't make a
  // tap again.
  hasMoved_ = hasMoved_ || Length(Offset()) > DragTarget::kThreshold;
  if (hasMoved_) input.MarkAsDrag(finger_);
  return touch->IsDown() ? Phase::Held : Phase::Lifted;
}

void DragTracker::Follow(const Touch& touch) {
  screenPosition_ = touch.position;
  position_ = services_->cameras.MainCamera().ScreenToWorld(touch.position).XY();
  const double now = scene_->Clock().RealTime();
  // The trimming below keeps two samples or more and drops the oldest only while the second is at
  // least 0.1 s old. With samples at 0, 0.04, 0.12 and 0.15 s, the one at 0 goes.
  samples_.push_back({now, position_});
  while (samples_.size() > 2 && now - samples_[1].time >= kVelocityWindow) samples_.erase(samples_.begin());
}

Vector2 DragTracker::Velocity() const {
  // A single sample, or several with the same time, would lead to a division by zero.
  if (samples_.size() < 2 || samples_.back().time <= samples_.front().time) return {};
  const auto seconds = static_cast<float>(samples_.back().time - samples_.front().time);
  return (samples_.back().position - samples_.front().position) / seconds;
}

// Two short steps leave the same remainder as one long step. At rate 10, 0.1 s covers 1 - e^-1,
// about 63%.
float ApproachShare(float rate, float seconds) { return 1 - std::exp(-rate * seconds); }

}  // namespace velkor::ui
