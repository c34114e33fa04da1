/*
 * Draws a sprite as one quad or, in the other modes with a size set, as a grid of them. For the
 * grid, Divide splits each axis into spans, and DrawParts makes a quad where a column meets a row.
 * Both ways report the sprite's opaque region before they add quads, since the draw list hides
 * only what has a lower index than the region.
 */
#include "engine/draw/sprite_renderer.h"

#include "engine/templates/fields.h"

namespace velkor {
namespace {

/// One piece along an axis: where it is in the size, and in the sprite, 0 to 1.
struct Span {
  float from, to, uvFrom, uvTo;
};

/// More would only be a mistake in the size.
constexpr float kMostTiles = 256;

/// Low border, middle (repeated in its own size, the last one cut), high border. Borders shrink to `fit` of their size.
std::vector<Span> Divide(float size, float spriteSize, float low, float high, float fit, bool isTiled) {
  // With size 110, sprite size 40, borders of 10 and a fit of 1, the tiled middle runs from 10 to
  // 100 in tiles of 20. Four are whole; the last is 10 wide and shows UVs 0.25 to 0.5 instead of
  // 0.25 to 0.75.
  std::vector<Span> spans;
  auto add = [&spans](Span span) {
    // Empty pieces are left out, so a sprite without a border on one side gives fewer than three
    // spans.
    if (span.to > span.from) spans.push_back(span);
  };
  float from = low * fit, to = size - high * fit;
  float uvFrom = low / spriteSize, uvTo = 1 - high / spriteSize;
  add({0, from, 0, uvFrom});
  const float length = to - from, middle = spriteSize - low - high;
  // Without tiling, or without a middle to repeat, a single piece is stretched over the length.
  // Otherwise a tile is at least 1/256 of the length, which bounds the number of quads.
  const float tile = isTiled && middle > 0 ? std::max(middle, length / kMostTiles) : length;
  for (float done = 0; done < length; done += tile) {
    const float left = length - done;
    // The last tile ends exactly at `to`, not at a sum of steps, so rounding leaves no gap before
    // the high border.
    add({from + done, left > tile ? from + done + tile : to, uvFrom, Lerp(uvFrom, uvTo, std::min(left / tile, 1.0f))});
  }
  add({to, size, uvTo, 1});
  return spans;
}

/// The place in the size that shows this one of the sprite.
float FindPlace(const std::vector<Span>& spans, float uv) {
  // With size 100, sprite size 40 and borders of 10, a uv of 0.5 is halfway through the middle
  // span, 10 to 90, and gives 50. A uv of 1 is below no uvTo and gives the end of the last span.
  const auto found = std::ranges::find_if(spans, [uv](const Span& span) { return uv < span.uvTo; });
  if (found == spans.end()) return spans.empty() ? 0 : spans.back().to;
  return Lerp(found->from, found->to, std::max(uv - found->uvFrom, 0.0f) / (found->uvTo - found->uvFrom));
}

}  // namespace

Bounds SpriteRenderer::LocalBounds() const {
  Vector2 low = -Scale(pivot_, Size());
  return {low, low + Size()};
}

void SpriteRenderer::Draw(DrawList& list, Paint& paint) {
  if (!sprite_ || paint.Pack(color_) == 0) return;  // nothing can be seen
  paint.texture = sprite_->texture.Get();
  // DrawParts reads size_ without a check of its own, so it is called only when there is one.
  if (mode_ != SpriteMode::Simple && size_) return DrawParts(list, paint);

  const Matrix& place = Object().ToWorld();
  Vector2 size = Size();
  Vector3 right = Vector3(place.m[0], place.m[1], place.m[2]) * (size.x / 2);
  Vector3 up = Vector3(place.m[4], place.m[5], place.m[6]) * (size.y / 2);
  // right and up are half the sprite's sides. A pivot of 0.5 puts the centre on the object, a
  // pivot of 0 half a side further along.
  Vector3 center = place.Translation() + right * (1 - 2 * pivot_.x) + up * (1 - 2 * pivot_.y);
  const Rectangle& uv = sprite_->uv;
  float u0 = uv.x, u1 = uv.Right(), v0 = uv.Top(), v1 = uv.y;
  // Mirrors by swapping UVs, so the corners keep their places. DrawParts moves the corners
  // instead, as its spans aren't symmetrical.
  if (flipX_) std::swap(u0, u1);
  if (flipY_) std::swap(v0, v1);
  if (const auto& edges = sprite_->opaque) {
    const Vector2 scale(size.x / sprite_->size.x, size.y / sprite_->size.y);
    // The edges are distances from each side. In a sprite 100 wide, 5 on the left and 10 on the
    // right leave 5 to 90; drawn 200 wide, that is 10 to 180.
    const Vector2 low(edges->left, edges->bottom), high = sprite_->size - Vector2(edges->right, edges->top);
    AddOpaque(list, paint, Scale(low, scale), Scale(high, scale));
  }
  uint32_t color = paint.Pack(color_);
  Vertex* corner = list.AddQuads(paint, 1);
  corner[0].Set(center - right - up, {u0, v0}, color);
  corner[1].Set(center - right + up, {u0, v1}, color);
  corner[2].Set(center + right + up, {u1, v1}, color);
  corner[3].Set(center + right - up, {u1, v0}, color);
}

void SpriteRenderer::DrawParts(DrawList& list, const Paint& paint) const {
  bool isTiled = mode_ == SpriteMode::Tiled;
  const Border& border = sprite_->border;
  // Borders without enough space shrink alike in both directions, so that round corners stay round.
  const float across = border.left + border.right, up = border.bottom + border.top;
  // Borders of 20 and 20 in a width of 30 give 0.75, so each shrinks to 15, and those above and
  // below shrink by the same factor.
  const float fit = std::min({1.0f, across > 0 ? size_->x / across : 1, up > 0 ? size_->y / up : 1});
  std::vector<Span> columns = Divide(size_->x, sprite_->size.x, border.left, border.right, fit, isTiled);
  std::vector<Span> rows = Divide(size_->y, sprite_->size.y, border.bottom, border.top, fit, isTiled);
  const Matrix& place = Object().ToWorld();
  uint32_t color = paint.Pack(color_);
  Vector2 half = *size_ / 2, flip(flipX_ ? -1 : 1, flipY_ ? -1 : 1);
  Vector2 center = half - Scale(pivot_, *size_);
  if (const auto& edges = sprite_->opaque; edges && mode_ == SpriteMode::Sliced) {
    const Vector2 whole = sprite_->size;
    AddOpaque(list, paint, {FindPlace(columns, edges->left / whole.x), FindPlace(rows, edges->bottom / whole.y)},
              {FindPlace(columns, 1 - edges->right / whole.x), FindPlace(rows, 1 - edges->top / whole.y)});
  }
  // Only with three spans each way is the one at index 1 surely the middle. The count for AddQuads
  // has to match the loop below, which skips that same cell and writes on through corner.
  const bool isHollow = mode_ == SpriteMode::Frame && columns.size() == 3 && rows.size() == 3;
  Vertex* corner = list.AddQuads(paint, columns.size() * rows.size() - (isHollow ? 1 : 0));
  auto set = [&](float x, float y, float u, float v) {
    const Rectangle& uv = sprite_->uv;
    (corner++)->Set(place.Point(center + Scale(Vector2(x, y) - half, flip)),
                    {uv.x + u * uv.width, uv.Top() - v * uv.height}, color);
  };
  for (const Span& row : rows) {
    for (const Span& column : columns) {
      if (isHollow && &row == &rows[1] && &column == &columns[1]) continue;
      set(column.from, row.from, column.uvFrom, row.uvFrom);
      set(column.from, row.to, column.uvFrom, row.uvTo);
      set(column.to, row.to, column.uvTo, row.uvTo);
      set(column.to, row.from, column.uvTo, row.uvFrom);
    }
  }
}

void SpriteRenderer::AddOpaque(DrawList& list, const Paint& paint, Vector2 low, Vector2 high) const {
  const Matrix& place = Object().ToWorld();
  const bool isUpright = place.m[1] == 0 && place.m[4] == 0;
  const bool hides = paint.blend == Blend::Normal && paint.Pack(color_) >> 24 == 255;
  // An area may hide others only if it is upright, blended normally, has 255 in the top byte of
  // its packed colour and its texture can be drawn already. Otherwise things below would vanish
  // though they show through.
  if (!isUpright || !hides || !paint.texture->IsReadyOrUnused()) return;
  const Vector2 half = Size() / 2, flip(flipX_ ? -1 : 1, flipY_ ? -1 : 1), center = half - Scale(pivot_, Size());
  // Flipping can swap the two corners; RemoveHidden sorts them into low and high again.
  list.AddOpaque(place.Point(center + Scale(low - half, flip)), place.Point(center + Scale(high - half, flip)));
}

void Describe(Fields& f, SpriteRenderer& sprite) {
  Describe(f, static_cast<Renderer&>(sprite));
  f("Sprite", sprite.sprite_)("Color", sprite.color_)("Mode", sprite.mode_)("Size", sprite.size_);
  f("Pivot", sprite.pivot_)("FlipX", sprite.flipX_)("FlipY", sprite.flipY_);
}

}  // namespace velkor
