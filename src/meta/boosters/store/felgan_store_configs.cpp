/*
 * Binds the two store documents to their structs, key by key, and attaches rules to the values.
 * DefinesForAll marks the keys of a map as names of a kind, and Names marks a field that refers to
 * such a name, so the tags have to be spelled alike on both sides. The static overloads describe
 * the nested records, while the two others are declared in the header for loading whole documents.
 */
#include "meta/boosters/store/felgan_store_configs.h"

#include "base/reflect/field_rules.h"

namespace velkor::meta {

static void Describe(Fields& f, FelganDrawConfig::BoosterInfo& b) {
  f("BoosterId", b.boosterId, Names<"consumable">)("BoosterAmount", b.boosterAmount, Positive);
}

static void Describe(Fields& f, FelganDrawConfig::CoinRewardContent& c) {
  f("MinAmount", c.minAmount, NotNegative)("MaxAmount", c.maxAmount, NotNegative);
}

static void Describe(Fields& f, FelganDrawConfig& c) {
  f("Title", c.title)("Description", c.description)("ColorTitle", c.colorTitle);
  // The tier and the package type below refer to keys of the mapping document, so the two
  // documents have to change together.
  f("RandomBoosterTier", c.randomBoosterTier, Names<"consumable tier">)("GachaId", c.gachaId, Names<"draw">);
  f("PurchasePackageId", c.purchasePackageId, Names<"purchase package">);
  f("FelganDrawPackageType", c.felganDrawPackageType, Names<"draw package type">);
  f("SpecificBoosters", c.specificBoosters)("CoinReward", c.coinReward);
}

static void Describe(Fields& f, FelganDrawPackageGroup& g) {
  f("MinimumLevel", g.minimumLevel, Positive);
  // The order matters: the day's index counts through this list and starts over at its end.
  f("FelganDrawPackageIds", g.felganDrawPackageIds, Names<"draw package">);
}

void Describe(Fields& f, FelganDrawPackagesConfig& c) {
  f("StartingDateTime", c.startingDateTime);
  f("FelganDrawPackageGroups", c.groups, DefinesForAll<"draw package group">);
  f("FelganDrawPackages", c.packages, DefinesForAll<"draw package">);
}

static void Describe(Fields& f, FelganDrawPackageConfigType& t) {
  f("ItemPrefab", t.itemPrefab)("PopupPrefab", t.popupPrefab);
}

static void Describe(Fields& f, FelganConsumableTierConfig& t) {
  // The ribbon goes with named boosters, while the default title and the random prefab serve a
  // package's random one. The color serves both.
  f("AmountRibbonPrefab", t.amountRibbonPrefab)("DefaultTitle", t.defaultTitle)("Color", t.color)("RandomPrefab",
                                                                                                  t.randomPrefab);
}

void Describe(Fields& f, FelganDrawStoreMappingConfig& c) {
  f("PriceFormat", c.priceFormat);
  f("CoinSpecificStringFormat", c.coinSpecificStringFormat)("CoinRangeStringFormat", c.coinRangeStringFormat);
  f("FelganDrawPackageTypes", c.packageTypes, DefinesForAll<"draw package type">);
  f("FelganConsumableTierMapping", c.consumableTiers, DefinesForAll<"consumable tier">);
}

}  // namespace velkor::meta
