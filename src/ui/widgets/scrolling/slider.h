#pragma once

#include "base/async/signal.h"
#include "engine/animation/tween.h"
#include "ui/widgets/scrolling/drag_tracker.h"
#include "ui/widgets/scrolling/slider_parts.h"

#include <cstdint>
#include <functional>
#include <optional>

namespace velkor::ui {

/// Lets one finger pan content within bounds, with momentum and a rubber band at the edges. Positions are the
/// content's local ones; see `SliderParts` for the children that it needs. It ignores the time scale.
class Slider : public Component {
 public:
  void Inject(WidgetDependencies& services) { services_ = &services; }
  /// Finds the children, and drops a drag without an event.
  void Initialize();

  /// The content may move left from `x` by `width`, and up from `y` by `height`.
  void SetUIBounds(float x, float y, float width, float height) { bounds_ = {x - width, y, width, height}; }
  /// How far it can be pulled past the bounds.
  void SetStretchLimits(float x, float y) { maxStretch_ = {x, y}; }
  /// Whether it is stretched to the limit.
  bool AtBounds(bool checkXBounds, bool checkYBounds) const;
  virtual Vector3 ConstrainDestination(Vector3 destination) const;

  // These three call `Initialize` first.
  void SetColliderPosition(Vector3 center);
  void SetColliderSize(Vector3 size);
  void SetUIAnchorPosition(Vector3 position);
  BoxCollider* SliderCollider();
  GameObject* GetUITransform() const { return parts_.content.Get(); }
  GameObject* GetUIAnchor() const { return parts_.anchor.Get(); }
  /// The world point at which a point of the screen hits the collider.
  std::optional<Vector2> ColliderHit(Vector2 screenPoint) const;

  Vector3 GetUIPos() const { return parts_.content ? parts_.content->LocalPosition() : Vector3(); }
  void SetUIPos(Vector3 position);
  Tween TweenUIPositionTo(float duration, Vector3 target, Ease ease, std::function<void()> done = {},
                          bool realTime = false);
  /// Back to 0 along the enabled axes. Ends an auto-scroll.
  void ResetUIPosToStart();
  /// After the wait, moves at `scrollRate` until an axis with a positive rate is stretched to its limit.
  void AutoScroll(Vector3 scrollRate, float waitTime, bool stopOnInput);
  void StopAutoScroll() { StopTasks(); }

  bool IsSlideable() const { return canSlide_; }
  /// Turning it off freezes the content.
  void SetSlideable(bool slideable);
  bool IsInteractionEnabled() const { return isInteractionEnabled_; }
  /// While it is off no drag begins, but momentum goes on.
  void SetInteractionEnabled(bool enabled) { isInteractionEnabled_ = enabled; }
  bool IsHorizontalEnabled() const { return isHorizontal_; }
  bool IsVerticalEnabled() const { return isVertical_; }
  bool IsZoomable() const { return canSlide_ && canZoom_; }
  /// For owners that turn sliding off when the content fits.
  bool CanSlideIfFullyVisible() const { return canSlideIfFullyVisible_; }

  bool IsDragging() const { return state_ == State::Dragging; }
  /// Whether the current or last drag has moved too far for a tap.
  bool IsSliding() const { return drag_.HasMoved(); }
  Vector2 GetCursorPos() const { return drag_.Position(); }
  Vector3 GetVelocity() const { return velocity_; }
  /// Ends a drag without momentum.
  void ForceEndDrag();

  ReadOnlySignal<>& StartDragEvent() { return startDragEvent_; }
  /// Every frame of a drag, with the finger's offset from its start in world units.
  ReadOnlySignal<Vector2>& DraggingEvent() { return draggingEvent_; }
  ReadOnlySignal<Vector2>& EndDragEvent() { return endDragEvent_; }
  /// Every frame without a drag, until the content has come to rest.
  ReadOnlySignal<>& NotDraggingEvent() { return notDraggingEvent_; }
  /// Before the content moves: the new and the old position.
  ReadOnlySignal<Vector3, Vector3>& OnSliderMovingEvent() { return movingEvent_; }

  void OnCreated() override { Initialize(); }
  void OnUpdate() override;
  void OnDisabled() override { ForceEndDrag(); }

 private:
  friend void Describe(Fields& f, Slider& slider);
  enum class State : uint8_t { NotDragging, Dragging, Zooming };

  bool IsPinched() const;
  void UpdateNotDragging();
  void UpdateDragging();
  void Coast();
  void EndDrag();
  void MoveTo(Vector3 destination);
  Task<> CoAutoScroll(Vector3 scrollRate, float waitTime, bool stopOnInput);

  WidgetDependencies* services_ = nullptr;
  SliderParts parts_;
  bool isHorizontal_ = true, isVertical_ = true;
  Vector2 maxStretch_{200, 200};
  bool canSlideIfFullyVisible_ = true, canZoom_ = false;
  Rectangle bounds_;

  bool canSlide_ = true, isInteractionEnabled_ = true;
  State state_ = State::NotDragging;
  DragTracker drag_;
  Vector2 dragStartPosition_, velocity_;
  Vector3 lastPosition_;
  int idleFrames_ = 0;

  Signal<> startDragEvent_, notDraggingEvent_;
  Signal<Vector2> draggingEvent_, endDragEvent_;
  Signal<Vector3, Vector3> movingEvent_;
};
void Describe(Fields& f, Slider& slider);

}  // namespace velkor::ui
