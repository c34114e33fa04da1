#pragma once

#include "base/decimal.h"
#include "base/reflect/enum_names.h"

#include <string>

namespace velkor::slots {

/// The usual names of tiers. Documents may use others, so tiers are passed as text.
enum class WinCelebrationTierType { Minimum, Small, Medium, Big, Huge, Epic };
ENUM_NAMES(WinCelebrationTierType, Minimum, Small, Medium, Big, Huge, Epic)

/// What listeners of the win-celebration signal learn about a spin.
struct WinEventParams {
  std::string winCelebrationTier;  // empty without a win
  Decimal scatterTotalWinnings, totalWinnings;
  int totalTumbles = 0;  // of the cascade that this sums up
};

}  // namespace velkor::slots
