#pragma once

#include "network/models/common_response.h"

#include <cstdint>
#include <optional>
#include <string>

namespace velkor::network {

/// What the player has just collected.
struct HourlyBonus {
  int creditsCollected = 0, loyaltyCollected = 0, premiumCollected = 0;
  std::optional<DateTime> nextHourlyBonusCollectAt;
  std::optional<CommonResponseBlock> common;
};
void Describe(Fields& f, HourlyBonus& b);

/// Whether there is something to claim on the punch card.
struct PunchCardsInfo {
  bool isAwardAvailableToday = false;
  bool hasUnclaimedAward = false;  // claimed at the server, but the player hasn't seen it yet
  std::optional<DateTime> nextBonusAt;
};
void Describe(Fields& f, PunchCardsInfo& p);

}  // namespace velkor::network
