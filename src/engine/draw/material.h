#pragma once

#include "base/ref_counted.h"
#include "engine/draw/draw_list.h"

#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace velkor {

/// Named values for a shader. Changing one to another type is ignored, except that whole numbers fit floats.
class MaterialValues {
 public:
  using Value = std::variant<float, int, Color, Matrix, Shared<Texture>>;

  const Value* Find(std::string_view name) const;
  /// Null when there is none of that name and type.
  template <class T>
  const T* Get(std::string_view name) const {
    const Value* value = Find(name);
    return value ? std::get_if<T>(value) : nullptr;
  }
  void Set(std::string_view name, Value value);
  void Clear() { values_.clear(); }
  bool IsEmpty() const { return values_.empty(); }

 private:
  friend class Material;
  struct Entry {
    std::string name;
    Value value;
  };
  std::vector<Entry> values_;  // a handful
};

/// How renderers look that share it: a shader, its values, how it blends, and its place among others of one order
/// number. All shaders take "_MainTex", "_Color" and "_TintColor"; besides that
///   Grey   "_Amount", 0 to 1;
///   Hue    "_Hue", the degrees to turn the colours by;
///   Sweep  "_SchwingTex", a light that passes over the texture, "_TintColor" and "_Brightness" of that light, and
///          "_TextureRotation", a place: (0.5, 0.5) is the middle, a smaller x is further right.
class Material final : public RefCounted {
 public:
  static constexpr int kDefaultQueue = 3000;

  explicit Material(Shader shader = Shader::Plain, Blend blend = Blend::Normal);
  Shared<Material> Copy() const;

  Shader GetShader() const { return shader_; }
  Blend GetBlend() const { return blend_; }
  void SetBlend(Blend blend) { blend_ = blend; }
  int Queue() const { return queue_; }
  void SetQueue(int queue) { queue_ = queue; }

  bool Has(std::string_view name) const { return values_.Find(name) != nullptr; }
  template <class T>
  const T* Get(std::string_view name) const {
    return values_.Get<T>(name);
  }
  /// Ignored when its shader has no such value.
  void Set(std::string_view name, MaterialValues::Value value);
  /// "_Color".
  Color GetColor() const { return *Get<Color>("_Color"); }

  /// What to draw with, `overrides` (may be null) first. `toUnit` leads from the world to the renderer's rectangle, 0
  /// to 1 both ways; `effect` is filled where the shader needs it, and has to live as long as the paint.
  Paint MakePaint(const MaterialValues* overrides, const Matrix& toUnit, Effect& effect) const;

 private:
  template <class T>
  const T& Resolve(const MaterialValues* overrides, std::string_view name) const;

  Shader shader_;
  Blend blend_;
  int queue_ = kDefaultQueue;
  MaterialValues values_;
  Color tint_;  // for a paint without overrides
};

}  // namespace velkor
