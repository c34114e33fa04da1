#pragma once

namespace velkor {

/// Red, green, blue and alpha, normally from 0 to 1.
struct Color {
  float r = 1, g = 1, b = 1, a = 1;
  bool operator==(const Color&) const = default;
};

}  // namespace velkor
