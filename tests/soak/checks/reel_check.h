#pragma once

#include "tests/soak/checks/check.h"

#include <optional>
#include <set>
#include <string>
#include <vector>

namespace velkor::soak {

/// Finds what keeps a player from seeing the result: while a slot waits for them, each cell of its reels must show a
/// symbol, or what a mechanism has put over it, on the screen and with nothing in front.
class ReelCheck final : public Check {
 public:
  /// Names one cell of a machine, if what is wrong lasts for a while. What the player opens later may cover it.
  std::vector<Problem> Update(const CheckedFrame& frame) override;
  /// Whether something is wrong that may still pass.
  bool IsInDoubt() const { return restsSince_ && !isDone_; }

 private:
  std::string FindHiddenSymbol(Context& client, double now);

  std::optional<double> restsSince_;
  double next_ = 0;
  bool isDone_ = false;          // for this rest
  std::set<std::string> named_;  // machines
};

}  // namespace velkor::soak
