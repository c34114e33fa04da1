#pragma once

#include "engine/math.h"

#include <vector>

namespace velkor {

/// A path. Two nodes make a straight line; three or four a Bézier curve, whose middle ones pull at it; more a curve
/// through all but the first and the last, which only shape its ends.
class Spline {
 public:
  explicit Spline(std::vector<Vector3> nodes);

  float Length() const { return lengths_.back(); }
  /// The place after a part of its length, 0 to 1; straight on beyond the ends.
  Vector3 At(float part) const;

 private:
  Vector3 Evaluate(float t) const;

  std::vector<Vector3> nodes_;
  std::vector<float> lengths_;  // up to evenly spaced values of the curve's own parameter
};

}  // namespace velkor
