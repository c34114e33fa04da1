/*
 * Evaluates a path by the distance travelled, so that equal steps of `part` cover about equal
 * lengths. The constructor samples the curve and sums up the chords in `lengths_`; `At` searches
 * that table to turn a length back into the curve's own parameter for `Evaluate`.
 */
#include "engine/animation/spline.h"

#include <algorithm>
#include <cstddef>
#include <utility>

namespace velkor {
namespace {

constexpr size_t kSamplesPerSegment = 24;

// Reads four nodes and runs from `p[1]` at t = 0 to `p[2]` at t = 1; the outer two only bend it.
Vector3 CatmullRom(const Vector3* p, float t) {
  return 0.5f *
         (2 * p[1] +
          t * (p[2] - p[0] + t * (2 * p[0] - 5 * p[1] + 4 * p[2] - p[3] + t * (3 * p[1] - p[0] - 3 * p[2] + p[3]))));
}

}  // namespace

Spline::Spline(std::vector<Vector3> nodes) : nodes_(std::move(nodes)) {
  if (nodes_.empty()) nodes_.emplace_back();
  // Six nodes make 3 segments, thus 72 samples and 73 lengths. Up to four nodes are a single
  // segment.
  const size_t segments = nodes_.size() > 4 ? nodes_.size() - 3 : 1;
  const size_t samples = segments * kSamplesPerSegment;
  lengths_.reserve(samples + 1);
  lengths_.push_back(0);
  Vector3 last = Evaluate(0);
  for (size_t i = 1; i <= samples; ++i) {
    const Vector3 next = Evaluate(static_cast<float>(i) / static_cast<float>(samples));
    lengths_.push_back(lengths_.back() + Distance(last, next));
    last = next;
  }
}

Vector3 Spline::At(float part) const {
  if (part == 0 || Length() == 0) return Evaluate(0);
  if (part == 1) return nodes_.size() > 4 ? nodes_[nodes_.size() - 2] : nodes_.back();  // without rounding
  const float length = part * Length();
  const auto samples = static_cast<float>(lengths_.size() - 1);
  // Kept from 1 to the last index, so that there is an entry on both sides even when `part` lies
  // outside 0 to 1.
  const auto next = std::clamp<ptrdiff_t>(std::ranges::upper_bound(lengths_, length) - lengths_.begin(), 1,
                                          static_cast<ptrdiff_t>(lengths_.size()) - 1);
  const float from = lengths_[static_cast<size_t>(next) - 1], to = lengths_[static_cast<size_t>(next)];
  const float within = to > from ? (length - from) / (to - from) : 0;
  const float index = static_cast<float>(next - 1);
  if (part > 0 && part < 1) return Evaluate((index + within) / samples);
  // Beyond the ends the first or last chord is prolonged. On a straight line of length 24, part
  // 1.25 asks for 30: the last chord goes from 23 to 24, `within` is 7, and 23 + 7 is 30.
  return Lerp(Evaluate(index / samples), Evaluate((index + 1) / samples), within);
}

Vector3 Spline::Evaluate(float t) const {
  const std::vector<Vector3>& n = nodes_;
  const float u = 1 - t;
  switch (n.size()) {
    case 1:
      return n[0];
    case 2:
      return u * n[0] + t * n[1];
    case 3:
      return u * u * n[0] + 2 * t * u * n[1] + t * t * n[2];
    case 4:
      return u * u * u * n[0] + 3 * t * u * u * n[1] + 3 * t * t * u * n[2] + t * t * t * n[3];
    default:
      break;
  }
  const size_t segments = n.size() - 3;
  const float along = t * static_cast<float>(segments);
  // At t = 1 `along` equals the number of segments; the last one then serves with a local t of 1.
  const size_t segment = std::min(static_cast<size_t>(along), segments - 1);
  return CatmullRom(&n[segment], along - static_cast<float>(segment));
}

}  // namespace velkor
