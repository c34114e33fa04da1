/*
 * Pans content with one finger, then lets it coast and spring back into its bounds. `OnUpdate`
 * acts on the state: without a drag it begins one, switches to zooming or coasts, and during a
 * drag it places the content by the finger's offset from the start. Coasting and dragging both end
 * in `MoveTo`, which applies the stretch limit and announces the move before making it.
 * `SetUIPos`, the tween and the auto-scroll move the content without that step.
 */
#include "ui/widgets/scrolling/slider.h"

#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "engine/templates/fields.h"
#include "ui/widgets/raycast_manager.h"
#include "ui/widgets/widget_dependencies.h"

namespace velkor::ui {

namespace {

constexpr float kDamping = 3, kSpring = 12;  // per second
constexpr float kResistance = 0.67f;         // the share of a pull past the bounds that the content doesn't follow
constexpr float kRestDistance = 0.01f, kRestSpeed = 0.1f;
// So many frames without movement are allowed before `Coast` stops working and sending events.
constexpr int kIdleFrames = 5;

// Inside the bounds the position is unchanged; 100 units past an edge become 33. If `low` exceeds
// `high`, `high` wins.
float Resisted(float position, float low, float high) {
  return Lerp(position, std::min(std::max(position, low), high), kResistance);
}

/// One frame of momentum along one axis, integrated exactly so that the frame rate doesn't matter.
void CoastAlong(float& position, float& velocity, float low, float high, float scale, float seconds) {
  // Past an edge only the spring below acts, and a very low speed is dropped so that the content
  // comes to rest.
  if (position < low || position > high || std::abs(velocity) < kRestSpeed) velocity = 0;
  const float lost = velocity * ApproachShare(kDamping, seconds);
  velocity -= lost;
  // With exponential damping the distance covered is the lost speed divided by the rate. At 300
  // units a second, 0.1 s loses about 78 and moves about 26. The speed is in world units and the
  // position is local, hence the scale.
  if (scale != 0) position += lost / kDamping / scale;
  const float inside = std::min(std::max(position, low), high);
  // Inside the bounds both ends of the blend are equal and nothing moves. Outside, the last 0.01
  // units are skipped so that it arrives.
  position =
      std::abs(inside - position) < kRestDistance ? inside : Lerp(position, inside, ApproachShare(kSpring, seconds));
}

}  // namespace

void Slider::Initialize() {
  state_ = State::NotDragging;
  parts_.Find(*this);
}

void Slider::OnUpdate() {
  if (!canSlide_ || !parts_.IsComplete()) return;
  switch (state_) {
    case State::NotDragging:
      return UpdateNotDragging();
    case State::Dragging:
      return UpdateDragging();
    case State::Zooming:
      if (!IsPinched()) state_ = State::NotDragging;
  }
}

bool Slider::IsPinched() const { return IsZoomable() && GetScene().System<Input>().CountHeldTouches() == 2; }

void Slider::UpdateNotDragging() {
  if (isInteractionEnabled_ && drag_.Begin(*services_, *parts_.collider)) {
    // Set before the event, so that listeners already see `IsDragging`.
    state_ = State::Dragging;
    dragStartPosition_ = GetUIPos().XY();
    idleFrames_ = 0;
    startDragEvent_.Dispatch();
  } else if (isInteractionEnabled_ && IsPinched()) {
    state_ = State::Zooming;
  } else {
    Coast();
  }
}

void Slider::Coast() {
  Vector3 position = GetUIPos();
  // A resting slider stops here and sends no more events. A position set from outside differs from
  // `lastPosition_` and gets past this check.
  if (position == lastPosition_ && idleFrames_ >= kIdleFrames) return;
  if (position == lastPosition_) ++idleFrames_;
  lastPosition_ = position;
  const float seconds = GetScene().Clock().UnscaledDeltaTime();
  const Vector3 scale = parts_.anchor->WorldScale();
  if (isHorizontal_) CoastAlong(position.x, velocity_.x, bounds_.x, bounds_.Right(), scale.x, seconds);
  if (isVertical_) CoastAlong(position.y, velocity_.y, bounds_.y, bounds_.Top(), scale.y, seconds);
  MoveTo(position);
  notDraggingEvent_.Dispatch();
}

void Slider::UpdateDragging() {
  const DragTracker::Phase phase = drag_.Update();
  if (phase == DragTracker::Phase::Lost) return ForceEndDrag();
  if (IsPinched()) {
    ForceEndDrag();
    // Has to follow `ForceEndDrag`, which sets the state to `NotDragging`.
    state_ = State::Zooming;
    return;
  }
  // Refreshed every frame, so that after the release `Coast` carries on with the last speed. A
  // disabled axis is multiplied by 0.
  velocity_ = Scale(drag_.Velocity(), Vector2(isHorizontal_, isVertical_));
  Vector3 position = GetUIPos();
  const Vector3 scale = parts_.anchor->WorldScale();
  const Vector2 offset = drag_.Offset();
  if (isHorizontal_ && scale.x != 0) {
    // Counted from the start of the drag, so that resistance isn't applied again to an already
    // resisted position. From -20, a finger offset of 240 at scale 2 leads to 100; with the upper
    // bound at 0, the content goes to 33.
    position.x = Resisted(dragStartPosition_.x + offset.x / scale.x, bounds_.x, bounds_.Right());
  }
  if (isVertical_ && scale.y != 0) {
    position.y = Resisted(dragStartPosition_.y + offset.y / scale.y, bounds_.y, bounds_.Top());
  }
  MoveTo(position);
  draggingEvent_.Dispatch(offset);
  // A listener may have ended the drag during the events above, and the end must not be reported
  // twice.
  if (phase == DragTracker::Phase::Lifted && IsDragging()) EndDrag();
}

void Slider::MoveTo(Vector3 destination) {
  destination = ConstrainDestination(destination);
  if (destination == GetUIPos()) return;
  movingEvent_.Dispatch(destination, GetUIPos());
  SetUIPos(destination);
}

void Slider::EndDrag() {
  state_ = State::NotDragging;
  endDragEvent_.Dispatch(drag_.Offset());
}

void Slider::ForceEndDrag() {
  if (!IsDragging()) return;
  // Cleared before `EndDrag`, so that its listeners see no speed and `Coast` has no momentum to
  // use.
  velocity_ = {};
  EndDrag();
}

Vector3 Slider::ConstrainDestination(Vector3 destination) const {
  // A hard stop on top of the resistance: bounds of -500 to 0 with a stretch of 200 allow -700 to
  // 200.
  const Vector2 low = bounds_.Low() - maxStretch_, high = bounds_.High() + maxStretch_;
  if (isHorizontal_) destination.x = std::min(std::max(destination.x, low.x), high.x);
  if (isVertical_) destination.y = std::min(std::max(destination.y, low.y), high.y);
  return destination;
}

bool Slider::AtBounds(bool checkXBounds, bool checkYBounds) const {
  const Vector2 low = bounds_.Low() - maxStretch_, high = bounds_.High() + maxStretch_, at = GetUIPos().XY();
  // Equality counts, because `ConstrainDestination` stops the content exactly on the limit.
  return (checkXBounds && (at.x <= low.x || at.x >= high.x)) || (checkYBounds && (at.y <= low.y || at.y >= high.y));
}

void Slider::SetSlideable(bool slideable) {
  canSlide_ = slideable;
  // Otherwise the old momentum would resume when sliding is turned on again.
  if (!slideable) velocity_ = {};
}

void Slider::SetColliderPosition(Vector3 center) {
  Initialize();
  if (parts_.collider) parts_.collider->SetCenter(center);
}

void Slider::SetColliderSize(Vector3 size) {
  Initialize();
  if (parts_.collider) parts_.collider->SetSize(size);
}

void Slider::SetUIAnchorPosition(Vector3 position) {
  Initialize();
  if (parts_.anchor) parts_.anchor->SetLocalPosition(position);
}

BoxCollider* Slider::SliderCollider() {
  // Looks up the children without `Initialize`, which would drop a running drag.
  if (!parts_.collider) parts_.Find(*this);
  return parts_.collider.Get();
}

std::optional<Vector2> Slider::ColliderHit(Vector2 screenPoint) const {
  const auto hit = parts_.collider ? services_->raycasts.Raycast(*parts_.collider, screenPoint) : std::nullopt;
  return hit ? std::optional(hit->point.XY()) : std::nullopt;
}

void Slider::SetUIPos(Vector3 position) {
  if (parts_.content) parts_.content->SetLocalPosition(position);
}

Tween Slider::TweenUIPositionTo(float duration, Vector3 target, Ease ease, std::function<void()> done, bool realTime) {
  // Without content the tween runs on the slider's own object and moves nothing, but `done` is
  // still attached.
  Tween tween(parts_.content ? *parts_.content : Object(), duration, ease);
  if (parts_.content) tween.MoveTo(target);
  if (done) tween.WhenDone(std::move(done));
  if (realTime) tween.Unscaled();
  return tween.Start();
}

void Slider::ResetUIPosToStart() {
  Vector3 position = GetUIPos();
  // With both axes disabled, both go back to 0.
  if (isHorizontal_ || !isVertical_) position.x = 0;
  if (isVertical_ || !isHorizontal_) position.y = 0;
  SetUIPos(position);
  StopTasks();
}

void Slider::AutoScroll(Vector3 scrollRate, float waitTime, bool stopOnInput) {
  // Two auto-scrolls at once would overwrite each other's position.
  StopTasks();
  StartTask(CoAutoScroll(scrollRate, waitTime, stopOnInput));
}

Task<> Slider::CoAutoScroll(Vector3 scrollRate, float waitTime, bool stopOnInput) {
  const FrameClock& clock = GetScene().Clock();
  const double start = clock.UnscaledTime() + waitTime;
  const auto isStopped = [this, stopOnInput] { return stopOnInput && state_ != State::NotDragging; };
  // Input during the wait ends it early, and the loop below then doesn't run.
  co_await Until([&] { return clock.UnscaledTime() >= start || isStopped(); });
  // Read after the wait, so that moves made in the meantime are kept.
  const Vector3 from = GetUIPos();
  while (!isStopped()) {
    // Derived from the total time, so that uneven frames don't add up to an error: a rate of 50
    // gives 100 units after 2 s.
    SetUIPos(from + scrollRate * static_cast<float>(clock.UnscaledTime() - start));
    if (AtBounds(scrollRate.x > 0, scrollRate.y > 0)) break;
    co_await NextFrame();
  }
}

void Describe(Fields& f, Slider& slider) {
  Describe(f, slider.parts_);
  f("HorizontalEnabled", slider.isHorizontal_)("VerticalEnabled", slider.isVertical_);
  f("MaxStretchX", slider.maxStretch_.x)("MaxStretchY", slider.maxStretch_.y);
  f("CanSlideIfFullyVisible", slider.canSlideIfFullyVisible_)("CanZoom", slider.canZoom_);
}

}  // namespace velkor::ui
