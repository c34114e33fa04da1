#pragma once

#include "engine/math.h"

#include <algorithm>

namespace velkor {

/// The size of what is drawn on, in pixels. Points on it count from the lower left corner, y up.
struct Screen {
  int width = 1920, height = 1080;

  /// A unit is a pixel of the design, 1920 × 1080 or 1080 × 1920: all of that fits, other shapes show more at two
  /// edges.
  float PixelsPerUnit() const {
    float across = height > width ? 1080 : 1920, up = height > width ? 1920 : 1080;
    return std::min(static_cast<float>(width) / across, static_cast<float>(height) / up);
  }
  /// The visible part of the design's plane, in units.
  Vector2 Size() const { return Vector2(static_cast<float>(width), static_cast<float>(height)) / PixelsPerUnit(); }
  bool operator==(const Screen&) const = default;
};

}  // namespace velkor
