#pragma once

#include "base/async/subscription.h"
#include "base/reflect/inject.h"
#include "engine/input/ray.h"
#include "ui/forward.h"

#include <optional>
#include <vector>

namespace velkor::ui {

/// Hit-tests colliders at a screen point. An overlay pushes a ray limit to block touches behind it.
class RaycastManager {
 public:
  /// Of a dialog or an alert: what is behind it takes no touches.
  static constexpr float kDialogRayLimit = 10;

  INJECT(RaycastManager(Scene& scene, CameraManager& cameras));

  /// Until the subscription ends, touches reach no farther than this depth in the world. The latest limit counts.
  [[nodiscard]] Subscription PushRayLimit(float depth);

  /// Tests this collider only, ignoring those in front of it, up to the limit.
  std::optional<RayHit> Raycast(BoxCollider& collider, Vector2 screenPoint) const;
  std::optional<RayHit> Raycast(BoxCollider& collider, Vector2 screenPoint, const Camera& camera) const;
  /// The nearest collider, also behind the limit.
  std::optional<RayHit> Raycast(Vector2 screenPoint) const;

 private:
  struct Limit {
    int number;
    float depth;
  };

  void ApplyLimit() const;

  Scene& scene_;
  CameraManager& cameras_;
  std::vector<Limit> limits_{{0, 1000}};
  int lastNumber_ = 0;
};

}  // namespace velkor::ui
