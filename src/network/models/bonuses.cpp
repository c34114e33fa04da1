/*
 * Ties the hourly bonus and punch card records to their JSON keys.
 */
#include "network/models/bonuses.h"

#include "base/reflect/fields.h"

namespace velkor::network {

void Describe(Fields& f, HourlyBonus& b) {
  f("CreditsCollected", b.creditsCollected)("LoyaltyCollected", b.loyaltyCollected);
  // This key starts with a small letter, unlike "NextHourlyBonusCollectAt" in the start-up reply.
  f("PremiumCollected", b.premiumCollected)("nextHourlyBonusCollectAt", b.nextHourlyBonusCollectAt)("Common", b.common);
}

void Describe(Fields& f, PunchCardsInfo& p) {
  f("IsAwardAvailableToday", p.isAwardAvailableToday)("HasUnclaimedAward", p.hasUnclaimedAward);
  f("NextBonusAt", p.nextBonusAt);
}

}  // namespace velkor::network
