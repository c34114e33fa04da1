#pragma once

#include "engine/forward.h"
#include "engine/math.h"

#include <limits>

namespace velkor {

struct Ray {
  static constexpr float kEndless = std::numeric_limits<float>::infinity();

  /// From the camera through a point of the screen, in pixels from its lower left corner.
  static Ray Through(const Camera& camera, Vector2 screenPoint);
  Vector3 At(float distance) const { return origin + direction * distance; }

  Vector3 origin, direction;  // the direction's length is 1
};

struct RayHit {
  BoxCollider* collider;
  Vector3 point;
  float distance;  // from the ray's origin
};

}  // namespace velkor
