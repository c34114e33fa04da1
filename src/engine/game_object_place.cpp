/*
 * Stores an object's place relative to its parent and derives the world matrix from it when
 * needed. Setters only mark the matrix stale.
 */
#include "engine/game_object.h"

namespace velkor {

void GameObject::SetLocalPosition(Vector3 position) {
  position_ = position;
  MarkPlaceStale();
}

void GameObject::SetPosition(Vector3 position) {
  SetLocalPosition(parent_ ? parent_->ToWorld().Inverse().Point(position) : position);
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
  // Undoing the world rotation leaves the scale on the diagonal, at elements 0, 5 and 10.
  Matrix unturned = Matrix::FromPlace({}, Turn().Inverse(), {1, 1, 1}) * ToWorld();
  return {unturned.m[0], unturned.m[5], unturned.m[10]};
}

void GameObject::MarkPlaceStale() {
  // Whatever is below a stale object is stale already, because UpdateToWorld brings the parent up
  // to date before the child. So the walk can stop here.
  if (isPlaceStale_) return;
  isPlaceStale_ = true;
  for (GameObject* child : children_) child->MarkPlaceStale();
}

void GameObject::UpdateToWorld() const {
  Matrix local = Matrix::FromPlace(position_, rotation_, scale_);
  toWorld_ = parent_ ? parent_->ToWorld() * local : local;
  isPlaceStale_ = false;
  ++placeVersion_;
}

}  // namespace velkor
