/*
 * Lets a ray hit a box by moving the ray into the object's space, where the box is parallel to the
 * axes. Cut narrows the stretch of the ray between `begin` and `end` one axis after another, and
 * what remains lies inside the box.
 */
#include "engine/input/box_collider.h"

#include "engine/input/colliders.h"
#include "engine/scene/components.h"
#include "engine/scene/scene.h"
#include "engine/templates/fields.h"

#include <cmath>

namespace velkor {
namespace {

/// Cuts the part of a line that lies between two planes across one axis. False when nothing is left.
bool Cut(float origin, float direction, float low, float high, float& begin, float& end) {
  // A line parallel to the planes never crosses them: it is between them everywhere or nowhere.
  if (direction == 0) return origin >= low && origin <= high;
  float first = (low - origin) / direction, second = (high - origin) / direction;
  if (std::isnan(first) || std::isnan(second)) return false;  // an infinite position or scale
  // A negative direction meets the high plane first, hence min and max. From -5 with direction 1,
  // planes at -0.5 and 0.5 give 4.5 to 5.5.
  begin = std::max(begin, std::min(first, second));
  end = std::min(end, std::max(first, second));
  return begin <= end;
}

}  // namespace

std::optional<RayHit> BoxCollider::Raycast(const Ray& ray, float length) {
  if (!IsActiveAndEnabled()) return {};
  Matrix toObject = Object().ToWorld().Inverse();
  Vector3 origin = toObject.Point(ray.origin) - center_, direction = toObject.Direction(ray.direction);
  if (direction == Vector3()) return {};  // scaled to nothing
  Vector3 half = size_ / 2;
  // A ray that starts inside the box hits at distance 0.
  float begin = 0, end = length;
  if (!Cut(origin.x, direction.x, -half.x, half.x, begin, end) ||
      !Cut(origin.y, direction.y, -half.y, half.y, begin, end) ||
      !Cut(origin.z, direction.z, -half.z, half.z, begin, end)) {
    return {};
  }
  return RayHit{this, ray.At(begin), begin};
}

void BoxCollider::OnEnabled() { GetScene().System<Colliders>().colliders_.Add(*this, place_); }
void BoxCollider::OnDisabled() { GetScene().System<Colliders>().colliders_.Remove(place_); }

void Describe(Fields& f, BoxCollider& collider) { f("Center", collider.center_)("Size", collider.size_); }

void AddInputComponents(Components& components) { components.Add<BoxCollider>("BoxCollider"); }

}  // namespace velkor
