#pragma once

#include "engine/math.h"
#include "games/forward.h"

#include <span>
#include <vector>

namespace velkor::slots {

struct LineStyle;

/// The points of a line through these cell positions, one for each reel and at least one. It enters and leaves by the
/// section's offsets. A style, which may be null, replaces each position by its offset points.
std::vector<Vector3> BuildPoints(std::span<const Vector3> cells, const PaylinesConfig& paylines,
                                 const LineStyle* style);

/// Replaces each corner by three points of the arc with that radius. A point without a corner stays: one on a straight
/// stretch, one equal to a neighbour, or one where the line turns straight back.
std::vector<Vector3> ProcessRoundCorner(std::span<const Vector3> points, float radius);

/// How far the line at that index is moved up or down when all winning lines are shown together.
Vector3 GetPaylineOffset(int index, const PaylinesConfig& paylines, int rows, float symbolPitch);

}  // namespace velkor::slots
