#include "player/unlock_configs.h"

#include "base/reflect/fields.h"

namespace velkor::player {

std::vector<UnlockableItemInfo> FeaturesUnlockConfig::GamesAndMetaFeatures() const {
  std::vector<UnlockableItemInfo> items = slotGames;
  items.insert(items.end(), metaFeatures.begin(), metaFeatures.end());
  return items;
}

void Describe(Fields& f, UnlockableItemInfo& i) {
  f("HideTutorial", i.hideTutorial)("Key", i.key)("LevelMin", i.levelMin)("LevelMax", i.levelMax);
  f("UnlockActions", i.unlockActions);
}

void Describe(Fields& f, FeaturesUnlockConfig& c) {
  f("SlotGames", c.slotGames)("MetaFeatures", c.metaFeatures)("BetTiers", c.betTiers);
  f("CustomLevelUnlocks", c.customLevelUnlocks);
}

void Describe(Fields& f, BettingTierConfig& c) {
  f("BettingTier", c.bettingTier)("LineBetCredits", c.lineBetCredits)("WaysBetMultiplier", c.waysBetMultiplier);
  f("PatternBetMultiplier", c.patternBetMultiplier)("AdjacentBetMultiplier", c.adjacentBetMultiplier);
}
void Describe(Fields& f, BettingTiersConfig& c) { f("BettingTiers", c.bettingTiers); }

void Describe(Fields& f, DiceCostTierInfo::CostTierInfo& i) { f("CostTier", i.costTier)("Amount", i.amount); }
void Describe(Fields& f, DiceCostTierInfo& i) { f("CurrencyType", i.currencyType)("CostTiers", i.costTiers); }
void Describe(Fields& f, DiceCostTiersConfig& c) { f("DiceCostTiers", c.diceCostTiers); }

void Describe(Fields& f, GachaCostTierInfo::CurrencyInfo& i) { f("CurrencyType", i.currencyType)("Amount", i.amount); }
void Describe(Fields& f, GachaCostTierInfo::CostTierInfo& i) {
  f("CostTierId", i.costTierId)("AwarderProfile", i.awarderProfile)("DrawCount", i.drawCount);
  f("Currencies", i.currencies);
}
void Describe(Fields& f, GachaCostTierInfo& i) {
  f("GachaId", i.gachaId)("GameTypeId", i.gameTypeId)("CostTiers", i.costTiers);
}
void Describe(Fields& f, GachaCostTiersConfig& c) { f("GachaCostTiers", c.gachaCostTiers); }

}  // namespace velkor::player
