#pragma once

#include "base/async/signal.h"
#include "base/reflect/enum_names.h"
#include "engine/gui/anchored_rectangle.h"
#include "engine/input/pointers.h"
#include "engine/scene/component.h"
#include "engine/templates/fields.h"

#include <cstdint>

namespace velkor {

/// What happens at the content's ends: it can be pulled further and comes back; it stops; it goes on.
enum class ScrollMovement : uint8_t { Elastic, Clamped, Unrestricted };
ENUM_NAMES(ScrollMovement, Elastic, Clamped, Unrestricted)

/// Lets fingers move a content behind its object's rectangle, with a swing. The object needs a collider for places
/// where the content has none, and a clip rectangle to hide what is outside.
class ScrollRectangle final : public Component, public DragTarget {
 public:
  AnchoredRectangle* Content() const { return content_.Get(); }
  void SetContent(AnchoredRectangle* content) { content_ = content; }
  bool IsHorizontal() const { return isHorizontal_; }
  void SetHorizontal(bool isHorizontal) { isHorizontal_ = isHorizontal; }
  bool IsVertical() const { return isVertical_; }
  void SetVertical(bool isVertical) { isVertical_ = isVertical; }
  ScrollMovement Movement() const { return movement_; }
  void SetMovement(ScrollMovement movement) { movement_ = movement; }

  /// Of the content, in units a second.
  Vector2 Velocity() const { return velocity_; }
  void SetVelocity(Vector2 velocity) { velocity_ = velocity; }
  bool IsDragging() const { return isDragging_; }

  ReadOnlySignal<Pointer>& DragBegan() { return dragBegan_; }
  ReadOnlySignal<Pointer>& Dragged() { return dragged_; }
  ReadOnlySignal<Pointer>& DragEnded() { return dragEnded_; }

  void OnBeginDrag(const Pointer& pointer) override;
  void OnDrag(const Pointer& pointer) override;
  void OnEndDrag(const Pointer& pointer) override;
  void OnLateUpdate() override;
  void OnDisabled() override;

 private:
  friend void Describe(Fields& f, ScrollRectangle& scroll);

  /// What the content would have to move by to fill the rectangle again, if it lay at `position`.
  Vector2 WayBack(Vector2 position) const;
  /// A point of the world, as the content's parent sees it.
  Vector2 ToContentParent(Vector3 world) const;
  Vector2 OnlyScrolled(Vector2 v) const { return {isHorizontal_ ? v.x : 0, isVertical_ ? v.y : 0}; }

  Ref<AnchoredRectangle> content_;
  bool isHorizontal_ = true, isVertical_ = true;
  ScrollMovement movement_ = ScrollMovement::Elastic;
  MessageCall beginMessage_, endMessage_;
  Signal<Pointer> dragBegan_, dragged_, dragEnded_;

  Vector2 velocity_, lastPosition_;
  Vector2 dragStart_, contentStart_;
  bool isDragging_ = false;
};

}  // namespace velkor
