#pragma once

#include "games/forward.h"

#include <array>
#include <optional>
#include <span>
#include <string_view>

namespace velkor::casual {

/// The meters of the first four symbols. Filling all of them wins the top prize.
class GlyphwellMana {
 public:
  struct Meter {
    int value = 0, target = 0;
  };

  /// From 0 to 3; empty for an id that names no stage.
  static std::optional<int> FindStage(std::string_view bonusId);

  GlyphwellMana() = default;
  /// The stage's targets in a random order, lower after games that were lost.
  GlyphwellMana(int stage, int consecutiveLosses, Random& random);

  void AddGroup(int symbol, int groupSize, int stars);
  bool AreAllFull() const;
  std::span<const Meter> Meters() const { return meters_; }

 private:
  std::array<Meter, 4> meters_;
};

}  // namespace velkor::casual
