#pragma once

#include "base/reflect/enum_names.h"
#include "engine/math.h"

#include <cstdint>

namespace velkor {

/// Nine places of a screen, a text or a row: corners, middles of edges, centre.
enum class AnchorLocation : uint8_t {
  UpperLeft,
  UpperCenter,
  UpperRight,
  MiddleLeft,
  MiddleCenter,
  MiddleRight,
  LowerLeft,
  LowerCenter,
  LowerRight,
};
ENUM_NAMES(AnchorLocation, UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight, LowerLeft,
           LowerCenter, LowerRight)

/// As a share of width and height from the lower left corner.
constexpr Vector2 ToPoint(AnchorLocation anchor) {
  const int number = static_cast<int>(anchor);
  return {static_cast<float>(number % 3) / 2, 1 - static_cast<float>(number / 3) / 2};
}

}  // namespace velkor
