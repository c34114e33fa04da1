// Leaves out of a draw list what nobody can see.

#include "engine/draw/draw_list.h"

#include <cmath>

namespace velkor {
namespace {

// As shares of the screen. Less isn't worth the time.
constexpr float kSmallestOpaque = 0.002f, kSmallestHidden = 0.0005f;
// Each quad is compared with so many opaque areas.
constexpr size_t kMostOpaque = 64;

/// An upright rectangle, in pixels.
struct PixelArea {
  Vector2 low, high;
  // Each side is clamped by itself, as two negative sides would otherwise multiply to a positive
  // size.
  float Size() const { return std::max(high.x - low.x, 0.0f) * std::max(high.y - low.y, 0.0f); }
  bool operator==(const PixelArea&) const = default;
};

Vector2 Smaller(Vector2 a, Vector2 b) { return {std::min(a.x, b.x), std::min(a.y, b.y)}; }
Vector2 Larger(Vector2 a, Vector2 b) { return {std::max(a.x, b.x), std::max(a.y, b.y)}; }
// For areas that lie apart, low ends up beyond high, which Size() counts as 0.
PixelArea CommonArea(const PixelArea& a, const PixelArea& b) { return {Larger(a.low, b.low), Smaller(a.high, b.high)}; }

/// Replaces each area by up to four around the hole.
void CutHole(std::vector<PixelArea>& areas, const PixelArea& opaque, float smallest) {
  // Runs backwards because a cut area is replaced by the last one, which has then been looked at
  // already. The new pieces go to the end and aren't visited again, as they lie outside the hole.
  // A hole from 2,2 to 6,6 in an area from 0,0 to 10,10 leaves strips of 20 below, 40 above, 8 to
  // the left and 16 to the right: 84 of 100.
  for (size_t i = areas.size(); i-- > 0;) {
    const PixelArea area = areas[i], hole = CommonArea(area, opaque);
    if (hole.Size() < smallest) continue;
    areas[i] = areas.back();
    areas.pop_back();
    for (const PixelArea& rest :
         {PixelArea{area.low, {area.high.x, hole.low.y}}, PixelArea{{area.low.x, hole.high.y}, area.high},
          PixelArea{{area.low.x, hole.low.y}, {hole.low.x, hole.high.y}},
          PixelArea{{hole.high.x, hole.low.y}, {area.high.x, hole.high.y}}}) {
      if (rest.Size() > 0) areas.push_back(rest);
    }
  }
}

/// Whether two triangles are a quad as `AddQuads` makes it.
bool IsQuad(const uint32_t* i) {
  // Reads six indices, so the caller first checks that the call has that many left.
  return i[1] == i[0] + 1 && i[2] == i[0] + 2 && i[3] == i[2] && i[4] == i[0] + 3 && i[5] == i[0];
}

bool IsUpright(Vector2 a, Vector2 b, Vector2 c, Vector2 d) {
  // The corners go low left, up, opposite, right, possibly mirrored. Unequal a and d, and a and b,
  // also rule out a quad without width or height, by which addVisible would divide.
  return a.x == b.x && c.x == d.x && a.y == d.y && b.y == c.y && a.x != d.x && a.y != b.y;
}

/// Whether a part of it can be cut out without changing how the rest looks.
bool CanBeCut(const Vertex* corner) {
  // With upright positions and UVs and a single colour, the values at a new corner follow from its
  // shares of the width and the height alone.
  return IsUpright(corner[0].position.XY(), corner[1].position.XY(), corner[2].position.XY(),
                   corner[3].position.XY()) &&
         IsUpright(corner[0].uv, corner[1].uv, corner[2].uv, corner[3].uv) && corner[0].color == corner[1].color &&
         corner[0].color == corner[2].color && corner[0].color == corner[3].color;
}

}  // namespace

// Works on the last view only and rewrites its index ranges. Quads under a later opaque area are
// dropped or cut into visible parts; other triangles are kept. Vertices of dropped quads stay in
// the list, just without indices that use them.
void DrawList::RemoveHidden(Vector2 screen) {
  const Matrix& toClip = views_.back().worldToClip;
  // These zeros mean that x and y each scale on their own, that depth doesn't shift a point and
  // that there is no perspective. Only then do upright rectangles stay upright rectangles on the
  // screen.
  const bool looksAlongZ = toClip.m[1] == 0 && toClip.m[4] == 0 && toClip.m[8] == 0 && toClip.m[9] == 0 &&
                           toClip.m[3] == 0 && toClip.m[7] == 0 && toClip.m[11] == 0;
  if (opaque_.empty() || !looksAlongZ) return;
  // Takes clip space, -1 to 1, to pixels from 0 to the screen's size. With a width of 1920 and
  // m[0] = 1/960, m[12] = 0, the scale is 1 and the origin 960, so x = -960 lands on pixel 0.
  const Vector2 scale = Scale({toClip.m[0], toClip.m[5]}, screen / 2);
  const Vector2 origin = Scale({toClip.m[12] + 1, toClip.m[13] + 1}, screen / 2);
  const auto toPixels = [&](Vector2 place) { return Scale(place, scale) + origin; };
  const PixelArea whole{{}, screen};
  const float smallest = whole.Size() * kSmallestHidden;

  // Whole pixels, so that rounding never leaves a gap between what is cut and what hides it.
  struct Hiding {
    PixelArea area;
    uint32_t firstIndex;
  };
  std::vector<Hiding> hiding;
  for (const Opaque& opaque : opaque_) {
    const Vector2 a = toPixels(opaque.corner), b = toPixels(opaque.opposite);
    const PixelArea area = CommonArea({Smaller(a, b), Larger(a, b)}, whole);
    // Rounds inwards, so 10.4 to 20.7 becomes 11 to 20: a pixel that is covered only in part hides
    // nothing.
    const PixelArea inner{{std::ceil(area.low.x), std::ceil(area.low.y)},
                          {std::floor(area.high.x), std::floor(area.high.y)}};
    if (inner.Size() >= whole.Size() * kSmallestOpaque) hiding.push_back({inner, opaque.firstIndex});
  }
  if (hiding.empty()) return;
  // Has to be read before the sort, while the areas still have the order of opaque_, which must be
  // the drawing order. No area hides anything from this index on.
  const uint32_t lastHidden = hiding.back().firstIndex;
  // The largest first, which leave little for the others to cut; of equal ones the topmost, which hides more.
  std::ranges::sort(hiding, std::greater(),
                    [](const Hiding& over) { return std::pair(over.area.Size(), over.firstIndex); });
  if (hiding.size() > kMostOpaque) hiding.resize(kMostOpaque);

  std::vector<PixelArea> parts;
  // Appends to visible_ what is left of one quad: nothing, its own six indices, or new quads for
  // the parts. A quad off the screen or below the smallest size skips the search and is kept as it
  // is.
  const auto addVisible = [&](const uint32_t* quad, uint32_t index) {
    const Vertex* corner = &vertices_[quad[0]];
    const Vector2 pixels[4] = {toPixels(corner[0].position.XY()), toPixels(corner[1].position.XY()),
                               toPixels(corner[2].position.XY()), toPixels(corner[3].position.XY())};
    const PixelArea area = CommonArea({Smaller(Smaller(pixels[0], pixels[1]), Smaller(pixels[2], pixels[3])),
                                       Larger(Larger(pixels[0], pixels[1]), Larger(pixels[2], pixels[3]))},
                                      whole);
    parts.assign({area});
    if (area.Size() >= smallest) {
      const bool canBeCut = CanBeCut(corner);
      for (const Hiding& over : hiding) {
        // Only what is drawn later can hide a quad. Equality counts as not hidden, so a quad that
        // starts at the area's own index isn't removed by it.
        if (over.firstIndex <= index) continue;
        // This compares the quad's bounding box, so it also holds for a turned quad, which can't
        // be cut.
        if (CommonArea(area, over.area) == area) return;
        if (canBeCut) CutHole(parts, over.area, smallest);
      }
    }
    if (parts.size() == 1 && parts[0] == area) {
      std::copy_n(quad, 6, visible_.Grow(6));
      return;
    }
    // Everything needed from the old corners is copied here, before vertices_ grows; corner isn't
    // read after that. If several areas together cover the quad, parts is empty and nothing is
    // added.
    const Vertex start = corner[0];
    const Vector3 right = corner[3].position - start.position, up = corner[1].position - start.position;
    const Vector2 uvRight = corner[3].uv - start.uv, uvUp = corner[1].uv - start.uv;
    for (const PixelArea& part : parts) {
      const auto first = static_cast<uint32_t>(vertices_.Size());
      Vertex* vertex = vertices_.Grow(4);
      for (const Vector2 place :
           {part.low, Vector2(part.low.x, part.high.y), part.high, Vector2(part.high.x, part.low.y)}) {
        // The share of the way from the first corner to its neighbour. From 100 to 300, a place at
        // 150 gives 0.25; for a mirrored quad from 300 to 100 it gives 0.75, so the texture stays
        // where it was.
        const float x = (place.x - pixels[0].x) / (pixels[3].x - pixels[0].x);
        const float y = (place.y - pixels[0].y) / (pixels[1].y - pixels[0].y);
        *vertex++ = {start.position + right * x + up * y, start.uv + uvRight * x + uvUp * y, start.color, start.slot};
      }
      uint32_t* indices = visible_.Grow(6);
      for (const uint32_t number : {0, 1, 2, 2, 3, 0}) *indices++ = first + number;
    }
  };

  visible_.Clear();
  const size_t firstCall = views_.back().firstCall;
  const uint32_t firstIndex = calls_[firstCall].firstIndex;
  for (size_t number = firstCall; number < calls_.size(); ++number) {
    Call& call = calls_[number];
    const uint32_t end = call.firstIndex + call.indexCount;
    uint32_t index = call.firstIndex;
    // The old range is already in end and index, so the call can take its new start: the view's
    // first index plus what has been kept so far.
    call.firstIndex = firstIndex + static_cast<uint32_t>(visible_.Size());
    // Relies on each call having a multiple of three indices. Otherwise index would pass end, and
    // the unsigned end - index below would wrap around.
    while (index < std::min(end, lastHidden)) {
      const uint32_t* next = &indices_[index];
      if (index + 6 <= end && IsQuad(next)) {
        addVisible(next, index);
        index += 6;
      } else {
        std::copy_n(next, 3, visible_.Grow(3));
        index += 3;
      }
    }
    std::copy_n(&indices_[index], end - index, visible_.Grow(end - index));
    call.indexCount = firstIndex + static_cast<uint32_t>(visible_.Size()) - call.firstIndex;
  }
  // Replaces the indices of this view only now, as the loop was still reading them. Those of
  // earlier views lie before firstIndex and stay.
  indices_.Truncate(firstIndex);
  std::copy_n(visible_.Data(), visible_.Size(), indices_.Grow(visible_.Size()));
  const auto first = calls_.begin() + static_cast<ptrdiff_t>(firstCall);
  // Calls left without indices go; the others keep their order, and so what covers what.
  calls_.erase(std::remove_if(first, calls_.end(), [](const Call& call) { return call.indexCount == 0; }),
               calls_.end());
}

}  // namespace velkor
