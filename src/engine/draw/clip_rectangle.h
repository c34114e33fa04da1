#pragma once

#include "engine/draw/sorting_layer.h"
#include "engine/forward.h"
#include "engine/scene/component.h"

#include <array>
#include <cstdint>
#include <span>
#include <vector>

namespace velkor {

class ClipRectangle;

/// The nearest enabled clip rectangle at or above an object, remembered.
class ClipAbove {
 public:
  ClipRectangle* Find(const GameObject* from, const Drawing& drawing);
  void Forget() { version_ = 0; }

 private:
  Ref<ClipRectangle> clip_;
  uint32_t version_ = 0;
};

/// Hides what its object and all below it draw outside of a rectangle. Only layers up to a given one: what is moved
/// further to the front shows whole. Clip rectangles inside each other hide together.
class ClipRectangle final : public Component {
 public:
  /// In the object's space.
  const Rectangle& Area() const { return area_; }
  void SetArea(const Rectangle& area) { area_ = area; }
  SortingLayer LastLayer() const { return lastLayer_; }
  void SetLastLayer(SortingLayer layer) { lastLayer_ = layer; }

  /// One side of the rectangle: a distance that grows towards the inside, as factors of a point's x, y, z and 1.
  using Edge = std::array<float, 4>;
  /// The sides that hide things of that layer, those of the clip rectangles around it included.
  void CollectEdges(SortingLayer layer, std::vector<Edge>& edges);

  void OnEnabled() override;
  void OnDisabled() override;
  void OnParentChanged() override { outer_.Forget(); }

 private:
  friend void Describe(Fields& f, ClipRectangle& clip);

  Rectangle area_;
  SortingLayer lastLayer_ = SortingLayer::ToolTip;
  ClipAbove outer_;
};

enum class Visibility { None, Part, Whole };
Visibility Test(const Bounds& bounds, std::span<const ClipRectangle::Edge> edges);
/// Adds the visible part of all triangles of `from`, which has one texture a call, to `to`.
void Clip(const DrawList& from, std::span<const ClipRectangle::Edge> edges, DrawList& to);

}  // namespace velkor
