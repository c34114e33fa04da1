#pragma once

#include "base/containers/collections.h"
#include "base/random.h"

#include <algorithm>
#include <optional>
#include <utility>
#include <vector>

namespace velkor::games {

/// The positions that are still free for placing something during one spin.
template <class T>
class PositionAvailabilityList {
 public:
  explicit PositionAvailabilityList(Random& random) : random_(random) {}

  void AddAvailablePosition(T position) { available_.push_back(std::move(position)); }

  /// Does nothing for a position that isn't available.
  void MoveToUsedPosition(const T& position) {
    const auto found = std::ranges::find(available_, position);
    if (found == available_.end()) return;
    AddDistinct(used_, position);
    available_.erase(found);
  }

  void RemoveAvailablePositions(const std::vector<T>& positions) {
    for (const T& position : positions) MoveToUsedPosition(position);
  }

  /// The wanted position, whether or not it was available. Nothing when the list never had any.
  std::optional<T> UsePosition(const std::optional<T>& position, bool fallbackToRandom) {
    const bool hasAny = !available_.empty() || !used_.empty();
    if (!position) return fallbackToRandom && hasAny ? std::optional(UseRandomPosition()) : std::nullopt;
    MoveToUsedPosition(*position);
    return position;
  }

  /// When all are taken, used ones are handed out again. Throws when the list never had any.
  T UseRandomPosition() {
    if (available_.empty()) return random_.Pick(used_);
    const auto picked = available_.begin() + random_.Between(0, static_cast<int>(available_.size()) - 1);
    used_.push_back(*picked);
    available_.erase(picked);
    return used_.back();
  }

 private:
  Random& random_;
  std::vector<T> available_, used_;
};

}  // namespace velkor::games
