/*
 * Fills the purchase and reward fields of an event's details. AddPurchaseInfo and AddRewardInfo
 * overwrite their fields, whereas AddSmartPurchasePackage and AddBoosterPair append one entry per
 * call to a list that the first call creates. Prices go in as JSON objects with the currency under
 * "c" and the value under "v".
 */
#include "analytics/events/purchase_details.h"

#include "base/reflect/fields.h"

#include <utility>

namespace velkor::analytics {

static bool IsPartnerStore(StoreType store) {
  return store == StoreType::Tevash || store == StoreType::BraskApple || store == StoreType::BraskGooglePlay ||
         store == StoreType::BraskFacebook;
}

void AddPurchaseInfo(AWSBIEventDetails& details, const StoreProduct* product, const PackageAward* award,
                     const PackagePrice& price, StoreType store) {
  const Json shownPrice = Json::Object({{"c", price.currency}, {"v", price.amount}});
  // For a partner store the price comes from `price`, not from the product, yet a product must
  // still be given: without one this field stays as it was.
  if (product) {
    details.inAppPurchaseServiceProvidedData =
        IsPartnerStore(store) ? shownPrice : Json::Object({{"c", product->currency}, {"v", WithPoint(product->price)}});
  }
  if (!award) return;
  // Starts from a copy of the price, so that the award's amounts stand beside "c" and "v". Without
  // boosters "bst1" is null, not an empty list.
  Json data = shownPrice;
  data.Set("lp", WithPoint(award->loyalty))
      .Set("cp", WithPoint(award->chips))
      .Set("tp", WithPoint(award->premium))
      .Set("tsp", WithPoint(award->premiumSilver))
      .Set("tgp", WithPoint(award->premiumGold))
      .Set("bst1", award->boosters.empty() ? Json(nullptr) : Write(award->boosters));
  details.inAppPurchaseConfigProvidedData = std::move(data);
}

void AddSmartPurchasePackage(AWSBIEventDetails& details, std::string smartPackageId, std::string purchasePackageId,
                             const Decimal& chips, const std::optional<Decimal>& dollars) {
  if (!details.smartPackages) details.smartPackages.emplace();
  // An unknown dollar price goes in as the text "?", so that "v" is there either way.
  details.smartPackages->push_back(
      {std::move(smartPackageId), std::move(purchasePackageId),
       Json::Object({{"c", "USD"}, {"v", dollars ? WithPoint(*dollars) : Json("?")}, {"cp", WithPoint(chips)}})});
}

void AddBoosterPair(AWSBIEventDetails& details, std::string boosterId, std::string amount) {
  if (!details.boosterAwarded) details.boosterAwarded.emplace();
  details.boosterAwarded->push_back({std::move(boosterId), std::move(amount)});
}

void AddRewardInfo(AWSBIEventDetails& details, const RewardsViewAWSBIEventDetails& reward) {
  details.lobbyName = reward.lobbyName;
  details.lobbyCardPageNumber = reward.lobbyCardPageNumber;
  details.lobbyCardPosition = reward.lobbyCardPosition;
  details.rewardsSortGroup = reward.rewardsSortGroup;
  details.rewardsSortGroupChild = reward.rewardsSortGroupChild;
  details.loyaltyCost = reward.cost;
  details.rewardOfferId = reward.offerId;
}

}  // namespace velkor::analytics
