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
/// Whether it can be the same thing, which moves like a pendulum, not like a reel: every second frame is enough for it.
bool Continues(const Triangle& a, const Triangle& b) { return HasSameImage(a, b) && IsNear(a, b, 6, 24); }

/// Such as a spark, which nobody follows with the eyes.
bool IsSmall(const Triangle& triangle) {
  constexpr float kUnits = 50;
  const auto [a, b, c] = triangle;
  const auto isShort = [](float x, float y, float z) { return std::max({x, y, z}) - std::min({x, y, z}) <= kUnits; };
  return isShort(a.position.x, b.position.x, c.position.x) && isShort(a.position.y, b.position.y, c.position.y);
}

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
  constexpr size_t kFewParticles = 60;  // in vertices
  size_t view = 0, particles = 0;
  const Vertex* before = vertices_.data();
  Vertex* next = next_.data();
  for (size_t number = 0; number < calls_.size(); ++number) {
    while (view + 1 < views_.size() && views_[view + 1].firstCall <= number) ++view;
    const Matrix& worldToClip = views_[view].worldToClip;
    const DrawList::Call& call = list.Calls()[number];
    const size_t endBefore = calls_[number].indexCount, end = call.indexCount;
    const auto oldAt = [&](size_t at) { return TriangleAt(before + at); };
    const auto nowAt = [&](size_t at) { return TriangleOf(list, call.firstIndex + at); };
    size_t was = 0, now = 0;
    const auto removeOld = [&](size_t count) {
      for (; count > 0; count -= 3, was += 3) AddTo(difference.cells, oldAt(was), worldToClip);
    };
    const auto addNew = [&](size_t count) {
      for (; count > 0; count -= 3, now += 3) {
        const Triangle triangle = nowAt(now);
        AddTo(difference.cells, triangle, worldToClip);
        std::ranges::copy(triangle, next + now);
      }
    };
    while (was < endBefore && now < end) {
      const Triangle old = oldAt(was), triangle = nowAt(now);
      if (IsSame(old, triangle) || (!isExact && LooksSame(old, triangle))) {
        std::ranges::copy(old, next + now);
        was += 3, now += 3;
        continue;
      }
      if (!Continues(old, triangle)) {
        // Particles come and go in the middle of a call: what is behind them is found a few places further on.
        size_t gone = 0, added = 0;
        if (!isExact && endBefore - was != end - now) {
          for (size_t shift = 3; shift <= kFewParticles && gone + added == 0; shift += 3) {
            if (was + shift < endBefore && Continues(oldAt(was + shift), triangle))
              gone = shift;
            else if (now + shift < end && Continues(old, nowAt(now + shift)))
              added = shift;
          }
        }
        if (gone + added > 0) {
          particles += gone + added;
          removeOld(gone);
          addNew(added);
          continue;
        }
        if (HasSameImage(old, triangle) && (IsVisible(old) || IsVisible(triangle))) {
          if (IsSmall(old) && IsSmall(triangle)) {
            particles += 3;
          } else {
            difference.isFast = true;
          }
        }
      }
      removeOld(3);
      addNew(3);
    }
    particles += endBefore - was + end - now;
    removeOld(endBefore - was);
    addNew(end - now);
    before += endBefore;
    next += end;
  }
  difference.isFast |= particles > kFewParticles;
  return difference;
}

void ShownList::Accept(const DrawList& list) {
  vertices_.swap(next_);
  views_ = list.Views();
  calls_ = list.Calls();
  effects_ = list.Effects();
}

}  // namespace velkor
