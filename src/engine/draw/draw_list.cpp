/*
 * Gathers triangles into shared vertex and index arrays with few draw calls. `BeginView` starts
 * one camera's share, `Add` finds or opens a call through `FindSlot` and hands out room in both
 * arrays, and `AddQuads` also fills in the indices. A call is one unbroken run of indices, so only
 * the last one can still grow. The pointers handed out hold only until more is added, as growing
 * may move the arrays.
 */
#include "engine/draw/draw_list.h"

namespace velkor {

void DrawList::Clear() {
  views_.clear();
  calls_.clear();
  effects_.clear();
  opaque_.clear();
  vertices_.Clear();
  indices_.Clear();
}

void DrawList::BeginView(const Matrix& worldToClip, std::optional<Color> clear) {
  views_.push_back({worldToClip, clear, calls_.size()});
  opaque_.clear();
}

/// The texture's number in the last call, which becomes a new one where the paint doesn't fit in.
uint32_t DrawList::FindSlot(const Paint& paint) {
  Blend blend = paint.blend == Blend::Additive ? Blend::Normal : paint.blend;  // the vertices' alpha makes it additive
  // The last call may belong to the view before, which has its own matrix, so a view never
  // continues it.
  size_t callsBefore = views_.empty() ? 0 : views_.back().firstCall;
  if (calls_.size() > callsBefore) {
    Call& last = calls_.back();
    bool sameEffect = paint.effect ? last.effect >= 0 && effects_[last.effect] == *paint.effect : last.effect < 0;
    if (last.shader == paint.shader && last.blend == blend && sameEffect) {
      for (int slot = last.textureCount - 1; slot >= 0; --slot) {
        if (last.textures[slot] == paint.texture) return slot;
      }
      // Only `Plain` can choose among several textures; with the others, another texture means
      // another call.
      if (last.textureCount < (paint.shader == Shader::Plain ? texturesPerCall_ : 1)) {
        last.textures[last.textureCount] = paint.texture;
        return last.textureCount++;
      }
    }
  }
  int effect = -1;
  if (paint.effect) {
    effect = static_cast<int>(effects_.size());
    effects_.push_back(*paint.effect);
  }
  calls_.push_back({paint.shader, blend, 1, {paint.texture}, effect, static_cast<uint32_t>(indices_.Size()), 0});
  return 0;
}

DrawList::Room DrawList::Add(const Paint& paint, size_t vertices, size_t indices) {
  uint32_t slot = FindSlot(paint);
  auto firstVertex = static_cast<uint32_t>(vertices_.Size());
  Vertex* room = vertices_.Grow(vertices);
  for (size_t i = 0; i < vertices; ++i) room[i].slot = slot;
  // An empty triangle makes their number even: software drawing looks for rectangles in pairs of triangles.
  const size_t filler = indices % 6;
  // Nine indices leave 9 % 6 = 3 and get one more triangle; twelve get none.
  calls_.back().indexCount += static_cast<uint32_t>(indices + filler);
  uint32_t* first = indices_.Grow(indices + filler);
  // All three corners are the same vertex, so the triangle covers no pixels.
  std::fill_n(first + indices, filler, firstVertex);
  return {room, first, firstVertex};
}

Vertex* DrawList::AddQuads(const Paint& paint, size_t quads) {
  Room room = Add(paint, quads * 4, quads * 6);
  for (uint32_t first = room.firstVertex; quads > 0; --quads, first += 4) {
    for (uint32_t corner : {0, 1, 2, 2, 3, 0}) *room.indices++ = first + corner;
  }
  return room.vertices;
}

void DrawList::AddOpaque(Vector3 corner, Vector3 opposite) {
  // The present number of indices marks where the hiding piece starts, so this has to come before
  // its `Add`.
  opaque_.push_back({corner.XY(), opposite.XY(), static_cast<uint32_t>(indices_.Size())});
}

}  // namespace velkor
