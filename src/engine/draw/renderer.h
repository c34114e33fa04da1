#pragma once

#include "engine/draw/clip_rectangle.h"
#include "engine/draw/material.h"
#include "engine/draw/sorting_layer.h"
#include "engine/forward.h"
#include "engine/scene/component.h"

#include <cstdint>
#include <memory>
#include <string_view>
#include <utility>

namespace velkor {

/// Base of everything that can be seen. What is drawn later covers what was drawn before: sorting layer, then order,
/// then the material's queue, then depth (far first), then the order of creation.
class Renderer : public Component {
 public:
  SortingLayer GetSortingLayer() const { return layer_; }
  void SetSortingLayer(SortingLayer layer) { layer_ = layer; }
  std::string_view SortingLayerName() const { return EnumName(layer_); }
  /// An unknown name changes nothing.
  void SetSortingLayerName(std::string_view name);
  int SortingOrder() const { return order_; }
  void SetSortingOrder(int order) { order_ = order; }
  /// Makes it a part of another renderer, which decides on layer, order and depth; parts come by their place. So a
  /// canvas sorts as one. Null ends that, and so does another parent.
  void SortWithin(Renderer* whole, uint32_t place = 0);

  /// Null is the plain one.
  const Shared<Material>& SharedMaterial() const { return material_; }
  void SetSharedMaterial(Shared<Material> material) { material_ = std::move(material); }
  /// One that only this renderer uses: a copy, if others have it too.
  Material& OwnMaterial();
  /// Values that replace the material's for this renderer only; null when there are none.
  const MaterialValues* Overrides() const { return overrides_.get(); }
  void SetOverrides(MaterialValues values);

  /// What it covers, in its object's space.
  virtual Bounds LocalBounds() const = 0;
  Bounds WorldBounds() const { return Transformed(LocalBounds(), Object().ToWorld()); }

  /// Adds its shapes, in the world's space. The paint comes from the material; set its texture, and colour vertices
  /// with `paint.Pack`.
  virtual void Draw(DrawList& list, Paint& paint) = 0;

  // A derived hook calls its base's.
  void OnEnabled() override;
  void OnDisabled() override;
  void OnParentChanged() override;

 private:
  friend class Drawing;
  friend void Describe(Fields& f, Renderer& renderer);
  void DrawWithMaterial(DrawList& list);

  SortingLayer layer_ = SortingLayer::Default;
  int order_ = 0;
  uint32_t place_ = 0;
  uint32_t index_ = 0;  // in the drawing's list while enabled
  Ref<Renderer> whole_;
  Shared<Material> material_;
  std::unique_ptr<MaterialValues> overrides_;
  ClipAbove clip_;
};
void Describe(Fields& f, Renderer& renderer);

}  // namespace velkor
