#include "engine/draw/gl/shown_list.h"

#include <cmath>
#include <cstring>
#include <span>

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
/// Whether it can be the same thing, which moves like a pendulum, not like a reel: every second frame is enough for it,
/// and for any change of colour.
bool Continues(const Triangle& a, const Triangle& b) { return HasSameImage(a, b) && IsNear(a, b, 6, 255); }

/// Such as a spark, which nobody follows with the eyes.
bool IsSmall(const Triangle& triangle) {
  constexpr float kUnits = 64;
  const auto [a, b, c] = triangle;
  const auto isShort = [](float x, float y, float z) { return std::max({x, y, z}) - std::min({x, y, z}) <= kUnits; };
  return isShort(a.position.x, b.position.x, c.position.x) && isShort(a.position.y, b.position.y, c.position.y);
}

bool IsVisible(const Triangle& triangle) {
  return triangle[0].color != 0 || triangle[1].color != 0 || triangle[2].color != 0;
}

Triangle TriangleAt(const Vertex* corner) { return {corner[0], corner[1], corner[2]}; }

WindowCells::Area Touched(const Triangle& triangle, const Matrix& worldToClip) {
  if (!IsVisible(triangle)) return {};
  const Vector2 a = worldToClip.Project(triangle[0].position).XY(), b = worldToClip.Project(triangle[1].position).XY(),
                c = worldToClip.Project(triangle[2].position).XY();
  return WindowCells::Touched({std::min({a.x, b.x, c.x}), std::min({a.y, b.y, c.y})},
                              {std::max({a.x, b.x, c.x}), std::max({a.y, b.y, c.y})});
}

/// Where a sweep's own band of light falls on a triangle.
WindowCells::Area TouchedByLight(const Triangle& triangle, const Effect& effect, const Matrix& worldToClip) {
  constexpr float kBegin = 0.2f, kEnd = 0.8f;  // the texture is dark outside; see `GlTextures::Light`
  const auto lightAt = [&effect](Vector3 place) {
    return effect.lightU[0] * place.x + effect.lightU[1] * place.y + effect.lightU[2] * place.z + effect.lightU[3];
  };
  Vector2 low(2, 2), high(-2, -2);
  const auto add = [&](Vector3 place) {
    const Vector2 point = worldToClip.Project(place).XY();
    low = {std::min(low.x, point.x), std::min(low.y, point.y)};
    high = {std::max(high.x, point.x), std::max(high.y, point.y)};
  };
  for (size_t corner = 0; corner < 3; ++corner) {
    const Vector3 a = triangle[corner].position, b = triangle[(corner + 1) % 3].position;
    const float from = lightAt(a), to = lightAt(b);
    if (kBegin <= from && from <= kEnd) add(a);
    for (const float edge : {kBegin, kEnd}) {
      if ((from < edge) != (to < edge)) add(a + (b - a) * ((edge - from) / (to - from)));
    }
  }
  return WindowCells::Touched(low, high);
}

/// How many vertices come before those that continue where the others are.
struct Shift {
  size_t gone = 0, added = 0;
};
/// Things come and go in the middle of a list: what is behind them is found further on. Each try costs one of `tries`.
Shift FindShift(std::span<const Vertex> before, std::span<const Vertex> now, size_t& tries) {
  constexpr size_t kFarthest = 300;
  for (size_t shift = 3; shift <= kFarthest && tries > 0; shift += 3, --tries) {
    if (shift < before.size() && Continues(TriangleAt(&before[shift]), TriangleAt(now.data()))) return {.gone = shift};
    if (shift < now.size() && Continues(TriangleAt(before.data()), TriangleAt(&now[shift]))) return {.added = shift};
  }
  return {};
}

/// Where the vertices of each view end.
std::vector<size_t> EndsOfViews(const DrawList& list) {
  std::vector<size_t> ends;
  for (size_t view = 1; view < list.Views().size(); ++view) {
    const size_t call = list.Views()[view].firstCall;
    ends.push_back(call < list.Calls().size() ? list.Calls()[call].firstIndex : list.Indices().Size());
  }
  ends.push_back(list.Indices().Size());
  return ends;
}

}  // namespace

WindowCells::Area WindowCells::Touched(Vector2 low, Vector2 high) {
  if (!(high.x >= -1 && high.y >= -1 && low.x <= 1 && low.y <= 1)) return {};
  const auto cell = [](float place, int count) {
    return static_cast<int>(std::clamp((place + 1) / 2, 0.0f, 0.9999f) * static_cast<float>(count));
  };
  return {cell(low.x, kColumns), cell(low.y, kRows), cell(high.x, kColumns) + 1, cell(high.y, kRows) + 1};
}

void WindowCells::Add(const Area& area) {
  for (int row = area.bottom; row < area.top; ++row) rows_[row] |= Columns(area);
}

