#include "engine/draw/line_renderer.h"

#include "engine/draw/drawing.h"
#include "engine/scene/scene.h"
#include "engine/templates/fields.h"

#include <algorithm>

namespace velkor {
namespace {

/// Sharper corners get a longer point than this many half widths, and are blunted.
constexpr float kLongestMitre = 3;

constexpr Vector2 Clockwise(Vector2 direction) { return {direction.y, -direction.x}; }

/// From the middle of the line to its right edge, for a width of 2.
Vector2 SideAt(std::span<const Vector3> points, size_t i) {
  // Points that lie on one another have no direction: take the nearest that have.
  auto direction = [&points, i](int step) {
    for (size_t other = i + step; other < points.size(); other += step) {
      Vector2 way = (points[other] - points[i]).XY() * static_cast<float>(step);
      if (way != Vector2()) return Normalized(way);
    }
    return Vector2();
  };
  Vector2 before = direction(-1), after = direction(1);
  if (before == Vector2()) return Clockwise(after);
  if (after == Vector2()) return Clockwise(before);
  Vector2 middle = Normalized(before + after);
  float cosine = Dot(middle, after);
  if (cosine < 0.01f) return Clockwise(before);  // straight back
  return Clockwise(middle) * std::min(1 / cosine, kLongestMitre);
}

}  // namespace

Bounds LineRenderer::LocalBounds() const {
  if (points_.empty()) return {};
  Matrix toLocal;
  if (isInWorldSpace_) toLocal = Object().ToWorld().Inverse();
  Vector3 first = toLocal.Point(points_[0]);
  Bounds bounds{first, first};
  for (Vector3 point : points_) bounds.Include(toLocal.Point(point));
  Vector3 reach(width_ / 2, width_ / 2);
  return {bounds.low - reach, bounds.high + reach};
}

void Describe(Fields& f, LineRenderer& line) {
  Describe(f, static_cast<Renderer&>(line));
  f("Points", line.points_)("InWorldSpace", line.isInWorldSpace_)("Width", line.width_);
  f("StartColor", line.startColor_)("EndColor", line.endColor_);
}

void LineRenderer::Draw(DrawList& list, Paint& paint) {
  if (points_.size() < 2) return;
  float length = 0;
  for (size_t i = 1; i < points_.size(); ++i) length += Distance(points_[i], points_[i - 1]);
  if (length == 0) return;

  // Across the line: from an invisible edge to a visible one a pixel further in, and the same on the other side. Both
  // ends have an invisible edge, too.
  constexpr uint32_t kAcross = 4;
  const size_t rows = points_.size() + 2, segments = rows - 1;
  DrawList::Room room = list.Add(paint, rows * kAcross, segments * 6 * (kAcross - 1));
  Matrix place = isInWorldSpace_ ? Matrix() : Object().ToWorld();
  const float pixelsPerUnit = GetScene().System<Drawing>().GetScreen().PixelsPerUnit();
  const float half = width_ / 2, pixel = 1 / (pixelsPerUnit * std::max(Length(place.Direction({0, 1, 0})), 0.001f));
  float along = 0;
  for (size_t row = 0; row < rows; ++row) {
    const size_t i = std::clamp<size_t>(row, 1, points_.size()) - 1;
    const bool isBefore = row == 0, isBehind = row == rows - 1;
    if (i > 0 && !isBehind) along += Distance(points_[i], points_[i - 1]) / length;
    Color color = Lerp(startColor_, endColor_, along);
    const uint32_t outer = paint.Pack(color * Color{1, 1, 1, 0}),
                   inner = isBefore || isBehind ? outer : paint.Pack(color);
    const Vector3 side = SideAt(points_, i), forwards{-side.y, side.x};
    const Vector3 point = points_[i] + forwards * (pixel * static_cast<float>(isBehind - isBefore));
    (room.vertices++)->Set(place.Point(point - side * (half + pixel)), {along, 0}, outer);
    (room.vertices++)->Set(place.Point(point - side * half), {along, 0}, inner);
    (room.vertices++)->Set(place.Point(point + side * half), {along, 1}, inner);
    (room.vertices++)->Set(place.Point(point + side * (half + pixel)), {along, 1}, outer);
  }
  for (uint32_t first = room.firstVertex; first < room.firstVertex + segments * kAcross; ++first) {
    if ((first - room.firstVertex) % kAcross == kAcross - 1) continue;
    for (uint32_t corner : {0u, 1u, kAcross + 1, kAcross + 1, kAcross, 0u}) *room.indices++ = first + corner;
  }
}

}  // namespace velkor
