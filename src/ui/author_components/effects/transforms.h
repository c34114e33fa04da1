#pragma once

#include "base/random.h"
#include "engine/math.h"

#include <cmath>

namespace velkor::ui {

// Vector and rotation arithmetic that several effects share.

/// Each component is drawn separately; the bounds may be in either order.
inline Vector3 RandomBetween(Random& random, Vector3 a, Vector3 b) {
  return {random.Between(a.x, b.x), random.Between(a.y, b.y), random.Between(a.z, b.z)};
}

/// In degrees; 0 when one of them is zero.
inline float AngleBetween(Vector3 a, Vector3 b) {
  return std::atan2(Length(Cross(a, b)), Dot(a, b)) * kRadiansToDegrees;
}

inline bool IsNear(Vector3 a, Vector3 b) { return Distance(a, b) < 1e-5f; }

/// Spherical interpolation, the shorter way round.
inline Quaternion Slerp(Quaternion from, Quaternion to, float t) {
  const Quaternion turn = to * from.Inverse();
  const Vector3 axis = Vector3(turn.x, turn.y, turn.z) * (turn.w < 0 ? -1.0f : 1.0f);
  if (Length(axis) < 1e-6f) return to;
  const float degrees = 2 * std::atan2(Length(axis), std::abs(turn.w)) * kRadiansToDegrees;
  return Quaternion::AboutAxis(Normalized(axis), degrees * t) * from;
}

/// `turn` after `rotation`. Renormalised, so that rounding errors don't add up when it is applied every frame.
inline Quaternion Combine(Quaternion turn, Quaternion rotation) {
  const Quaternion q = turn * rotation;
  const float length = std::sqrt(q.x * q.x + q.y * q.y + q.z * q.z + q.w * q.w);
  return {q.x / length, q.y / length, q.z / length, q.w / length};
}

}  // namespace velkor::ui
