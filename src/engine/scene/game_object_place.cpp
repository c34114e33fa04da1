/*
 * Keeps each object's place as position, turn and scale within its parent, and derives the world
 * matrix from them on demand. A setter only marks the object and all below it stale; the next
 * `ToWorld` multiplies down from the root and caches the result. World setters first convert their
 * argument into the parent's space.
 */
#include "engine/scene/game_object.h"

#include <algorithm>
#include <array>

namespace velkor {

void GameObject::SetLocalPosition(Vector3 position) {
  position_ = position;
  MarkPlaceStale();
}

void GameObject::SetPosition(Vector3 position) {
  SetLocalPosition(parent_ ? parent_->FromWorld().Point(position) : position);
}

void GameObject::SetLocalTurn(Quaternion rotation) {
  rotation_ = rotation;
  MarkPlaceStale();
}

Quaternion GameObject::Turn() const { return parent_ ? parent_->Turn() * rotation_ : rotation_; }

void GameObject::SetTurn(Quaternion rotation) {
  SetLocalTurn(parent_ ? parent_->Turn().Inverse() * rotation : rotation);
}

void GameObject::SetLocalScale(Vector3 scale) {
  scale_ = scale;
  MarkPlaceStale();
}

Vector3 GameObject::WorldScale() const {
  if (!parent_) return scale_;
  Matrix unturned = Matrix::FromPlace({}, Turn().Inverse(), {1, 1, 1}) * ToWorld();
  return {unturned.m[0], unturned.m[5], unturned.m[10]};
}

// A column scaled to zero would leave the matrix without an inverse, so a unit vector along the
// turned axis replaces it in a local copy; the cached matrix stays as it is.
Matrix GameObject::FromWorld() const {
  Matrix toWorld = ToWorld();
  const Vector3 axes[] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};
  for (int i = 0; i < 3; ++i) {
    if (toWorld.Direction(axes[i]) != Vector3()) continue;
    const Vector3 axis = Turn() * axes[i];
    std::ranges::copy(std::array{axis.x, axis.y, axis.z}, &toWorld.m[i * 4]);
  }
  return toWorld.Inverse();
}

// Must run while `parent_` is still the old parent, since the world place and old scale are read
// through it. Under an unturned parent of scale 2, an object of world scale 4 gets local scale 2.
void GameObject::TakePlaceWithin(const GameObject* parent) {
  const Matrix local = parent ? parent->FromWorld() * ToWorld() : ToWorld();
  const Quaternion rotation = parent ? parent->Turn().Inverse() * Turn() : Turn();
  const Matrix unturned = Matrix::FromPlace({}, rotation.Inverse(), {1, 1, 1}) * local;
  const Vector3 oldParentScale = parent_ ? parent_->WorldScale() : Vector3(1, 1, 1);
  position_ = local.Translation();
  rotation_ = rotation;
  // Out of a parent that was scaled to nothing, say before it popped up, it must not stay invisible for good.
  if (oldParentScale.x != 0) scale_.x = unturned.m[0];
  if (oldParentScale.y != 0) scale_.y = unturned.m[5];
  if (oldParentScale.z != 0) scale_.z = unturned.m[10];
}

void GameObject::MarkPlaceStale() {
  // A stale object implies a stale subtree, so the walk can stop here.
  if (isPlaceStale_) return;
  isPlaceStale_ = true;
  for (GameObject* child : children_) child->MarkPlaceStale();
}

void GameObject::UpdateToWorld() const {
  if (parent_) {
    toWorld_ = parent_->ToWorld() * Matrix::FromPlace(position_, rotation_, scale_);
  } else {
    toWorld_ = Matrix::FromPlace(position_, rotation_, scale_);
  }
  isPlaceStale_ = false;
}

}  // namespace velkor
