/*
 * Turns pointer input into motion of an object. The handlers only store flags and the latest
 * pointer position, and OnUpdate does the work once a frame. While the object is held, the
 * pointer's movement goes through MotionOf to Move, and the Difference of two Measure values is
 * kept as the fling. After the release the fling fades into the idle speed through the same Move.
 */
#include "ui/author_components/effects/touch_effects.h"

#include "engine/scene/scene.h"
#include "engine/templates/fields.h"
#include "ui/author_components/effects/transforms.h"
#include "ui/effects/motion/easing.h"

namespace velkor::ui {

void TouchEffect::OnPress(const Pointer& pointer) {
  isPressed_ = true;
  // Both points are set, so that movement counts from this press and not from where the last touch
  // ended.
  pointer_ = lastPointer_ = pointer.world;
}

Vector3 TouchEffect::OnEnabledAxes(Vector3 motion) const {
  return {isAxisEnabled_[0] ? motion.x : 0, isAxisEnabled_[1] ? motion.y : 0, isAxisEnabled_[2] ? motion.z : 0};
}

void TouchEffect::OnUpdate() {
  if (isPressed_ || isDragging_) {
    const Vector3 from = std::exchange(lastPointer_, pointer_);
    sinceRelease_ = 0;
    // Taken before current_ moves on, so the fling is the change measured one frame back.
    fling_ = Difference(previous_, current_);
    previous_ = std::exchange(current_, Measure(from, pointer_));
    return Move(MotionOf(pointer_ - from));
  }
  Vector3 speed = idleSpeed_;
  // A duration of 0 skips this block and with it the division. Half way through, the fling is
  // already halved before it is blended with idleSpeed_.
  if (sinceRelease_ < dampenDuration_) {
    const float t = sinceRelease_ / dampenDuration_;
    speed = Lerp(fling_ * (touchSpeed_ * (1 - t)), idleSpeed_, Evaluate(SimpleEase::EaseOut, t));
  }
  const float seconds = GetScene().Clock().DeltaTime();
  sinceRelease_ += seconds;
  Move(OnEnabledAxes(speed) * seconds);
}

void Describe(Fields& f, TouchEffect& effect) {
  auto& [x, y, z] = effect.isAxisEnabled_;
  f("WorldSpace", effect.worldSpace_)("EnableXAxis", x)("EnableYAxis", y)("EnableZAxis", z);
  f("IdleSpeed", effect.idleSpeed_)("TouchSpeed", effect.touchSpeed_)("DampenDuration", effect.dampenDuration_);
}

EffectsObjectTouchRotation::EffectsObjectTouchRotation() {
  isAxisEnabled_ = {false, true, false};
  idleSpeed_ = {20, -20, 0};
  touchSpeed_ = 25;
}

Vector3 EffectsObjectTouchRotation::MotionOf(Vector3 movement) const {
  return OnEnabledAxes({movement.y, -movement.x, movement.y - movement.x});
}

Vector3 EffectsObjectTouchRotation::Measure(Vector3 from, Vector3 to) const {
  const Quaternion rotation = worldSpace_ ? Object().Turn() : Object().LocalTurn();
  const Vector3 axis = Normalized(MotionOf(to - from));
  if (axis == Vector3()) return rotation.ToEuler();
  return (Quaternion::AboutAxis(axis, AngleBetween(from, to) * touchSpeed_) * rotation).ToEuler();
}

Vector3 EffectsObjectTouchRotation::Difference(Vector3 from, Vector3 to) const {
  const Vector3 turn = to - from;
  // Takes the short way across the wrap of the angles: from 350 to 10 is -340, which becomes 20.
  return {std::remainder(turn.x, 360.0f), std::remainder(turn.y, 360.0f), std::remainder(turn.z, 360.0f)};
}

void EffectsObjectTouchRotation::Move(Vector3 motion) {
  const Quaternion turn = Quaternion::FromEuler(motion);
  // The world turn multiplies from the left, about the world's axes, and the local one from the
  // right, about the object's own.
  if (worldSpace_) return Object().SetTurn(Combine(turn, Object().Turn()));
  Object().SetLocalTurn(Combine(Object().LocalTurn(), turn));
}

EffectsObjectTouchTranslation::EffectsObjectTouchTranslation() {
  isAxisEnabled_ = {true, false, false};
  touchSpeed_ = 0.35f;
}

Vector3 EffectsObjectTouchTranslation::Measure(Vector3 from, Vector3 to) const {
  return Position() * (Distance(from, to) * touchSpeed_);
}

void EffectsObjectTouchTranslation::Move(Vector3 motion) {
  motion.z = 0;
  Object().SetPosition(Object().Position() + (worldSpace_ ? motion : Object().Turn() * motion));
  // Read after the move, so that the limits apply to the new position, in the space that
  // worldSpace_ selects.
  Vector3 position = Position();
  position.x = std::min(std::max(position.x, lowerLimit_.x), upperLimit_.x);
  position.y = std::min(std::max(position.y, lowerLimit_.y), upperLimit_.y);
  if (worldSpace_) return Object().SetPosition(position);
  Object().SetLocalPosition(position);
}

void Describe(Fields& f, EffectsObjectTouchTranslation& effect) {
  Describe(f, static_cast<TouchEffect&>(effect));
  f("LowerPositionLimit", effect.lowerLimit_)("UpperPositionLimit", effect.upperLimit_);
}

}  // namespace velkor::ui
