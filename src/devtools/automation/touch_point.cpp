/*
 * Finds where to touch an object and checks that the touch would arrive. A camera that shows the
 * object's layer projects its center to the screen, then Pointers tells what lies at that point.
 * Whatever stands in the way ends in an exception with the reason.
 */
#include "devtools/automation/touch_point.h"

#include "engine/draw/camera.h"
#include "engine/draw/drawing.h"
#include "engine/draw/renderer.h"
#include "engine/input/box_collider.h"
#include "engine/input/pointers.h"
#include "engine/scene/scene.h"

#include <ranges>

namespace velkor::devtools {
namespace {

Vector3 CenterOf(const GameObject& object) {
  // The collider may sit on a child and its center is relative to that child, hence the child's
  // transform.
  if (const auto* collider = object.GetComponentInChildren<BoxCollider>()) {
    return collider->Object().ToWorld().Point(collider->Center());
  }
  const auto* renderer = object.GetComponent<Renderer>();
  return renderer ? renderer->WorldBounds().Center() : object.Position();
}

}  // namespace

Vector2 FindTouchPoint(Scene& scene, const GameObject& object) {
  if (!object.IsActiveInHierarchy()) throw std::runtime_error(object.Path() + " is inactive.");
  auto& drawing = scene.System<Drawing>();
  // The last camera in the list that shows the layer decides alone: if the point is off the
  // screen, no other is tried.
  for (const Camera* camera : drawing.Cameras() | std::views::reverse) {
    if (!camera->Layers().Contains(object.Layer())) continue;
    const Vector2 point = camera->WorldToScreen(CenterOf(object)).XY();
    const Screen screen = drawing.GetScreen();
    const Vector2 size(static_cast<float>(screen.width), static_cast<float>(screen.height));
    if (!Rectangle::FromCorners({}, size).Contains(point)) {
      throw std::runtime_error(object.Path() + " is outside the screen.");
    }
    const GameObject* touched = scene.System<Pointers>().ObjectAt(point);
    if (!touched) throw std::runtime_error(object.Path() + " takes no touches.");
    // A hit above or below the object counts, too: a label can be chosen although the button
    // around it takes the touch.
    if (touched != &object && !touched->IsBelow(object) && !object.IsBelow(*touched)) {
      throw std::runtime_error(fmt::format("{} is covered by {}.", object.Path(), touched->Path()));
    }
    return point;
  }
  throw std::runtime_error("No camera shows " + object.Path() + ".");
}

}  // namespace velkor::devtools
