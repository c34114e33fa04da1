#pragma once

#include "engine/draw/texture.h"
#include "engine/math.h"

#include <optional>
#include <utility>

namespace velkor {

/// Widths along the four edges.
struct Border {
  float left = 0, bottom = 0, right = 0, top = 0;
  bool operator==(const Border&) const = default;
};

/// A region of a texture, and its size in units whatever the texture's scale.
struct Sprite final : RefCounted {
  explicit Sprite(Shared<Texture> whole)
      : texture(std::move(whole)), size(static_cast<float>(texture->Width()), static_cast<float>(texture->Height())) {}
  Sprite(Shared<Texture> texture, const Rectangle& uv, Vector2 size, const Border& border,
         const std::optional<Border>& opaque = {})
      : texture(std::move(texture)), uv(uv), size(size), border(border), opaque(opaque) {}

  const Shared<Texture> texture;
  const Rectangle uv{0, 0, 1, 1};  // 0 to 1, from the texture's upper left corner
  const Vector2 size;
  const Border border;                 // in units: what keeps its width when the sprite is stretched
  const std::optional<Border> opaque;  // in units: what is within these edges hides everything below
};

}  // namespace velkor
