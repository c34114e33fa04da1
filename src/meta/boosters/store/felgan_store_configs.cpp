#include "meta/boosters/store/felgan_store_configs.h"

#include "base/reflect/fields.h"

namespace velkor::meta {

static void Describe(Fields& f, FelganDrawConfig::BoosterInfo& b) {
  f("BoosterId", b.boosterId)("BoosterAmount", b.boosterAmount);
}

static void Describe(Fields& f, FelganDrawConfig::CoinRewardContent& c) {
  f("MinAmount", c.minAmount)("MaxAmount", c.maxAmount);
}

static void Describe(Fields& f, FelganDrawConfig& c) {
  f("Title", c.title)("Description", c.description)("ColorTitle", c.colorTitle)("RandomBoosterTier",
                                                                                c.randomBoosterTier);
  f("GachaId", c.gachaId)("PurchasePackageId", c.purchasePackageId)("FelganDrawPackageType", c.felganDrawPackageType);
  f("SpecificBoosters", c.specificBoosters)("CoinReward", c.coinReward);
}

static void Describe(Fields& f, FelganDrawPackageGroup& g) {
  f("MinimumLevel", g.minimumLevel)("FelganDrawPackageIds", g.felganDrawPackageIds);
}

void Describe(Fields& f, FelganDrawPackagesConfig& c) {
  f("StartingDateTime", c.startingDateTime)("FelganDrawPackageGroups", c.groups)("FelganDrawPackages", c.packages);
}

static void Describe(Fields& f, FelganDrawPackageConfigType& t) {
  f("ItemPrefab", t.itemPrefab)("PopupPrefab", t.popupPrefab);
}

static void Describe(Fields& f, FelganConsumableTierConfig& t) {
  f("AmountRibbonPrefab", t.amountRibbonPrefab)("DefaultTitle", t.defaultTitle)("Color", t.color)("RandomPrefab",
                                                                                                  t.randomPrefab);
}

void Describe(Fields& f, FelganDrawStoreMappingConfig& c) {
  f("PriceFormat", c.priceFormat);
  f("CoinSpecificStringFormat", c.coinSpecificStringFormat)("CoinRangeStringFormat", c.coinRangeStringFormat);
  f("FelganDrawPackageTypes", c.packageTypes)("FelganConsumableTierMapping", c.consumableTiers);
}

}  // namespace velkor::meta
