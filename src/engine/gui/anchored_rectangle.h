#pragma once

#include "engine/math.h"
#include "engine/scene/component.h"

namespace velkor {

/// Gives its object a rectangle that is anchored in that of the parent, and moves and grows with it. What else is
/// on the object fills it: a sprite, a text, a collider, a clip rectangle.
///
/// The object is placed at the rectangle's pivot. The place that a template gives the object counts from the anchors,
/// and with another parent it keeps its place between them.
class AnchoredRectangle final : public Component {
 public:
  /// Two points of the parent's rectangle, as shares from its lower left corner. Where they are one, the size is fixed;
  /// where they differ, the rectangle grows with the parent's.
  Vector2 AnchorLow() const { return anchorLow_; }
  Vector2 AnchorHigh() const { return anchorHigh_; }
  void SetAnchors(Vector2 low, Vector2 high);
  /// As a share of its own size.
  Vector2 Pivot() const { return pivot_; }
  void SetPivot(Vector2 pivot);

  /// The pivot's place, seen from the same point between the anchors.
  Vector2 AnchoredPosition() const;
  void SetAnchoredPosition(Vector2 position);
  /// How much larger it is than the rectangle between its anchors: its size where these are one.
  Vector2 SizeDelta() const { return sizeDelta_; }
  void SetSizeDelta(Vector2 delta);

  /// In the object's space.
  Rectangle Area() const;
  Vector2 Size() const { return Area().Size(); }
  void SetSize(Vector2 size);
  /// Moves and resizes it to a rectangle in the parent object's space.
  void Place(const Rectangle& area);
  /// For components that the object has got since the last change.
  void Fill();

  void OnCreated() override { Update(); }
  void OnParentChanged() override { Update(); }

 private:
  friend void Describe(Fields& f, AnchoredRectangle& rectangle);

  /// The rectangle between the anchors, in the parent object's space.
  Rectangle AnchorArea() const;
  Vector2 AnchorPoint() const;
  /// Follows the anchors, and has everything follow that depends on this rectangle.
  void Update();

  Vector2 anchorLow_{0.5f, 0.5f}, anchorHigh_{0.5f, 0.5f}, pivot_{0.5f, 0.5f}, sizeDelta_{100, 100};
  Vector2 anchorPoint_;  // where it was when the object was last placed
  Rectangle filled_;
};

}  // namespace velkor
