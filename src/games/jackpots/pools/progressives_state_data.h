#pragma once

#include "base/containers/ordered_map.h"
#include "base/decimal.h"
#include "base/reflect/enum_names.h"
#include "base/time/date_time.h"
#include "games/forward.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

/// What the game server reports of its jackpot pools.
namespace velkor::jackpots {

/// How base B, increment I and bet multiplier M make a jackpot.
enum class ProgreeivePoolType : int32_t {
  FixedReset,                 // B
  MultiplyResetOnly,          // B × M + I
  MultiplyResetAndIncrement,  // (B + I) × M
};
ENUM_NAMES(ProgreeivePoolType, FixedReset, MultiplyResetOnly, MultiplyResetAndIncrement)

struct ProgressiveWinnerData {
  bool isAnonymous = false;
  std::string firstName, lastName, facebookId;
  Decimal winAmount;
  DateTime createdDate;

  /// Without the names and the social id, if the winner is anonymous.
  ProgressiveWinnerData ForDisplay() const;
};
void Describe(Fields& f, ProgressiveWinnerData& w);

struct ProgressivePoolStateData {
  std::optional<Decimal> jackpot, resetBaseValue;             // the base: the first that is present
  OrderedMap<std::string, Decimal> resetBaseValueByBetTiers;  // by tier number; replaces both
  Decimal incrementPool;
  ProgreeivePoolType poolType = ProgreeivePoolType::FixedReset;
  bool isStandalonePool = false;  // only one game has it
  std::optional<Decimal> lifetimeWinAmount;
  std::optional<int> lifetimeWinCount;
  std::vector<std::optional<ProgressiveWinnerData>> lastWinners;  // the newest first
  bool isCurrentPlayerWinning = false;                            // the newest win is this player's
};
void Describe(Fields& f, ProgressivePoolStateData& p);

/// By pool id.
using ProgressivesStateData = OrderedMap<std::string, ProgressivePoolStateData>;

/// The member "ProgressivePools" of a reply. Empty when it is missing, or malformed, which is logged.
std::optional<ProgressivesStateData> ReadProgressivesState(const Json& pools);

}  // namespace velkor::jackpots
