#pragma once

#include "engine/draw/renderer.h"
#include "engine/draw/sprite.h"

#include <utility>

namespace velkor {

/// Draws a sprite without a rectangle at its centre. It saves the overdraw of a backdrop behind an opaque object.
class HollowSpriteRenderer final : public Renderer {
 public:
  void SetSprite(Shared<Sprite> sprite) { sprite_ = std::move(sprite); }
  /// In the object's space.
  void SetSize(Vector2 size) { size_ = size; }
  /// In world units, so that the hole stays hidden when the backdrop is scaled to cover the screen.
  void SetHole(Vector2 hole) { hole_ = hole; }

  Bounds LocalBounds() const override { return {-size_ / 2, size_ / 2}; }
  void Draw(DrawList& list, Paint& paint) override;

 private:
  friend void Describe(Fields& f, HollowSpriteRenderer& renderer);

  Shared<Sprite> sprite_;
  Color color_;
  Vector2 size_, hole_;
};

}  // namespace velkor
