/*
 * Turns the touches of each frame into calls on press and drag targets. Update first follows the
 * fingers already tracked, then takes up touches that have just begun, so a new one is first
 * followed in the next update. Begin fixes a finger's camera, depth and targets through a raycast
 * and the gate; Follow moves its pointer, cancels what can't go on, and drops the entry once
 * nothing is left to tell. Presses and drags end through EndPress and EndDrag, which empty the
 * target first, so that it hears of the end once.
 */
#include "engine/input/pointers.h"

#include "base/log/log.h"
#include "engine/draw/camera.h"
#include "engine/draw/drawing.h"
#include "engine/input/box_collider.h"
#include "engine/input/colliders.h"
#include "engine/input/input.h"
#include "engine/input/input_gate.h"
#include "engine/scene/scene.h"

#include <ranges>

namespace velkor {
namespace {

template <class T>
T* FindTarget(const GameObject* object) {
  for (; object; object = object->Parent()) {
    for (const auto& component : object->Components()) {
      if (!component->IsActiveAndEnabled()) continue;
      if (T* target = ComponentAs<T>(*component)) return target;
    }
  }
  return nullptr;
}

/// Whether somebody has begun something that can't go on.
template <class T>
bool IsHidden(const Ref<T>& target) {
  // T needn't derive from Component, hence the cast across. An empty reference, or a target that
  // is no component, counts as not hidden.
  auto* component = dynamic_cast<const Component*>(target.Get());
  return component && !component->IsActiveAndEnabled();
}

template <class T>
void Tell(const Ref<T>& target, void (T::*what)(const Pointer&), const Pointer& pointer) {
  if (!target) return;
  // A target that throws is logged and left, so the other fingers still get their turn in the same
  // update.
  try {
    ((*target).*what)(pointer);
  } catch (const std::exception& error) {
    Logger::Get("ENGINE").Error(error, "Touching something failed:");
  }
}

}  // namespace

Pointers::Pointers(Scene& scene)
    : scene_(scene),
      input_(scene.System<Input>()),
      gate_(scene.System<InputGate>()),
      frames_(scene.Frames().At(FrameStep::Input).AddListener([this] { Update(); })) {}

void Pointers::Update() {
  std::erase_if(tracked_, [this](Tracked& tracked) { return !Follow(tracked); });
  for (const Touch& touch : input_.Touches()) {
    if (touch.phase == TouchPhase::Began) Begin(touch);
  }
}

Pointers::Hit Pointers::FindHit(Vector2 position) const {
  // The last camera is asked first, and its hit wins even over a nearer one of another camera.
  for (Camera* camera : scene_.System<Drawing>().Cameras() | std::views::reverse) {
    Ray ray = Ray::Through(*camera, position);
    std::optional<RayHit> hit = scene_.System<Colliders>().Raycast(ray, camera->FarClip(), camera->Layers());
    if (hit) return {camera, &hit->collider->Object(), hit->point};
  }
  return {};
}

void Pointers::Begin(const Touch& touch) {
  Hit hit = FindHit(touch.position);
  if (!hit.object || !gate_.MayBegin(*hit.object, hit.point.z)) return;
  Tracked tracked{{touch.finger, touch.position, hit.point, hit.point},
                  hit.camera,
                  hit.camera->WorldToScreen(hit.point).z,
                  FindTarget<PressTarget>(hit.object),
                  FindTarget<DragTarget>(hit.object)};
  if (!tracked.pressed && !tracked.draggable) return;
  tracked_.push_back(tracked);
  Tell(tracked.pressed, &PressTarget::OnPress, tracked.pointer);
}

bool Pointers::Follow(Tracked& tracked) {
  const Touch* touch = input_.FindTouch(tracked.pointer.finger);
  bool isLost = !touch || touch->phase == TouchPhase::Canceled || !tracked.camera;
  if (!isLost) {
    tracked.pointer.position = touch->position;
    tracked.pointer.world = tracked.camera->ScreenToWorld({touch->position, tracked.depth});
  }
  const float moved = Distance(tracked.pointer.start, tracked.pointer.world);
  const bool isSwipe = !isLost && (touch->isDrag || moved > PressTarget::kSwipeDistance);
  const bool isShutOut = !gate_.IsOpen() || !gate_.Reaches(tracked.pointer.start.z);
  // A shut gate cancels a press only when the finger lifts, though it ends a drag at once. This
  // must come before the click below, which then finds no press.
  if (isLost || isSwipe || (isShutOut && !touch->IsDown()) || IsHidden(tracked.pressed)) EndPress(tracked, true);
  if (isLost || isShutOut || IsHidden(tracked.draggable)) EndDrag(tracked, true);
  if (isLost) return false;

  // With a draggable, the press gives way at 12 units; without one it can last up to 60 and still
  // click.
  if (tracked.draggable && !tracked.isDragging && moved > DragTarget::kThreshold) {
    EndPress(tracked, true);
    input_.MarkAsDrag(touch->finger);
    tracked.isDragging = true;
    Tell(tracked.draggable, &DragTarget::OnBeginDrag, tracked.pointer);
  }
  if (tracked.isDragging && touch->delta != Vector2()) Tell(tracked.draggable, &DragTarget::OnDrag, tracked.pointer);
  if (touch->IsDown()) return tracked.pressed || tracked.draggable;
  EndPress(tracked, false);
  EndDrag(tracked, false);
  return false;
}

void Pointers::EndPress(Tracked& tracked, bool isCanceled) {
  Ref<PressTarget> pressed = std::exchange(tracked.pressed, {});
  if (!pressed) return;
  Pointer pointer = tracked.pointer;
  pointer.isCanceled = isCanceled;
  // Asked before OnRelease, as that call may move or hide what lies under the finger.
  bool isClick = !isCanceled && FindTarget<PressTarget>(FindHit(pointer.position).object) == pressed.Get();
  Tell(pressed, &PressTarget::OnRelease, pointer);
  if (isClick) Tell(pressed, &PressTarget::OnClick, pointer);
}

void Pointers::EndDrag(Tracked& tracked, bool isCanceled) {
  Ref<DragTarget> dragged = std::exchange(tracked.draggable, {});
  // A drag that never began ends silently.
  if (!std::exchange(tracked.isDragging, false)) return;
  Pointer pointer = tracked.pointer;
  pointer.isCanceled = isCanceled;
  Tell(dragged, &DragTarget::OnEndDrag, pointer);
}

}  // namespace velkor
