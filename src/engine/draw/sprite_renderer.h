#pragma once

#include "engine/draw/renderer.h"
#include "engine/draw/sprite.h"

#include <cstdint>
#include <optional>
#include <utility>

namespace velkor {

/// How a sprite fills a size other than its own: stretched; with its border kept; with the middle repeated, too; or
/// with the middle left out, for a border around nothing.
enum class SpriteMode : uint8_t { Simple, Sliced, Tiled, Frame };
ENUM_NAMES(SpriteMode, Simple, Sliced, Tiled, Frame)

/// Shows a sprite around its object.
class SpriteRenderer final : public Renderer {
 public:
  const Shared<Sprite>& GetSprite() const { return sprite_; }
  void SetSprite(Shared<Sprite> sprite) { sprite_ = std::move(sprite); }
  Color GetColor() const { return color_; }
  void SetColor(Color color) { color_ = color; }
  SpriteMode Mode() const { return mode_; }
  void SetMode(SpriteMode mode) { mode_ = mode; }
  /// In the object's space; the sprite's own size until another is set.
  Vector2 Size() const { return size_ ? *size_ : sprite_ ? sprite_->size : Vector2(); }
  void SetSize(std::optional<Vector2> size) { size_ = size; }
  /// The point of it that is on the object, as a share from its lower left corner.
  Vector2 Pivot() const { return pivot_; }
  void SetPivot(Vector2 pivot) { pivot_ = pivot; }
  bool FlipX() const { return flipX_; }
  bool FlipY() const { return flipY_; }
  void SetFlip(bool x, bool y) {
    flipX_ = x;
    flipY_ = y;
  }

  Bounds LocalBounds() const override;
  void Draw(DrawList& list, Paint& paint) override;

 private:
  friend void Describe(Fields& f, SpriteRenderer& sprite);
  void DrawParts(DrawList& list, const Paint& paint) const;
  /// Its opaque part, from the lower left corner of the size.
  void AddOpaque(DrawList& list, const Paint& paint, Vector2 low, Vector2 high) const;

  Shared<Sprite> sprite_;
  Color color_;
  SpriteMode mode_ = SpriteMode::Simple;
  bool flipX_ = false, flipY_ = false;
  std::optional<Vector2> size_;
  Vector2 pivot_{0.5f, 0.5f};
};

}  // namespace velkor
