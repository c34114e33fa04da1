/*
 * Holds what all renderers have in common: they join the scene's Drawing system while enabled, and
 * a new parent resets their clipping and sorting group. DrawWithMaterial turns the material and
 * the overrides into a Paint and passes it to the derived class's Draw.
 */
#include "engine/draw/renderer.h"

#include "engine/draw/drawing.h"
#include "engine/scene/scene.h"
#include "engine/templates/fields.h"

namespace velkor {

void Renderer::SetSortingLayerName(std::string_view name) {
  auto layer = ParseEnum<SortingLayer>(name);
  // A value that parses but has no name is ignored like an unknown name.
  if (layer && !EnumName(*layer).empty()) layer_ = *layer;
}

void Renderer::SortWithin(Renderer* whole, uint32_t place) {
  whole_ = whole;
  place_ = place;
}

Material& Renderer::OwnMaterial() {
  if (!material_.IsOnlyOne()) material_ = material_ ? material_->Copy() : Shared(new Material);
  return *material_;
}

void Renderer::SetOverrides(MaterialValues values) {
  // An empty set becomes null, so that DrawWithMaterial can take its short way without a material.
  overrides_ = values.IsEmpty() ? nullptr : std::make_unique<MaterialValues>(std::move(values));
}

void Renderer::OnEnabled() { GetScene().System<Drawing>().Add(*this); }
void Renderer::OnDisabled() { GetScene().System<Drawing>().Remove(*this); }
void Renderer::OnParentChanged() {
  clip_.Forget();
  whole_ = {};
}

void Renderer::DrawWithMaterial(DrawList& list) {
  Paint paint;
  if (!material_ && !overrides_) return Draw(list, paint);
  static const Material plain;
  const Material& material = material_ ? *material_ : plain;
  Effect effect;
  Matrix toUnit;
  if (material.GetShader() == Shader::Sweep) {
    Bounds bounds = LocalBounds();
    Vector3 size = bounds.Size();
    // Takes world space to the bounds' own square, 0 to 1 from the low corner. With bounds from
    // -100 to 100, a local x of -50 becomes 0.25. The depth is scaled by 1, as flat bounds would
    // leave a matrix without an inverse.
    toUnit = (Object().ToWorld() * Matrix::FromPlace(bounds.low, {}, {size.x, size.y, 1})).Inverse();
  }
  paint = material.MakePaint(overrides_.get(), toUnit, effect);
  Draw(list, paint);
}

void Describe(Fields& f, Renderer& renderer) {
  f("SortingLayer", renderer.layer_)("SortingOrder", renderer.order_)("Material", renderer.material_);
}

}  // namespace velkor
