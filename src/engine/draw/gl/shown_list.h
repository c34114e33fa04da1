#pragma once

#include "engine/draw/draw_list.h"

#include <array>
#include <cstddef>
#include <cstdint>
#include <vector>

namespace velkor {

/// Parts of a window, in cells of a grid that counts from the lower left corner.
class WindowCells {
 public:
  static constexpr int kColumns = 40, kRows = 22;
  struct Area {
    int left, bottom, right, top;
    int Size() const { return (right - left) * (top - bottom); }
    bool Overlaps(const Area& b) const { return left < b.right && b.left < right && bottom < b.top && b.bottom < top; }
  };

  /// What a box touches, whose corners are in clip space; nothing when it is outside.
  static Area Touched(Vector2 low, Vector2 high);
  void Add(const Area& area);
  void Add(Vector2 low, Vector2 high) { Add(Touched(low, high)); }
  void AddAll() { Add({-1, -1}, {1, 1}); }
  bool IsEmpty() const { return rows_ == decltype(rows_)(); }
  bool Overlaps(const Area& area) const;
  /// A few rectangles that cover them.
  std::vector<Area> Areas() const;

 private:
  static uint64_t Columns(const Area& area) { return (uint64_t{1} << area.right) - (uint64_t{1} << area.left); }
  std::array<uint64_t, kRows> rows_{};  // a bit for each column
};

/// What a window shows, to tell where another draw list looks different.
class ShownList {
 public:
  struct Difference {
    WindowCells cells;
    /// Whether something moves so fast that every frame counts. Only looked for without `isExact`.
    bool isFast = false;
    /// Whether nothing large moves faster than a lantern in the wind: every fourth frame is enough for it.
    bool isSlow = true;
  };

  /// Without `isExact`, what nobody can see doesn't count.
  Difference Compare(const DrawList& list, bool isExact);
  /// After `Compare`: answers which changes are too large to wait for a moment. The others count as not drawn yet.
  WindowCells PostponeSmallChanges();
  /// The differences to the list that was compared last have been drawn.
  void Accept(const DrawList& list);

 private:
  /// What triangles are drawn with, apart from their effect's values.
  struct Material {
    Texture* texture;
    Shader shader;
    Blend blend;
    bool operator==(const Material&) const = default;
  };
  /// A triangle that has hardly changed.
  struct SmallChange {
    size_t first;  // of its vertices in `next_`
    std::array<Vertex, 3> shown;
    WindowCells::Area before, now;
  };
  void Collect(const DrawList& list);

  std::vector<DrawList::View> views_;
  std::vector<size_t> ends_;  // of each view's vertices
  std::vector<Effect> effects_;
  std::vector<Material> materials_;
  // In the order of the indices, so without those that are hidden. What has hardly changed stays as it was drawn, so
  // that small changes add up until they are seen.
  std::vector<Vertex> vertices_, next_;
  std::vector<SmallChange> smallChanges_;
  WindowCells largeChanges_;
};

}  // namespace velkor
