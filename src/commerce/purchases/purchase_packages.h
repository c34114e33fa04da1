#pragma once

#include "base/containers/ordered_map.h"
#include "commerce/forward.h"
#include "network/models/award_info.h"

#include <optional>
#include <string>
#include <vector>

namespace velkor::commerce {

/// An amount of one currency in a package.
struct PackageAmount {
  Decimal total, base;  // after and before multipliers
};

struct PurchasePackageConsumableAward {
  std::string consumableId;
  int amount = 0;
};

/// What a package gives this player.
struct PurchasePackageAward {
  /// One container, as award dialogs show it.
  network::AwardInfo ToAwardInfo() const;

  std::string pricingPackageId;
  PackageAmount chips, loyalty, premium, premiumSilver, premiumGold;
  std::vector<PurchasePackageConsumableAward> consumables;
};

/// What the server offers this player.
struct PurchasePackages {
  OrderedMap<std::string, PurchasePackageAward> packageAwards;  // by purchase package id
  OrderedMap<std::string, std::string> smartPackages;           // to the purchase package that is chosen for the player
  std::optional<int> levelsDefinitionVersion;
};
void Describe(Fields& f, PurchasePackages& p);

struct CurrencyInfo {
  std::string currency;  // ISO 4217
  Decimal value;
};

/// The document "PurchasePricingPackages".
struct PurchasePricingPackagesConfig {
  struct PurchasePackageInfo {
    std::string productId;  // in the store
    std::vector<CurrencyInfo> nominalValues;
  };
  OrderedMap<std::string, PurchasePackageInfo> packages;  // by pricing package id
};
void Describe(Fields& f, PurchasePricingPackagesConfig& c);

}  // namespace velkor::commerce
