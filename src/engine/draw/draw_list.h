#pragma once

#include "base/color.h"
#include "base/reflect/enum_names.h"
#include "engine/draw/texture.h"
#include "engine/math.h"

#include <algorithm>
#include <array>
#include <cstddef>
#include <cstdint>
#include <cstdlib>
#include <memory>
#include <new>
#include <optional>
#include <tuple>
#include <type_traits>
#include <utility>
#include <vector>

namespace velkor {

/// The built-in ways to turn texture and colour into pixels.
enum class Shader : uint8_t { Plain, Grey, Hue, Sweep };
ENUM_NAMES(Shader, Plain, Grey, Hue, Sweep)
/// How pixels join what is there already.
enum class Blend : uint8_t { Normal, Additive, Multiply };
ENUM_NAMES(Blend, Normal, Additive, Multiply)

/// What the shaders other than `Plain` want to know.
struct Effect {
  float amount = 1;                         // of grey, or of light
  float hue = 0;                            // degrees to turn the colours by
  Color tint{};                             // of the light
  std::array<float, 4> lightU{}, lightV{};  // from a place in the world (x, y, z, 1) to one in the light's texture
  Shared<Texture> light{};                  // none: a soft band
  bool operator==(const Effect&) const = default;
};

/// How a piece looks, apart from its shape.
struct Paint {
  Texture* texture = nullptr;  // none: white
  Shader shader = Shader::Plain;
  Blend blend = Blend::Normal;
  Color color{};                   // multiplies that of every vertex
  const Effect* effect = nullptr;  // for shaders other than `Plain`

  /// A vertex's colour. The lists keep it multiplied by alpha; alpha 0 then makes it shine without covering.
  uint32_t Pack(Color vertex = {}) const {
    auto byte = [](float value) { return static_cast<uint32_t>(std::clamp(value, 0.0f, 1.0f) * 255 + 0.5f); };
    vertex = vertex * color;
    float alpha = std::clamp(vertex.a, 0.0f, 1.0f);
    uint32_t opacity = blend == Blend::Additive ? 0 : byte(alpha);
    return byte(vertex.r * alpha) | byte(vertex.g * alpha) << 8 | byte(vertex.b * alpha) << 16 | opacity << 24;
  }
};

struct Vertex {
  Vector3 position;    // in the world
  Vector2 uv;          // 0 to 1, from the texture's upper left corner
  uint32_t color = 0;  // see `Paint::Pack`
  uint32_t slot = 0;   // which of the call's textures; the list sets it

  void Set(Vector3 at, Vector2 texturePlace, uint32_t packedColor) {
    position = at;
    uv = texturePlace;
    color = packedColor;
  }
};

/// An array that grows without clearing what it gives out.
template <class T>
class Buffer {
 public:
  T* Grow(size_t count) {
    if (size_ + count > capacity_) Reserve(size_ + count);
    size_ += count;
    return data_.get() + size_ - count;
  }
  void Clear() { size_ = 0; }
  void Truncate(size_t size) { size_ = size; }
  size_t Size() const { return size_; }
  T& operator[](size_t i) { return data_[i]; }
  const T& operator[](size_t i) const { return data_[i]; }
  const T* Data() const { return data_.get(); }
  size_t Bytes() const { return size_ * sizeof(T); }

 private:
  static_assert(std::is_trivially_copyable_v<T>);
  struct Free {
    void operator()(T* data) const { std::free(data); }
  };
  void Reserve(size_t atLeast) {
    const size_t capacity = std::max(atLeast, capacity_ * 2);
    auto* larger = static_cast<T*>(std::realloc(data_.get(), capacity * sizeof(T)));
    if (!larger) throw std::bad_alloc();
    std::ignore = data_.release();
    data_.reset(larger);
    capacity_ = capacity;
  }
  std::unique_ptr<T[], Free> data_;
  size_t size_ = 0, capacity_ = 0;
};

/// One frame's shapes, in the order in which they cover one another. Consecutive ones with the same material are
/// batched into one call. The textures must live until the frame is drawn.
class DrawList {
 public:
  static constexpr int kMostTextures = 8;

  struct Call {
    Shader shader;
    Blend blend;
    int textureCount;
    std::array<Texture*, kMostTextures> textures;
    int effect;  // in `Effects()`; -1 for none
    uint32_t firstIndex, indexCount;
  };
  /// What one camera sees.
  struct View {
    Matrix worldToClip;
    std::optional<Color> clear;
    size_t firstCall;
  };

  explicit DrawList(int texturesPerCall = kMostTextures) : texturesPerCall_(texturesPerCall) {}

  void Clear();
  void BeginView(const Matrix& worldToClip, std::optional<Color> clear);

  /// Space for vertices and for indices that the caller fills: `firstVertex` plus 0 up to `vertices`.
  struct Room {
    Vertex* vertices;
    uint32_t* indices;
    uint32_t firstVertex;
  };
  Room Add(const Paint& paint, size_t vertices, size_t indices);
  /// Space for quads, four vertices each: lower left, upper left, upper right, lower right.
  Vertex* AddQuads(const Paint& paint, size_t quads);

  /// What is added next hides everything below this upright rectangle, two of whose corners these are.
  void AddOpaque(Vector3 corner, Vector3 opposite);
  /// Occlusion culling: leaves out the quads of the last view that opaque rectangles hide, and cuts off large hidden
  /// parts of others, along the pixels of a screen of that size. Call it when the view is complete.
  void RemoveHidden(Vector2 screen);

  const std::vector<View>& Views() const { return views_; }
  const std::vector<Call>& Calls() const { return calls_; }
  const std::vector<Effect>& Effects() const { return effects_; }
  const Buffer<Vertex>& Vertices() const { return vertices_; }
  const Buffer<uint32_t>& Indices() const { return indices_; }

 private:
  struct Opaque {
    Vector2 corner, opposite;
    uint32_t firstIndex;  // of what hides
  };
  uint32_t FindSlot(const Paint& paint);

  int texturesPerCall_;
  std::vector<Opaque> opaque_;  // of the last view
  std::vector<View> views_;
  std::vector<Call> calls_;
  std::vector<Effect> effects_;
  Buffer<Vertex> vertices_;
  Buffer<uint32_t> indices_, visible_;  // visible: of the view whose hidden parts are being removed
};

}  // namespace velkor
