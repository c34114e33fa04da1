#include "network/models/bonuses.h"

#include "base/reflect/fields.h"

namespace velkor::network {

void Describe(Fields& f, HourlyBonus& b) {
  f("CreditsCollected", b.creditsCollected)("LoyaltyCollected", b.loyaltyCollected);
  f("PremiumCollected", b.premiumCollected)("nextHourlyBonusCollectAt", b.nextHourlyBonusCollectAt)("Common", b.common);
}

void Describe(Fields& f, PunchCardsInfo& p) {
  f("IsAwardAvailableToday", p.isAwardAvailableToday)("HasUnclaimedAward", p.hasUnclaimedAward);
}

CouponRedemption::ErrorCode CouponRedemption::ErrorOf(int status) {
  const bool isKnown = status >= int(ErrorCode::ALREADY_USED) && status <= int(ErrorCode::LOCKED_OUT);
  return isKnown ? ErrorCode(status) : ErrorCode::OTHER_FAILURE;
}

void Describe(Fields& f, CouponRedemption& c) { f("Balances", c.balances)("CouponID", c.couponId); }

}  // namespace velkor::network
