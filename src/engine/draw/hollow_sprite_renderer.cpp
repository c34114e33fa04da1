/*
 * Draws a frame of four quads around a gap whose size, given in world units, is converted to a
 * fraction of the scaled sprite at each draw.
 */
#include "engine/draw/hollow_sprite_renderer.h"

#include "engine/templates/fields.h"

#include <algorithm>
#include <cmath>

namespace velkor {

void HollowSpriteRenderer::Draw(DrawList& list, Paint& paint) {
  const Vector2 worldSize = Scale(size_, Object().WorldScale().XY());
  if (!sprite_ || worldSize.x == 0 || worldSize.y == 0) return;
  paint.texture = sprite_->texture.Get();

  // The corners, clockwise, as fractions of the size from the centre.
  constexpr Vector2 kCorners[] = {{-0.5f, -0.5f}, {-0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, -0.5f}};
  // A hole 2 wide in a sprite 8 wide gives 0.25. At the limit of 1 the inner corners meet the
  // outer ones, and nothing is left to see.
  const Vector2 hole(std::min(std::abs(hole_.x / worldSize.x), 1.0f), std::min(std::abs(hole_.y / worldSize.y), 1.0f));
  const Rectangle& uv = sprite_->uv;
  const uint32_t color = paint.Pack(color_);
  Vertex* vertex = list.AddQuads(paint, 4);
  for (int side = 0; side < 4; ++side) {
    const Vector2 from = kCorners[side], to = kCorners[(side + 1) % 4];
    // The outer edge, then the inner one backwards: neighbouring quads share their slanted sides.
    for (const Vector2 point : {from, to, Scale(to, hole), Scale(from, hole)}) {
      (vertex++)->Set(Object().ToWorld().Point(Scale(point, size_)),
                      {uv.x + (point.x + 0.5f) * uv.width, uv.Top() - (point.y + 0.5f) * uv.height}, color);
    }
  }
}

void Describe(Fields& f, HollowSpriteRenderer& renderer) {
  Describe(f, static_cast<Renderer&>(renderer));
  f("Sprite", renderer.sprite_)("Color", renderer.color_)("Size", renderer.size_)("Hole", renderer.hole_);
}

}  // namespace velkor
