#pragma once

#include "engine/forward.h"

#include <map>
#include <string>
#include <vector>

namespace velkor::soak {

struct LayoutProblem {
  std::string what;  // "Store/Body/Price leaves its frame Store/Body/Button"
  std::string text;  // the one concerned
};

/// Looks at each screen at rest for what a player can't read or reach: texts that leave the screen or their frame, or
/// that something covers, and controls that are covered, off the screen or beside the panel that they belong to.
class LayoutCheck {
 public:
  /// Once a frame. Returns each problem once, when it has lasted for a while.
  std::vector<LayoutProblem> Update(Scene& scene, double now);

 private:
  std::map<std::string, double> since_;  // by problem; negative: it has been returned
  double next_ = 0;
};

/// All problems of this moment.
std::vector<LayoutProblem> FindLayoutProblems(Scene& scene);

}  // namespace velkor::soak
