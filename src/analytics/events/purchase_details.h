#pragma once

#include "analytics/events/bi_event_details.h"
#include "framework/app_config.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::analytics {

/// What a purchase package brings, after all multipliers.
struct PackageAward {
  Decimal chips = {}, loyalty = {}, premium = {}, premiumSilver = {}, premiumGold = {};
  std::vector<BoosterPair> boosters = {};
};

/// What the device's store says about a product.
struct StoreProduct {
  std::string currency;  // ISO 4217
  Decimal price;
};

/// The price as the game knows it, which is all that partners' stores have.
struct PackagePrice {
  std::string_view currency, amount;
};

/// Either may be null.
void AddPurchaseInfo(AWSBIEventDetails& details, const StoreProduct* product, const PackageAward* award,
                     const PackagePrice& price, StoreType store);

/// Adds one of the packages that the player sees. Its nominal price may be unknown.
void AddSmartPurchasePackage(AWSBIEventDetails& details, std::string smartPackageId, std::string purchasePackageId,
                             const Decimal& chips, const std::optional<Decimal>& dollars);

/// Adds one of the boosters that were awarded.
void AddBoosterPair(AWSBIEventDetails& details, std::string boosterId, std::string amount);

/// A loyalty reward, and where in the catalogue the player found it.
struct RewardsViewAWSBIEventDetails {
  AWSBIEventDetails::Integer lobbyName, lobbyCardPageNumber, lobbyCardPosition;
  AWSBIEventDetails::Text rewardsSortGroup, rewardsSortGroupChild;
  AWSBIEventDetails::Amount cost;
  AWSBIEventDetails::Integer offerId;
};
void AddRewardInfo(AWSBIEventDetails& details, const RewardsViewAWSBIEventDetails& reward);

}  // namespace velkor::analytics
