/*
 * Finds the colliders under a screen point and manages the depth beyond which touches don't count.
 * Of the limits in the list the last is in force; ApplyLimit hands it to the input gate, which the
 * tests of a single collider then ask.
 */
#include "ui/widgets/raycast_manager.h"

#include "engine/input/box_collider.h"
#include "engine/input/colliders.h"
#include "engine/input/input_gate.h"
#include "engine/scene/scene.h"
#include "ui/viewport/camera_manager.h"

namespace velkor::ui {

RaycastManager::RaycastManager(Scene& scene, CameraManager& cameras) : scene_(scene), cameras_(cameras) {
  ApplyLimit();
}

void RaycastManager::ApplyLimit() const { scene_.System<InputGate>().SetDepthLimit(limits_.back().depth); }

Subscription RaycastManager::PushRayLimit(float depth) {
  const int number = ++lastNumber_;
  limits_.push_back({number, depth});
  ApplyLimit();
  return Subscription([this, number] {
    // Subscriptions may end in any order, so the limit is found by its number: if 1 ends before 2,
    // 2 stays in force. Pushed limits count from 1, so the initial one, number 0, remains and the
    // list doesn't run empty.
    std::erase_if(limits_, [&](Limit limit) { return limit.number == number; });
    ApplyLimit();
  });
}

std::optional<RayHit> RaycastManager::Raycast(BoxCollider& collider, Vector2 screenPoint) const {
  return Raycast(collider, screenPoint, cameras_.MainCamera());
}

std::optional<RayHit> RaycastManager::Raycast(BoxCollider& collider, Vector2 screenPoint, const Camera& camera) const {
  std::optional<RayHit> hit = collider.Raycast(Ray::Through(camera, screenPoint));
  return hit && scene_.System<InputGate>().Reaches(hit->point.z) ? hit : std::nullopt;
}

std::optional<RayHit> RaycastManager::Raycast(Vector2 screenPoint) const {
  return scene_.System<Colliders>().Raycast(Ray::Through(cameras_.MainCamera(), screenPoint));
}

}  // namespace velkor::ui