bool WindowCells::Overlaps(const Area& area) const {
  return std::any_of(rows_.begin() + area.bottom, rows_.begin() + area.top,
                     [columns = Columns(area)](uint64_t row) { return (row & columns) != 0; });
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

/// Copies the list's vertices in the order of its indices. In them the material's number takes the place of the
/// texture's, which changes when calls join or split.
void ShownList::Collect(const DrawList& list) {
  constexpr size_t kMostMaterials = 200;
  if (materials_.size() > kMostMaterials) {  // most of them aren't in use any more
    materials_.clear();
    views_.clear();
  }
  next_.resize(list.Indices().Size());
  for (const DrawList::Call& call : list.Calls()) {
    std::array<uint32_t, DrawList::kMostTextures> numbers{};
    for (int slot = 0; slot < call.textureCount; ++slot) {
      const Material material{call.textures[slot], call.shader, call.blend};
      const auto known = std::ranges::find(materials_, material);
      numbers[slot] = static_cast<uint32_t>(known - materials_.begin());
      if (known == materials_.end()) materials_.push_back(material);
    }
    for (size_t i = call.firstIndex; i < call.firstIndex + call.indexCount; ++i) {
      next_[i] = list.Vertices()[list.Indices()[i]];
      next_[i].slot = numbers[next_[i].slot];
    }
  }
}

ShownList::Difference ShownList::Compare(const DrawList& list, bool isExact) {
  Collect(list);
  const auto isSameView = [](const DrawList::View& a, const DrawList::View& b) {
    return a.worldToClip == b.worldToClip && a.clear == b.clear;
  };
  Difference difference;
  largeChanges_ = {};
  smallChanges_.clear();
  if (!std::ranges::equal(views_, list.Views(), isSameView)) {
    largeChanges_.AddAll();
    difference.cells = largeChanges_;
    difference.isFast = true;
    return difference;
  }
  constexpr size_t kFewParticles = 60;  // in vertices
  const bool hasSameEffects = effects_ == list.Effects();
  const std::vector<size_t> ends = EndsOfViews(list);
  size_t particles = 0, tries = 10'000;
  for (size_t view = 0; view < views_.size(); ++view) {
    const size_t oldStart = view == 0 ? 0 : ends_[view - 1], start = view == 0 ? 0 : ends[view - 1];
    std::span<const Vertex> before = std::span(vertices_).subspan(oldStart, ends_[view] - oldStart);
    std::span<Vertex> now = std::span(next_).subspan(start, ends[view] - start);
    const auto touched = [&](const Triangle& triangle) { return Touched(triangle, views_[view].worldToClip); };
    const auto addChanged = [&](auto& vertices, size_t count) {
      for (size_t i = 0; i < count; i += 3) largeChanges_.Add(touched(TriangleAt(&vertices[i])));
      vertices = vertices.subspan(count);
    };
    const auto addLit = [&](const Triangle& triangle, const std::vector<Effect>& effects) {
      for (const Effect& effect : effects) {
        largeChanges_.Add(effect.light ? touched(triangle)
                                       : TouchedByLight(triangle, effect, views_[view].worldToClip));
      }
    };
    while (!before.empty() && !now.empty()) {
      const Triangle old = TriangleAt(before.data()), triangle = TriangleAt(now.data());
      const Shader shader = materials_[triangle[0].slot].shader;
      const bool hasNewEffect = !hasSameEffects && shader != Shader::Plain;
      if (!hasNewEffect && (IsSame(old, triangle) || (!isExact && LooksSame(old, triangle)))) {
        std::ranges::copy(old, now.begin());
        before = before.subspan(3);
        now = now.subspan(3);
        continue;
      }
      if (hasNewEffect && shader == Shader::Sweep && IsSame(old, triangle)) {
        difference.isSlow = false;
        addLit(triangle, effects_);  // of any sweep: its own is among them
        addLit(triangle, list.Effects());
        before = before.subspan(3);
        now = now.subspan(3);
        continue;
      }
      if (Continues(old, triangle)) {
        const bool isSmallChange = IsNear(old, triangle, 2, 24);
        difference.isSlow &= isSmallChange || IsSmall(triangle);
        if (isSmallChange && !hasNewEffect) {
          const auto first = static_cast<size_t>(now.data() - next_.data());
          smallChanges_.push_back({first, old, touched(old), touched(triangle)});
          before = before.subspan(3);
          now = now.subspan(3);
          continue;
        }
      } else if (!isExact) {
        const Shift shift = FindShift(before, now, tries);
        if (shift.gone + shift.added > 0) {
          particles += shift.gone + shift.added;
          addChanged(before, shift.gone);
          addChanged(now, shift.added);
          continue;
        }
        if (HasSameImage(old, triangle) && (IsVisible(old) || IsVisible(triangle))) {
          difference.isSlow &= IsNear(old, triangle, 24, 255);  // a glint that turns, but not a coin that flies
          if (IsSmall(old) && IsSmall(triangle)) {
            particles += 3;
          } else {
            difference.isFast = true;
          }
        }
      }
      difference.isSlow &= !hasNewEffect;
      addChanged(before, 3);
      addChanged(now, 3);
    }
    particles += before.size() + now.size();
    addChanged(before, before.size());
    addChanged(now, now.size());
  }
  difference.isFast |= particles > kFewParticles;
  difference.cells = largeChanges_;
  for (const SmallChange& change : smallChanges_) {
    difference.cells.Add(change.before);
    difference.cells.Add(change.now);
  }
  return difference;
}

WindowCells ShownList::PostponeSmallChanges() {
  WindowCells cells = largeChanges_;
  // What overlaps a place that is drawn is drawn with it, or a part of it would be ahead of the others. In the gaps
  // that `Areas` closes a few things still are, by two units for a moment, which nobody sees.
  const auto isDrawn = [&cells](const SmallChange& change) {
    if (!cells.Overlaps(change.before) && !cells.Overlaps(change.now)) return false;
    cells.Add(change.before);
    cells.Add(change.now);
    return true;
  };
  while (std::erase_if(smallChanges_, isDrawn) > 0) {
  }
  for (const SmallChange& change : smallChanges_) std::ranges::copy(change.shown, next_.begin() + change.first);
  return cells;
}

void ShownList::Accept(const DrawList& list) {
  vertices_.swap(next_);
  ends_ = EndsOfViews(list);
  views_ = list.Views();
  effects_ = list.Effects();
}

}  // namespace velkor
