#pragma once

#include "base/containers/ordered_map.h"
#include "base/decimal.h"
#include "base/time/date_time.h"
#include "config/asset_data.h"

#include <optional>
#include <string>
#include <vector>

namespace velkor::meta {

/// A pack of boosters. It is drawn for the first cost tier of `gachaId`, or else bought as `purchasePackageId`.
struct FelganDrawConfig {
  struct BoosterInfo {
    std::string boosterId;
    int boosterAmount = 0;
  };
  struct CoinRewardContent {
    Decimal minAmount, maxAmount;
  };

  std::optional<std::string> title, description, colorTitle;  // or else those of its boosters
  std::string randomBoosterTier;
  std::string gachaId, purchasePackageId;
  std::string felganDrawPackageType;
  std::vector<BoosterInfo> specificBoosters;
  std::optional<CoinRewardContent> coinReward;
};

/// One place in the store, whose package changes from day to day.
struct FelganDrawPackageGroup {
  int minimumLevel = 0;
  std::vector<std::string> felganDrawPackageIds;
};

/// The document "FelganDrawPackages".
struct FelganDrawPackagesConfig {
  DateTime startingDateTime;  // by the device's local clock
  OrderedMap<std::string, FelganDrawPackageGroup> groups;
  OrderedMap<std::string, FelganDrawConfig> packages;
};
void Describe(Fields& f, FelganDrawPackagesConfig& c);

struct FelganDrawPackageConfigType {
  config::AssetData itemPrefab, popupPrefab;
};

struct FelganConsumableTierConfig {
  config::AssetData amountRibbonPrefab;
  std::string color;
  // Of a random booster of this tier.
  std::string defaultTitle;
  config::AssetData randomPrefab;
};

/// The document "FelganDrawStoreMapping": how packages look.
struct FelganDrawStoreMappingConfig {
  std::string priceFormat;
  std::string coinSpecificStringFormat = "{0}", coinRangeStringFormat = "{0}~{1}";
  OrderedMap<std::string, FelganDrawPackageConfigType> packageTypes;
  OrderedMap<std::string, FelganConsumableTierConfig> consumableTiers;
};
void Describe(Fields& f, FelganDrawStoreMappingConfig& c);

}  // namespace velkor::meta
