#include "engine/input/colliders.h"

#include "engine/draw/camera.h"
#include "engine/draw/clip_rectangle.h"
#include "engine/input/box_collider.h"
#include "engine/input/pointers.h"
#include "engine/scene/scene.h"

#include <cmath>

namespace velkor {
namespace {

/// Distances that differ less are the same: rounding must not decide who is in front.
constexpr float kSameDistance = 0.01f;

/// Whether a clip rectangle hides that point of the object: a list's lines can't be touched where they aren't seen.
bool IsClippedAway(const GameObject* object, Vector3 point) {
  for (; object; object = object->Parent()) {
    const auto* clip = object->GetComponent<ClipRectangle>();
    if (!clip || !clip->IsActiveAndEnabled()) continue;
    if (!clip->Area().Contains(object->ToWorld().Inverse().Point(point).XY())) return true;
  }
  return false;
}

}  // namespace

Ray Ray::Through(const Camera& camera, Vector2 screenPoint) {
  constexpr float kFar = 1000;  // any distance will do; a longer one loses less to rounding
  Vector3 origin = camera.ScreenToWorld(screenPoint);
  return {origin, Normalized(camera.ScreenToWorld({screenPoint, kFar}) - origin)};
}

Colliders::Colliders(Scene& scene) { scene.System<Pointers>(); }

std::optional<RayHit> Colliders::Raycast(const Ray& ray, float length, RenderLayers layers) {
  std::optional<RayHit> nearest;
  colliders_.ForEach([&](BoxCollider& collider) {
    if (!layers.Contains(collider.Object().Layer())) return;
    std::optional<RayHit> hit = collider.Raycast(ray, length);
    if (!hit || IsClippedAway(&collider.Object(), hit->point)) return;
    bool isNearer = !nearest || hit->distance < nearest->distance - kSameDistance;
    if (isNearer || (hit->distance < nearest->distance + kSameDistance &&
                     collider.Object().ComesAfter(nearest->collider->Object()))) {
      nearest = hit;
    }
  });
  return nearest;
}

}  // namespace velkor
