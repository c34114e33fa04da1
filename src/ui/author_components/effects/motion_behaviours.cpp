/*
 * Components that move, turn or scale their object over time or in answer to another object. Most
 * work is done per frame from the scene clock; AutoRotate and RotationRandomizer use unscaled time
 * and so go on while game time is stopped. SmoothLookAt and the distance shadow run in the late
 * update. AutoScaleComponent acts once, on the first frame. The state kept between frames, such as
 * elapsed time, velocity or start values, belongs to each component alone.
 */
#include "ui/author_components/effects/motion_behaviours.h"

#include "engine/draw/camera.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/scene/scene.h"
#include "engine/templates/fields.h"
#include "ui/author_components/effects/transforms.h"
#include "ui/effects/motion/easing.h"
#include "ui/viewport/camera_manager.h"

namespace velkor::ui {
namespace {

constexpr float kDesignWidth = 1920, kSmallestIgnoredRatio = 0.95f;
constexpr float kSmoothTime = 0.1f;

/// One step of a critically damped spring.
Vector2 SmoothDamp(Vector2 position, Vector2 target, Vector2& velocity, float seconds) {
  // This is the exact solution for a target at rest, so it stays stable for long frames. The
  // frequency is 20: from rest at an offset of 10, a step of 0.1 s gives a decay of about 0.135
  // and a new offset of (10 + 20) * 0.135, about 4. The caller must keep `velocity` between steps.
  constexpr float kFrequency = 2 / kSmoothTime;
  const float decay = std::exp(-kFrequency * seconds);
  const Vector2 offset = position - target, change = (velocity + offset * kFrequency) * seconds;
  velocity = (velocity - change * kFrequency) * decay;
  return target + (offset + change) * decay;
}

}  // namespace

void RepeatingMotion::OnUpdate() {
  const float seconds = GetScene().Clock().DeltaTime();
  elapsed_ += seconds;
  if (isWaiting_) {
    if (elapsed_ < repeatDelay_) return;
    // The frame that ends the wait is already the first of the next run, which begins again from
    // startPosition_.
    elapsed_ = seconds;
  }
  // moveRate_ is the length of a run in seconds. At 0 the end is reached at once, and the division
  // below isn't carried out.
  isWaiting_ = elapsed_ >= moveRate_;
  const Vector3 now = Object().Position();
  const Vector3 end(x_ ? endPosition_.x : now.x, y_ ? endPosition_.y : now.y, z_ ? endPosition_.z : now.z);
  Object().SetPosition(isWaiting_ ? end : Lerp(startPosition_, end, elapsed_ / moveRate_));
  if (isWaiting_) elapsed_ = 0;
}

void Describe(Fields& f, RepeatingMotion& motion) {
  f("EndPosition", motion.endPosition_)("X", motion.x_)("Y", motion.y_)("Z", motion.z_);
  f("MoveRate", motion.moveRate_)("RepeatDelay", motion.repeatDelay_);
}

void AutoRotate::OnUpdate() {
  const Quaternion turn = Quaternion::FromEuler(speed_ * GetScene().Clock().UnscaledDeltaTime());
  Object().SetLocalTurn(Combine(Object().LocalTurn(), turn));
}

void Describe(Fields& f, AutoRotate& rotate) { f("RotateSpeed", rotate.speed_); }

// The start delay is treated as the first pause. Enabling again drops a turn that was under way
// and waits anew from the current rotation.
void RotationRandomizer::OnEnabled() {
  isTurning_ = false;
  elapsed_ = 0;
  duration_ = startDelay_;
}

void RotationRandomizer::OnUpdate() {
  const float seconds = GetScene().Clock().UnscaledDeltaTime();
  if (movementSpeed_ != 0) {
    // Moves along the object's own y axis, so the path curves as it turns. The step is capped at
    // one second's worth, which limits the jump after a long frame.
    Object().SetPosition(Object().ToWorld().Point({0, movementSpeed_ * std::min(seconds, 1.0f)}));
  }
  elapsed_ += seconds;
  const bool hasEnded = elapsed_ >= duration_;
  if (isTurning_) {
    // The last step sets the goal itself, so no rounding is left over; it also avoids dividing by
    // a duration of 0.
    Object().SetTurn(hasEnded ? goal_ : Slerp(start_, goal_, Evaluate(SimpleEase::EaseInOut, elapsed_ / duration_)));
  }
  if (!hasEnded) return;

  Random& random = GetScene().System<Random>();
  // Turns and pauses alternate, each with a newly drawn duration. With both delay limits at 0 the
  // pause lasts 0 and the next turn is set up on the following update.
  isTurning_ = !isTurning_;
  elapsed_ = 0;
  if (isTurning_) {
    duration_ = random.Between(minDuration_, maxDuration_);
    start_ = Object().Turn();
    goal_ = Quaternion::FromEuler(RandomBetween(random, minRotation_, maxRotation_));
  } else {
    duration_ = minDelay_ > 0 || maxDelay_ > 0 ? random.Between(minDelay_, maxDelay_) : 0;
  }
}

void Describe(Fields& f, RotationRandomizer& r) {
  f("StartDelay", r.startDelay_)("MinRotation", r.minRotation_)("MaxRotation", r.maxRotation_);
  f("MinRotationDuration", r.minDuration_)("MaxRotationDuration", r.maxDuration_)("MovementSpeed", r.movementSpeed_);
  f("MinDelayBetweenRotation", r.minDelay_)("MaxDelayBetweenRotation", r.maxDelay_);
}

float AutoScaleComponent::CalculateRatio() const { return cameras_->MainCamera().VisibleSize().x / kDesignWidth; }

void AutoScaleComponent::OnFirstFrame() {
  const float ratio = CalculateRatio();
  // A visible width of 1440 gives 0.75 and scales the object down; from 0.95 up it is left alone,
  // so it is never enlarged. An offset to the pivot of 100 then becomes 75, before postOffset_ is
  // added.
  if (ratio >= kSmallestIgnoredRatio) return;
  const Vector3 scale(ratio, ratio, 1);
  Object().SetLocalScale(scale);
  if (needScalePosition_) Object().SetLocalPosition(Scale(offsetToPivot_, scale) + postOffset_);
}

void Describe(Fields& f, AutoScaleComponent& scale) {
  f("OffsetToPivot", scale.offsetToPivot_)("PostOffset", scale.postOffset_);
  f("NeedScalePosition", scale.needScalePosition_);
}

void SmoothFollowProjectile::RegisterObjectToFollow(const std::string& path) {
  target_ = GetScene().Find(path);
  state_ = State::TransitionToNextTarget;
}

void SmoothFollowProjectile::OnUpdate() {
  const float seconds = GetScene().Clock().DeltaTime();
  // A frame without elapsed time must be skipped: the step would leave the position unchanged, and
  // a transition would take that for its arrival and go idle.
  if (state_ == State::Idle || !target_ || seconds == 0) return;
  const bool isFollowing = state_ == State::FollowCurrentTarget;
  const Vector3 now = Object().LocalPosition();
  const Vector2 goal = target_->LocalPosition().XY() + (isFollowing ? Vector2() : Vector2(1, 1));
  Vector3 next(SmoothDamp(now.XY(), goal, velocity_, seconds), now.z);
  if (isFollowing) {
    const Camera* camera = GetComponent<Camera>();
    const float halfHeight = camera ? camera->VisibleSize().y / 2 : 0;
    next.x = std::max(std::min(next.x, max_.x), min_.x);
    if (next.y >= max_.y) next.y = max_.y - halfHeight;
    if (next.y < min_.y) next.y = min_.y + halfHeight;
  } else {
    next.y = std::max(next.y, min_.y);
    // The transition ends once a step hardly moves the object any more.
    if (IsNear(next, now)) state_ = State::Idle;
  }
  Object().SetLocalPosition(next);
}

void Describe(Fields& f, SmoothFollowProjectile& follow) {
  f("Target", follow.target_)("Min", follow.min_)("Max", follow.max_);
  f.Message("RegisterObjectToFollow", &SmoothFollowProjectile::RegisterObjectToFollow);
  f.Message("BeginFollowing", &SmoothFollowProjectile::BeginFollowing);
}

void SmoothLookAt::OnLateUpdate() {
  if (!target_) return;
  const Vector3 way = target_->Position() - Object().Position();
  // With both objects in the same place there is no direction to look in, so the rotation is kept.
  if (way == Vector3()) return;
  if (smooth_) {
    // Pitch and yaw that point the z axis at the target: a way of (1, 0, 0) gives a yaw of 90
    // degrees. The blend is damping times frame time, limited to 1 so that a long frame reaches
    // the target rotation without passing it.
    const Vector3 radians(-std::atan2(way.y, std::hypot(way.x, way.z)), std::atan2(way.x, way.z));
    const float t = std::clamp(GetScene().Clock().DeltaTime() * damping_, 0.0f, 1.0f);
    return Object().SetTurn(Slerp(Object().Turn(), Quaternion::FromEuler(radians * kRadiansToDegrees), t));
  }
  constexpr Vector3 kBack(0, 0, -1);
  // Here the negative z axis is turned to the target at once. If the way is parallel to that axis,
  // the cross product gives no axis, and y serves for the half turn needed when the target lies on
  // the positive side.
  const Vector3 axis = Normalized(Cross(kBack, way));
  Object().SetTurn(Quaternion::AboutAxis(axis == Vector3() ? Vector3(0, 1) : axis, AngleBetween(kBack, way)));
}

void Describe(Fields& f, SmoothLookAt& look) {
  f("Target", look.target_)("Damping", look.damping_)("Smooth", look.smooth_);
}

void EffectsObjectDistanceShadow::OnFirstFrame() {
  if (caster_) casterStart_ = casterPosition_ = caster_->Position();
  contactPosition_ = Object().Position();
  contactScale_ = Object().LocalScale();
  if (const auto* sprite = GetComponent<SpriteRenderer>()) contactColor_ = sprite->GetColor();
}

void EffectsObjectDistanceShadow::OnLateUpdate() {
  // casterPosition_ changes only together with the shadow, so small movements add up until they
  // are noticed.
  if (!caster_ || IsNear(caster_->Position(), casterPosition_)) return;
  casterPosition_ = caster_->Position();
  const Vector3 moved = casterPosition_ - casterStart_;
  // The share of the height at which the shadow is fully distant: risen by 1 with a distance of 4
  // gives 0.25. The order of the tests keeps a distance of 0 out of the division.
  const float t = moved.y <= 0 ? 0 : moved.y >= distanceBetween_ ? 1 : moved.y / distanceBetween_;
  // The shadow follows the caster sideways and downwards but stays on its level when the caster
  // rises.
  Object().SetPosition(contactPosition_ + Vector3(moved.x, std::min(moved.y, 0.0f)));
  Object().SetLocalScale(Lerp(contactScale_, distantScale_, t));
  if (auto* sprite = GetComponent<SpriteRenderer>()) sprite->SetColor(Lerp(contactColor_, distantColor_, t));
}

void Describe(Fields& f, EffectsObjectDistanceShadow& shadow) {
  f("Object", shadow.caster_)("DistanceBetween", shadow.distanceBetween_);
  f("DistantScale", shadow.distantScale_)("DistantColor", shadow.distantColor_);
}

}  // namespace velkor::ui
