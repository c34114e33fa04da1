#include "engine/draw/line_renderer.h"

#include "engine/templates/fields.h"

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

  size_t segments = points_.size() - 1;
  DrawList::Room room = list.Add(paint, points_.size() * 2, segments * 6);
  Matrix place = isInWorldSpace_ ? Matrix() : Object().ToWorld();
  float along = 0;
  for (size_t i = 0; i < points_.size(); ++i) {
    if (i > 0) along += Distance(points_[i], points_[i - 1]) / length;
    uint32_t color = paint.Pack(Lerp(startColor_, endColor_, along));
    Vector3 side = SideAt(points_, i) * (width_ / 2);
    (room.vertices++)->Set(place.Point(points_[i] - side), {along, 0}, color);
    (room.vertices++)->Set(place.Point(points_[i] + side), {along, 1}, color);
  }
  for (uint32_t first = room.firstVertex, i = 0; i < segments; ++i, first += 2) {
    for (uint32_t corner : {0, 1, 3, 3, 2, 0}) *room.indices++ = first + corner;
  }
}

}  // namespace velkor
