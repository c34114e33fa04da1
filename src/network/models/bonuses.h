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
};
void Describe(Fields& f, PunchCardsInfo& p);

struct CouponRedemption {
  /// The status that the server answers with.
  enum class ErrorCode : int32_t {
    SUCCESS = 0,
    ALREADY_USED = 461,
    NO_MORE_AVAILABLE,
    CODE_EXPIRED,
    CODE_INVALID,
    LOCKED_OUT,
    OTHER_FAILURE
  };
  static ErrorCode ErrorOf(int status);

  Balances balances;  // with what the coupon gave, for the reason `Coupon`
  std::string couponId;
};
void Describe(Fields& f, CouponRedemption& c);

}  // namespace velkor::network
