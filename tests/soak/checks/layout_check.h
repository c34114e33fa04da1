#pragma once

#include "tests/soak/checks/check.h"

#include <map>
#include <string>
#include <vector>

namespace velkor::soak {

/// Looks at each screen at rest for what a player can't read or reach: texts that leave the screen or their frame, or
/// that something covers, and controls that are covered, off the screen or beside the panel that they belong to.
class LayoutCheck final : public Check {
 public:
  /// Names what has lasted for a while.
  std::vector<Problem> Update(const CheckedFrame& frame) override;

 private:
  std::map<std::string, int> checks_;  // that have found each problem; negative: it has been returned
  double next_ = 0;
};

}  // namespace velkor::soak
