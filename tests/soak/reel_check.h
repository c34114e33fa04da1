#pragma once

#include "framework/forward.h"

#include <optional>
#include <string>

namespace velkor::soak {

/// Finds what keeps a player from seeing the result: while a slot waits for them, each cell of its reels must show a
/// symbol, or what a mechanism has put over it, on the screen and with nothing in front.
class ReelCheck {
 public:
  /// Once a frame. Returns what is wrong with a cell, if that lasts for a while. What the player opens later may cover
  /// it.
  std::string Update(Context& client, double now);
  /// Whether something is wrong that may still pass.
  bool IsInDoubt() const { return restsSince_ && !isDone_; }

 private:
  std::optional<double> restsSince_;
  double next_ = 0;
  bool isDone_ = false;  // for this rest
};

}  // namespace velkor::soak
