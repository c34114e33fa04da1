#pragma once

#include "base/enum_names.h"

#include <cstdint>

namespace velkor::ui {

/// Nine places on the screen: its corners, the middles of its edges, and its centre.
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

}  // namespace velkor::ui
