#include "engine/draw/gl/shown_list.h"

#include <cmath>
#include <cstring>

namespace velkor {
namespace {

using Triangle = std::array<Vertex, 3>;

/// Whether all corners are at the same place and have the same colour, but for so many units and steps of 255.
bool IsNear(const Triangle& a, const Triangle& b, float units, int steps) {
  const auto isNear = [&](const Vertex& x, const Vertex& y) {
    for (int shift = 0; shift < 32; shift += 8) {
      const auto shade = [shift](uint32_t color) { return static_cast<int>(color >> shift & 0xFF); };
      if (std::abs(shade(x.color) - shade(y.color)) > steps) return false;
    }
    return std::abs(x.position.x - y.position.x) <= units && std::abs(x.position.y - y.position.y) <= units;
  };
  return isNear(a[0], b[0]) && isNear(a[1], b[1]) && isNear(a[2], b[2]);
}

/// Whether they show the same part of a texture, up to half a pixel of the largest.
bool HasSameImage(const Triangle& a, const Triangle& b) {
  const auto isNear = [](const Vertex& x, const Vertex& y) {
    constexpr float kHalfPixel = 0.5f / 2048;
    return x.slot == y.slot && std::abs(x.uv.x - y.uv.x) <= kHalfPixel && std::abs(x.uv.y - y.uv.y) <= kHalfPixel;
  };
  return isNear(a[0], b[0]) && isNear(a[1], b[1]) && isNear(a[2], b[2]);
}

bool IsSame(const Triangle& a, const Triangle& b) { return std::memcmp(&a, &b, sizeof a) == 0; }
/// Nobody sees a smaller difference.
bool LooksSame(const Triangle& a, const Triangle& b) { return HasSameImage(a, b) && IsNear(a, b, 0.5f, 1); }
/// Every second frame is enough for it: it moves like a pendulum, not like a reel, or is another image, such as a
/// digit.
bool IsSlow(const Triangle& a, const Triangle& b) { return !HasSameImage(a, b) || IsNear(a, b, 6, 24); }

bool IsVisible(const Triangle& triangle) {
  return triangle[0].color != 0 || triangle[1].color != 0 || triangle[2].color != 0;
}

Triangle TriangleAt(const Vertex* corner) { return {corner[0], corner[1], corner[2]}; }
Triangle TriangleOf(const DrawList& list, size_t index) {
  const auto corner = [&](size_t i) { return list.Vertices()[list.Indices()[index + i]]; };
  return {corner(0), corner(1), corner(2)};
}

void AddTo(WindowCells& cells, const Triangle& triangle, const Matrix& worldToClip) {
  if (!IsVisible(triangle)) return;
  const Vector2 a = worldToClip.Project(triangle[0].position).XY(), b = worldToClip.Project(triangle[1].position).XY(),
                c = worldToClip.Project(triangle[2].position).XY();
  cells.Add({std::min({a.x, b.x, c.x}), std::min({a.y, b.y, c.y})},
            {std::max({a.x, b.x, c.x}), std::max({a.y, b.y, c.y})});
}

}  // namespace

WindowCells::Area WindowCells::Touched(Vector2 low, Vector2 high) {
  if (!(high.x >= -1 && high.y >= -1 && low.x <= 1 && low.y <= 1)) return {};
  const auto cell = [](float place, int count) {
    return static_cast<int>(std::clamp((place + 1) / 2, 0.0f, 0.9999f) * static_cast<float>(count));
  };
  return {cell(low.x, kColumns), cell(low.y, kRows), cell(high.x, kColumns) + 1, cell(high.y, kRows) + 1};
}

void WindowCells::Add(Vector2 low, Vector2 high) {
  const Area area = Touched(low, high);
  const uint64_t columns = (uint64_t{1} << area.right) - (uint64_t{1} << area.left);
  for (int row = area.bottom; row < area.top; ++row) rows_[row] |= columns;
}

std::vector<WindowCells::Area> WindowCells::Areas() const {
  constexpr size_t kMost = 16;  // each costs another pass through the list
  std::vector<Area> areas;
  for (int row = 0; row < kRows; ++row) {
    for (int left = 0; left < kColumns; ++left) {
      if (!(rows_[row] >> left & 1)) continue;
      int right = left + 1;
      while (rows_[row] >> right & 1) ++right;
      const auto below = std::ranges::find_if(
          areas, [&](const Area& area) { return area.left == left && area.right == right && area.top == row; });
      if (below != areas.end()) {
        ++below->top;
      } else {
        areas.push_back({left, row, right, row + 1});
      }
      left = right;
    }
  }
  const auto join = [](const Area& a, const Area& b) {
    return Area{std::min(a.left, b.left), std::min(a.bottom, b.bottom), std::max(a.right, b.right),
                std::max(a.top, b.top)};
  };
  while (areas.size() > kMost) {
    size_t first = 0, second = 1;
    int least = kColumns * kRows;
    for (size_t a = 0; a < areas.size(); ++a) {
      for (size_t b = a + 1; b < areas.size(); ++b) {
        const int added = join(areas[a], areas[b]).Size() - areas[a].Size() - areas[b].Size();
        if (added < least) least = added, first = a, second = b;
      }
    }
    areas[first] = join(areas[first], areas[second]);
    areas.erase(areas.begin() + static_cast<ptrdiff_t>(second));
  }
  return areas;
}

bool ShownList::HasStructureOf(const DrawList& list) const {
  const auto isSameView = [](const DrawList::View& a, const DrawList::View& b) {
    return a.worldToClip == b.worldToClip && a.clear == b.clear && a.firstCall == b.firstCall;
  };
  const auto isSamePaint = [&](const DrawList::Call& a, const DrawList::Call& b) {
    return a.shader == b.shader && a.blend == b.blend && a.textureCount == b.textureCount && a.textures == b.textures &&
           (a.effect < 0) == (b.effect < 0) && (a.effect < 0 || effects_[a.effect] == list.Effects()[b.effect]);
  };
  return std::ranges::equal(views_, list.Views(), isSameView) && std::ranges::equal(calls_, list.Calls(), isSamePaint);
}

ShownList::Difference ShownList::Compare(const DrawList& list, bool isExact) {
  Difference difference;
  next_.resize(list.Indices().Size());
  if (!HasStructureOf(list)) {
    for (size_t i = 0; i < next_.size(); ++i) next_[i] = list.Vertices()[list.Indices()[i]];
    difference.cells.AddAll();
    difference.isFast = true;
    return difference;
  }
  size_t view = 0;
  const Vertex* before = vertices_.data();
  Vertex* next = next_.data();
  for (size_t number = 0; number < calls_.size(); ++number) {
    while (view + 1 < views_.size() && views_[view + 1].firstCall <= number) ++view;
    const Matrix& worldToClip = views_[view].worldToClip;
    const DrawList::Call& call = list.Calls()[number];
    size_t end = call.indexCount, endBefore = calls_[number].indexCount, i = 0;
    const auto change = [&](size_t at, const Triangle& now) {
      AddTo(difference.cells, now, worldToClip);
      std::ranges::copy(now, next + at);
    };
    /// Answers whether they can be the same thing, which is still there.
    const auto compare = [&](size_t atBefore, size_t at, bool mayBeAnother) {
      const Triangle old = TriangleAt(before + atBefore), now = TriangleOf(list, call.firstIndex + at);
      if (IsSame(old, now) || (!isExact && LooksSame(old, now))) {
        std::ranges::copy(old, next + at);
        return true;
      }
      const bool isSlow = IsSlow(old, now) || !(IsVisible(old) || IsVisible(now));
      if (!isSlow && mayBeAnother) return false;
      difference.isFast |= !isSlow;
      AddTo(difference.cells, old, worldToClip);
      change(at, now);
      return true;
    };
    // Particles come and go in the middle: what is before them keeps its place, what is behind them that from the end.
    const bool hasOthers = end != endBefore;
    while (i < std::min(end, endBefore) && compare(i, i, hasOthers)) i += 3;
    while (end > i && endBefore > i && compare(endBefore - 3, end - 3, true)) end -= 3, endBefore -= 3;
    constexpr size_t kFewParticles = 60;
    difference.isFast |= std::max(end, endBefore) - i > kFewParticles;
    for (size_t gone = i; gone < endBefore; gone += 3) AddTo(difference.cells, TriangleAt(before + gone), worldToClip);
    for (; i < end; i += 3) change(i, TriangleOf(list, call.firstIndex + i));
    before += calls_[number].indexCount;
    next += call.indexCount;
  }
  return difference;
}

void ShownList::Accept(const DrawList& list) {
  vertices_.swap(next_);
  views_ = list.Views();
  calls_ = list.Calls();
  effects_ = list.Effects();
}

}  // namespace velkor
