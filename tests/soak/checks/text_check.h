#pragma once

#include "tests/soak/checks/check.h"

#include <set>
#include <string>
#include <vector>

namespace velkor::soak {

/// Finds sentences that make no sense: a placeholder such as "{0}" that nobody has filled in, and offers of nothing.
class TextCheck final : public Check {
 public:
  std::vector<Problem> Update(const CheckedFrame& frame) override;

 private:
  double next_ = 0;
  std::set<std::string> known_;
};

}  // namespace velkor::soak
