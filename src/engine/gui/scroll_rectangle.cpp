/*
 * Moves a content with the finger and lets it coast and swing back afterwards. OnBeginDrag notes
 * where finger and content are, and OnDrag places the content relative to that. OnLateUpdate
 * measures the velocity while the drag lasts and spends it once the drag has ended. Both ask
 * WayBack how far a position lies beyond the content's ends, and work in the space of the
 * content's parent.
 */
#include "engine/gui/scroll_rectangle.h"

#include "engine/scene/scene.h"

#include <cmath>

namespace velkor {
namespace {

// A speed of 1000 is 135 after one second.
constexpr float kSpeedLeftAfterSecond = 0.135f;
constexpr float kSlowest = 1;     // units a second; slower is still
// At 60 frames a second, each frame covers about 22% of what is left.
constexpr float kSwingBack = 15;  // share of the way back that a second takes, continuously
constexpr float kStretchiness = 0.55f;

/// The first of a direction's edges that has to move inwards: how far.
float WayBackAlong(float low, float high, float contentLow, float contentHigh, bool startsHigh) {
  // What is smaller than the rectangle stays at its beginning: left, or at the top.
  if (contentHigh - contentLow <= high - low) return startsHigh ? high - contentHigh : low - contentLow;
  // Content from 10 to 500 in a rectangle from 0 to 200 has to move by -10. Both edges can't lie
  // inside at once, since the content is larger here.
  if (contentLow > low) return low - contentLow;
  if (contentHigh < high) return high - contentHigh;
  return 0;
}

/// How far content shows that is pulled so far beyond its end; it never leaves the rectangle.
float Stretch(float beyond, float size) {
  if (size <= 0) return 0;
  // Pulled 100 beyond the end of a rectangle of 400, it shows about 48. The result nears `size`
  // but doesn't reach it, and copysign keeps the direction.
  return std::copysign((1 - 1 / (std::abs(beyond) * kStretchiness / size + 1)) * size, beyond);
}

}  // namespace

Vector2 ScrollRectangle::ToContentParent(Vector3 world) const {
  const GameObject* parent = content_->Object().Parent();
  return (parent ? parent->ToWorld().Inverse().Point(world) : world).XY();
}

Vector2 ScrollRectangle::WayBack(Vector2 position) const {
  const auto* own = GetComponent<AnchoredRectangle>();
  if (!own || movement_ == ScrollMovement::Unrestricted) return {};
  const Matrix& toWorld = Object().ToWorld();
  const Rectangle area = own->Area();
  const Vector2 low = ToContentParent(toWorld.Point(area.Low())), high = ToContentParent(toWorld.Point(area.High()));
  const Vector2 scale = content_->Object().LocalScale().XY();
  const Rectangle content = content_->Area();
  // `position` is an anchored position, so only its difference from the present one is added to
  // the local position: local 30, anchored 10 and a wanted 25 give 45.
  const Vector2 place = content_->Object().LocalPosition().XY() + position - content_->AnchoredPosition();
  const Vector2 contentLow = place + Scale(content.Low(), scale), contentHigh = place + Scale(content.High(), scale);
  return OnlyScrolled({WayBackAlong(low.x, high.x, contentLow.x, contentHigh.x, false),
                       WayBackAlong(low.y, high.y, contentLow.y, contentHigh.y, true)});
}

void ScrollRectangle::OnBeginDrag(const Pointer& pointer) {
  if (content_) {
    dragStart_ = ToContentParent(pointer.world);
    // lastPosition_ starts here too, or the first velocity measured would include movement from
    // before the drag.
    contentStart_ = lastPosition_ = content_->AnchoredPosition();
    velocity_ = {};
    isDragging_ = true;
  }
  beginMessage_.Send();
  dragBegan_.Dispatch(pointer);
}

void ScrollRectangle::OnDrag(const Pointer& pointer) {
  if (isDragging_ && content_) {
    const Vector2 present = content_->AnchoredPosition();
    // Counted from the start of the drag and not from the last event, so what the ends hold back
    // doesn't add up and the content stays under the finger on its return.
    const Vector2 wanted = contentStart_ + ToContentParent(pointer.world) - dragStart_;
    Vector2 position(isHorizontal_ ? wanted.x : present.x, isVertical_ ? wanted.y : present.y);
    const Vector2 back = WayBack(position);
    // This puts the content exactly at its end; an elastic one is then let out again by the
    // stretched part.
    position += back;
    if (movement_ == ScrollMovement::Elastic) {
      const Vector2 size = GetComponent<AnchoredRectangle>() ? GetComponent<AnchoredRectangle>()->Size() : Vector2();
      position -= Vector2(Stretch(back.x, size.x), Stretch(back.y, size.y));
    }
    content_->SetAnchoredPosition(position);
  }
  dragged_.Dispatch(pointer);
}

void ScrollRectangle::OnEndDrag(const Pointer& pointer) {
  // The velocity stays, and OnLateUpdate coasts with it.
  isDragging_ = false;
  endMessage_.Send();
  dragEnded_.Dispatch(pointer);
}

void ScrollRectangle::OnDisabled() {
  isDragging_ = false;
  velocity_ = {};
}

void ScrollRectangle::OnLateUpdate() {
  const float seconds = GetScene().Clock().UnscaledDeltaTime();
  if (!content_ || seconds <= 0) return;
  const Vector2 present = content_->AnchoredPosition();
  if (isDragging_) {
    const Vector2 speed = (present - lastPosition_) / seconds;
    // Smoothed, so one uneven frame doesn't decide the swing: at 60 frames a second each counts
    // about 15%. A finger that rests before lifting lets the speed fade.
    velocity_ = OnlyScrolled(Lerp(velocity_, speed, 1 - std::exp(-10 * seconds)));
    lastPosition_ = present;
    return;
  }

  // Integrated exactly, so that the distance doesn't depend on the frame rate.
  const Vector2 before = OnlyScrolled(velocity_);
  velocity_ = before * std::pow(kSpeedLeftAfterSecond, seconds);
  // The distance is the change in speed divided by the logarithm of the decay: from 1000 to 135 in
  // a second is about 432 units.
  Vector2 position = present + (velocity_ - before) / std::log(kSpeedLeftAfterSecond);
  if (Length(velocity_) < kSlowest) velocity_ = {};
  const Vector2 back = WayBack(position);
  if (movement_ == ScrollMovement::Clamped) {
    position += back;
    velocity_ = {back.x != 0 ? 0 : velocity_.x, back.y != 0 ? 0 : velocity_.y};
  } else if (back != Vector2()) {
    const float share = 1 - std::exp(-kSwingBack * seconds);
    // The last half unit is taken at once, as a share of the rest would never quite arrive.
    position += Length(back) < 0.5f ? back : back * share;
    velocity_ = {back.x != 0 ? velocity_.x * (1 - share) : velocity_.x,
                 back.y != 0 ? velocity_.y * (1 - share) : velocity_.y};
  }
  if (position != present) content_->SetAnchoredPosition(position);
}

void Describe(Fields& f, ScrollRectangle& s) {
  f("Content", s.content_)("Horizontal", s.isHorizontal_)("Vertical", s.isVertical_)("Movement", s.movement_);
  f("BeginDrag", s.beginMessage_)("EndDrag", s.endMessage_);
}

}  // namespace velkor
