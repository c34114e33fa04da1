/*
 * Turns cell positions into the points of a polyline. `BuildPoints` gives the raw line, whose
 * inner points `ProcessRoundCorner` can then soften, while `GetPaylineOffset` stands apart and
 * spaces out whole lines.
 */
#include "games/slots/wins/paylines/payline_geometry.h"

#include "games/slots/model/config/win_config.h"

namespace velkor::slots {

namespace {

/// Rounding errors must not turn a straight stretch into a corner.
constexpr float kLeastSine = 1e-4f;

// For a right angle and a radius of 10, half the angle is 45 degrees: the arc begins and ends 10
// from the corner, and its middle lies 14.14 - 10 = 4.14 from it along the bisector.
void AddCorner(Vector3 corner, Vector3 before, Vector3 after, float radius, std::vector<Vector3>& points) {
  const Vector3 back = Normalized((before - corner).XY()), ahead = Normalized((after - corner).XY());
  const float sine = std::abs(Cross(back, ahead).z);
  if (sine < kLeastSine) return points.push_back(corner);

  const float halfAngle = std::atan2(sine, Dot(back, ahead)) / 2;
  const float tangentLength = radius / std::tan(halfAngle);
  points.push_back(corner + back * tangentLength);
  points.push_back(corner + Normalized(back + ahead) * (radius / std::sin(halfAngle) - radius));
  points.push_back(corner + ahead * tangentLength);
}

}  // namespace

std::vector<Vector3> BuildPoints(std::span<const Vector3> cells, const PaylinesConfig& paylines,
                                 const LineStyle* style) {
  std::vector<Vector3> points{cells.front() + paylines.offsetIn};
  for (const Vector3 cell : cells) {
    if (!style || style->offsetPoints.empty()) {
      points.push_back(cell);
      continue;
    }
    for (const Vector3 offset : style->offsetPoints) {
      // The search covers the whole line so far, the entry point included, so a repeated point
      // adds no stretch of zero length.
      if (std::ranges::find(points, cell + offset) == points.end()) points.push_back(cell + offset);
    }
  }
  points.push_back(cells.back() + paylines.offsetOut);
  return points;
}

std::vector<Vector3> ProcessRoundCorner(std::span<const Vector3> points, float radius) {
  std::vector<Vector3> rounded;
  for (size_t i = 0; i < points.size(); ++i) {
    if (i == 0 || i + 1 == points.size()) {
      rounded.push_back(points[i]);
    } else {
      AddCorner(points[i], points[i - 1], points[i + 1], radius, rounded);
    }
  }
  return rounded;
}

Vector3 GetPaylineOffset(int index, const PaylinesConfig& paylines, int rows, float symbolPitch) {
  const int steps = index / 2 * (index % 2 ? 1 : -1);
  // At least one line is assumed, which prevents a division by zero. 3 rows and 20 lines give
  // 0.15.
  const float rowsPerLine = static_cast<float>(rows) / static_cast<float>(std::max(paylines.LineCount(), 1));
  return {0, paylines.paylineOffsetModifier * rowsPerLine * static_cast<float>(steps) * symbolPitch / 2};
}

}  // namespace velkor::slots
