/*
 * Ties the player state that replies share to its JSON keys, and adds up the balance changes in
 * it. A block leads to its balances, and these to their deltas, whose currency and reason are
 * turned from names into enum values on the way in. The `GetDeltaTotal` overloads then compare
 * those values, so deltas with unrecognised names are found only under `Unknown`.
 */
#include "network/models/common_response.h"

#include "base/reflect/fields.h"

namespace velkor::network {

namespace {

/// Names that only newer clients know count as `Unknown`: a balance may have more reasons than this list.
struct OrUnknownForm {
  // Letter case doesn't matter, so "reelspin" gives `ReelSpin`. The enum needs a member `Unknown`,
  // or this doesn't compile.
  template <class Enum>
  static void Read(FieldContext&, const Json& json, Enum& value) {
    value = ParseEnum<Enum>(json.AsText(""), LetterCase::Ignored).value_or(Enum::Unknown);
  }
  // A name that was read as `Unknown` is written as "Unknown": the server's own word for it isn't
  // kept.
  template <class Enum>
  static Json Write(FieldContext&, Enum value) {
    return EnumName(value);
  }
};
constexpr OrUnknownForm kOrUnknown;

}  // namespace

void Describe(Fields& f, Delta& d) {
  f("Amount", d.amount)("CurrencyType", d.currencyType, kOrUnknown)("Reason", d.reason, kOrUnknown);
  f("MetaData", d.metaData);
}

void Describe(Fields& f, Balances& b) {
  f("Credits", b.credits)("Experience", b.experience)("LevelIndexPoint", b.levelIndexPoint)("Level", b.level);
  f("Loyalty", b.loyalty)("Premium", b.premium)("PremiumSilver", b.premiumSilver)("PremiumGold", b.premiumGold);
  f("Deltas", b.deltas);
}

// Runs before any key is read, so that -1 marks an amount the reply left out and 0 remains a real
// balance. `level` isn't among these and starts at 0.
NewBalances::NewBalances() {
  credits = experience = levelIndexPoint = loyalty = premium = premiumSilver = premiumGold = -1;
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
  f("Counters", c.counters)("Boosts", c.boosts)("Consumables", c.consumables)("AwardEvents", c.awardEvents);
  f("PurchasePackages", c.purchasePackages)("PreviewQuests", c.previewQuests);
  f("SagaZoneComplete", c.sagaZoneComplete)("UnlockedSagaZone", c.unlockedSagaZone);
  f("CompletedSagaQuest", c.completedSagaQuest)("FailedSagaQuest", c.failedSagaQuest);
}

namespace {

// Adds the amounts that `counts` accepts, with their signs, so gains and losses offset each other:
// 100 and -30 give 70. Without a match the total is zero.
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

// `metaData` has to be equal too, and an empty optional is no wildcard: it matches only deltas
// that have no metadata. The overload without this parameter is the one that adds up all of them.
Decimal Balances::GetDeltaTotal(DeltaCurrencyType currency, DeltaReason reason,
                                const std::optional<std::string>& metaData) const {
  return Sum(deltas, [&](const Delta& d) {
    return d.currencyType == currency && d.reason == reason && d.metaData == metaData;
  });
}

}  // namespace velkor::network
