/*
 * Keeps a shader's named values and turns them into the paint that triangles are drawn with. The
 * constructor settles which names exist and their types; later changes can only replace those
 * values, and refresh a cached tint. When a paint is made, overrides go before the material's own
 * values, and shaders other than the plain one also get an `Effect` filled.
 */
#include "engine/draw/material.h"

namespace velkor {
namespace {

/// Rows that lead from the world to a place in the light's texture.
void PlaceLight(Effect& effect, const Matrix& light, const Matrix& toUnit) {
  Matrix turned = light;
  // Without its translation the inverse undoes only turning and scaling, about the rectangle's
  // middle. The place is added at the end.
  turned.m[12] = turned.m[13] = turned.m[14] = 0;
  Matrix back = turned.Inverse();
  Vector3 place = light.Translation();
  for (int axis = 0; axis < 4; ++axis) {
    // The last column holds the offset; taking 0.5 from it puts the origin in the middle. With a
    // place of x = 0.3 and no turn, the middle reads u = 0.3, and the light's own middle, 0.5,
    // appears at 0.7.
    float x = toUnit.m[axis * 4] - (axis == 3 ? 0.5f : 0), y = toUnit.m[axis * 4 + 1] - (axis == 3 ? 0.5f : 0);
    effect.lightU[axis] = back.m[0] * x + back.m[4] * y;
    effect.lightV[axis] = back.m[1] * x + back.m[5] * y;
  }
  effect.lightU[3] += place.x;
  effect.lightV[3] += place.y;
}

}  // namespace

// The pointer holds until a value is added or the list is cleared.
const MaterialValues::Value* MaterialValues::Find(std::string_view name) const {
  auto found = std::ranges::find(values_, name, &Entry::name);
  return found == values_.end() ? nullptr : &found->value;
}

void MaterialValues::Set(std::string_view name, Value value) {
  auto found = std::ranges::find(values_, name, &Entry::name);
  if (found == values_.end()) {
    values_.push_back({std::string(name), std::move(value)});
    return;
  }
  if (std::holds_alternative<float>(found->value) && std::holds_alternative<int>(value)) {
    value = static_cast<float>(std::get<int>(value));
  }
  // Keeping the type is what lets `Material` dereference its lookups unchecked.
  if (value.index() == found->value.index()) found->value = std::move(value);
}

Material::Material(Shader shader, Blend blend) : shader_(shader), blend_(blend) {
  values_.values_ = {{"_MainTex", Shared<Texture>()}, {"_Color", Color()}, {"_TintColor", Color()}};
  if (shader == Shader::Grey) values_.Set("_Amount", 1.0f);
  if (shader == Shader::Hue) values_.Set("_Hue", 0.0f);
  if (shader == Shader::Sweep) {
    values_.Set("_SchwingTex", Shared<Texture>());
    values_.Set("_Brightness", 1.0f);
    values_.Set("_TextureRotation", Matrix::FromPlace({0.5f, 0.5f}, {}, {1, 1, 1}));
  }
}

Shared<Material> Material::Copy() const {
  Shared<Material> copy(new Material(shader_, blend_));
  copy->queue_ = queue_;
  copy->values_ = values_;
  copy->tint_ = tint_;
  return copy;
}

void Material::Set(std::string_view name, MaterialValues::Value value) {
  if (!Has(name)) return;
  values_.Set(name, std::move(value));
  // Under `Sweep`, "_TintColor" belongs to the light and mustn't colour the texture.
  tint_ = shader_ == Shader::Sweep ? GetColor() : GetColor() * *Get<Color>("_TintColor");
}

template <class T>
const T& Material::Resolve(const MaterialValues* overrides, std::string_view name) const {
  // An override of the wrong type counts as missing.
  const T* value = overrides ? overrides->Get<T>(name) : nullptr;
  return value ? *value : *Get<T>(name);
}

Paint Material::MakePaint(const MaterialValues* overrides, const Matrix& toUnit, Effect& effect) const {
  Paint paint{.texture = Resolve<Shared<Texture>>(overrides, "_MainTex").Get(), .shader = shader_, .blend = blend_};
  paint.color = tint_;
  if (overrides) {
    paint.color = Resolve<Color>(overrides, "_Color");
    if (shader_ != Shader::Sweep) paint.color = paint.color * Resolve<Color>(overrides, "_TintColor");
  }
  if (shader_ == Shader::Plain) return paint;

  // Clears what an earlier paint may have left in the caller's object.
  effect = {};
  paint.effect = &effect;
  if (shader_ == Shader::Grey) effect.amount = Resolve<float>(overrides, "_Amount");
  if (shader_ == Shader::Hue) effect.hue = Resolve<float>(overrides, "_Hue");
  if (shader_ == Shader::Sweep) {
    effect.amount = Resolve<float>(overrides, "_Brightness");
    effect.tint = Resolve<Color>(overrides, "_TintColor");
    effect.light = Resolve<Shared<Texture>>(overrides, "_SchwingTex");
    PlaceLight(effect, Resolve<Matrix>(overrides, "_TextureRotation"), toUnit);
  }
  return paint;
}

}  // namespace velkor
