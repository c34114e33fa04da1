/*
 * Maps the fields of the unlock and price documents to their names and attaches the rules for
 * their values. Each Describe overload handles one struct, and the document types at the top
 * register lists of the smaller ones. The quoted names are the document's own spelling, so they
 * must change together with the documents, not with the C++ members.
 */
#include "player/unlock_configs.h"

#include "base/reflect/field_rules.h"

namespace velkor::player {

// Returns a fresh copy with the games first, so the caller may keep or change it without touching
// the document.
std::vector<UnlockableItemInfo> FeaturesUnlockConfig::GamesAndMetaFeatures() const {
  std::vector<UnlockableItemInfo> items = slotGames;
  items.insert(items.end(), metaFeatures.begin(), metaFeatures.end());
  return items;
}

void Describe(Fields& f, UnlockableItemInfo& i) {
  // Both ends of the range are inclusive in IsUnlockedAt: a range of 5 to 20 is open at 5 and at
  // 20.
  f("HideTutorial", i.hideTutorial)("Key", i.key)("LevelMin", i.levelMin, Positive)("LevelMax", i.levelMax, Positive);
  f("UnlockActions", i.unlockActions);
}

void Describe(Fields& f, FeaturesUnlockConfig& c) {
  f("SlotGames", c.slotGames, Names<"game">)("MetaFeatures", c.metaFeatures, Names<"feature">);
  // The keys of these items are tier numbers in text form; UnlockablesManager parses them to find
  // the matching BettingTier.
  f("BetTiers", c.betTiers, Names<"bet tier"> & NeverFallingBy<"LevelMin">);
  f("CustomLevelUnlocks", c.customLevelUnlocks);
}

void Describe(Fields& f, BettingTierConfig& c) {
  f("BettingTier", c.bettingTier)("LineBetCredits", c.lineBetCredits)("WaysBetMultiplier", c.waysBetMultiplier);
  f("PatternBetMultiplier", c.patternBetMultiplier)("AdjacentBetMultiplier", c.adjacentBetMultiplier);
}
void Describe(Fields& f, BettingTiersConfig& c) {
  // Shares the label "bet tier" with the BetTiers list above, so keep the two spelled alike.
  f("BettingTiers", c.bettingTiers,
    DefinesForAll<"bet tier", "BettingTier"> & RisingBy<"LineBetCredits"> & RisingBy<"WaysBetMultiplier"> &
        RisingBy<"PatternBetMultiplier"> & RisingBy<"AdjacentBetMultiplier">);
}

void Describe(Fields& f, DiceCostTierInfo::CostTierInfo& i) {
  // Zero is an acceptable amount, unlike a DrawCount below, which has to be positive.
  f("CostTier", i.costTier)("Amount", i.amount, NotNegative);
}
void Describe(Fields& f, DiceCostTierInfo& i) { f("CurrencyType", i.currencyType)("CostTiers", i.costTiers); }
void Describe(Fields& f, DiceCostTiersConfig& c) { f("DiceCostTiers", c.diceCostTiers); }

void Describe(Fields& f, GachaCostTierInfo::CurrencyInfo& i) {
  f("CurrencyType", i.currencyType)("Amount", i.amount, NotNegative);
}
void Describe(Fields& f, GachaCostTierInfo::CostTierInfo& i) {
  f("CostTierId", i.costTierId, Names<"cost tier">)("AwarderProfile", i.awarderProfile)("DrawCount", i.drawCount,
                                                                                        Positive);
  // The first currency is the tier's price, so a tier without this list would have none. No other
  // field here is registered through Required.
  f.Required("Currencies", i.currencies);
}
void Describe(Fields& f, GachaCostTierInfo& i) {
  f("GachaId", i.gachaId, Names<"draw">)("GameTypeId", i.gameTypeId)("CostTiers", i.costTiers);
}
void Describe(Fields& f, GachaCostTiersConfig& c) { f("GachaCostTiers", c.gachaCostTiers); }

}  // namespace velkor::player
