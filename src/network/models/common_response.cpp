#include "network/models/common_response.h"

#include "base/fields.h"

namespace velkor::network {

void Describe(Fields& f, Delta& d) {
  f("Amount", d.amount)("CurrencyType", d.currencyType)("Reason", d.reason)("MetaData", d.metaData);
}

void Describe(Fields& f, Balances& b) {
  f("Credits", b.credits)("Experience", b.experience)("LevelIndexPoint", b.levelIndexPoint)("Level", b.level);
  f("Loyalty", b.loyalty)("Premium", b.premium)("PremiumSilver", b.premiumSilver)("PremiumGold", b.premiumGold);
  f("Deltas", b.deltas);
}

void Describe(Fields& f, LevelInfo& l) {
  f("CreditsAwardedForCompletion", l.creditsAwardedForCompletion);
  f("LoyaltyAwardedForCompletion", l.loyaltyAwardedForCompletion);
  f("PremiumAwardedForCompletion", l.premiumAwardedForCompletion);
  f("PremiumSilverAwardedForCompletion", l.premiumSilverAwardedForCompletion);
  f("PremiumGoldAwardedForCompletion", l.premiumGoldAwardedForCompletion);
  f("LevelIndexPointTotal", l.levelIndexPointTotal)("Level", l.level);
}

void Describe(Fields& f, LoyaltyAccumulator& l) {
  f("BananaFillPercent", l.bananaFillPercent)("BananaLoyaltyFull", l.bananaLoyaltyFull);
  f("BananaRolledOver", l.bananaRolledOver)("FishbowlFillPercent", l.fishbowlFillPercent);
  f("FishbowlRolledOver", l.fishbowlRolledOver)("FishbowlLoyaltyFull", l.fishbowlLoyaltyFull);
  f("LoyaltyAwarded", l.loyaltyAwarded);
}

void Describe(Fields& f, CommonResponseBlock& c) {
  f("Balances", c.balances)("IsLoyaltyAvailable", c.isLoyaltyAvailable)("LoyaltyAccumulator", c.loyaltyAccumulator);
  f("LevelUpEvent", c.levelUpEvent)("NextLevelInfo", c.nextLevelInfo);
  f("SagaZoneComplete", c.sagaZoneComplete)("UnlockedSagaZone", c.unlockedSagaZone);
}

namespace {

template <class Counts>
Decimal Sum(const std::vector<Delta>& deltas, Counts counts) {
  Decimal total;
  for (const Delta& delta : deltas) {
    if (counts(delta)) total += delta.amount;
  }
  return total;
}

}  // namespace

Decimal Balances::GetDeltaTotal(DeltaCurrencyType currency, DeltaReason reason) const {
  return Sum(deltas, [&](const Delta& d) { return d.currencyType == currency && d.reason == reason; });
}

Decimal Balances::GetDeltaTotal(DeltaCurrencyType currency, DeltaReason reason,
                                const std::optional<std::string>& metaData) const {
  return Sum(deltas, [&](const Delta& d) {
    return d.currencyType == currency && d.reason == reason && d.metaData == metaData;
  });
}

}  // namespace velkor::network
