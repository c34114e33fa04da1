/*
 * Builds the analytics events of booster purchases and sends them to the event tracker. A screen
 * registers the labels and the source of each offer beforehand; the purchase reports then look up
 * the package by its id and merge those labels with its cost tier. All three purchase reports go
 * through DescribeOffer, which decides whether there is anything to send. The saga event stands
 * apart and uses no offer.
 */
#include "meta/boosters/store/felgan_store_group_bi_tracker.h"

#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/i_event_tracker.h"
#include "meta/boosters/store/felgan_draw_packages_meta_model.h"

namespace velkor::meta {

using analytics::AWSBIEventDetails;
namespace BIEventsList = analytics::BIEventsList;

void FelganStoreGroupBITracker::RegisterCurrentFelganStoreBIData(const std::string& packageId,
                                                                 std::optional<FelganStoreBIData> labels,
                                                                 BoosterPurchaseSource source) {
  // Registering a package again replaces both its labels and its source.
  offers_[packageId] = {std::move(labels), source};
}

void FelganStoreGroupBITracker::ReportStartedBoosterPurchase(const std::string& packageId) {
  if (const auto details = DescribeOffer(packageId, true))
    tracker_.LogEvent(BIEventsList::BoosterPurchasedStarted, *details);
}

void FelganStoreGroupBITracker::ReportSuccessBoosterPurchase(const std::string& packageId, const Boosters& boosters) {
  auto details = DescribeOffer(packageId, true);
  if (!details) return;
  details->chipsUp = 0;
  // An empty list leaves the field unset instead of sending an empty value.
  if (!boosters.empty()) details->boosterAwarded = boosters;
  tracker_.LogEvent(BIEventsList::BoosterPurchasedSuccess, *details);
}

void FelganStoreGroupBITracker::ReportFailBoosterPurchase(const std::string& packageId,
                                                          BoosterPurchaseFailReason reason) {
  // Indexed by the value of BoosterPurchaseFailReason, so the order must match the enum:
  // NotEnoughGems is 1 and picks the second text. A new reason needs a text here, or the index
  // runs past the end.
  constexpr std::string_view kErrors[] = {"Internal Data error.", "User doesn't have enough Gems.",
                                          "There is no internet connection currently."};
  // A failed purchase is described without a price, because nothing was spent in the end.
  auto details = DescribeOffer(packageId, false);
  if (!details) return;
  details->errorString = kErrors[static_cast<size_t>(reason)];
  tracker_.LogEvent(BIEventsList::BoosterPurchasedFailed, *details);
}

void FelganStoreGroupBITracker::ReportBoosterInSagaEvent(const std::string& zoneId, const std::string& nodeId,
                                                         const std::string& difficultyId, const Boosters& boosters) {
  AWSBIEventDetails details;
  details.sagaZoneId = zoneId;
  details.sagaNodeId = nodeId;
  details.sagaDifficultyId = difficultyId;
  if (!boosters.empty()) details.boosterAwarded = boosters;
  tracker_.LogEvent(BIEventsList::BoosterInSaga, details);
}

std::optional<AWSBIEventDetails> FelganStoreGroupBITracker::DescribeOffer(const std::string& packageId,
                                                                          bool withPrice) const {
  const auto tier = packages_.GetDrawPackageCostTier(packageId);
  if (!tier && !offers_.contains(packageId)) return std::nullopt;
  // A package with a cost tier that was never registered gets the defaults: no labels, and
  // BoosterStore as its source.
  const Offer offer = offers_.contains(packageId) ? offers_.at(packageId) : Offer();

  AWSBIEventDetails details;
  details.configInAppId = EnumName(offer.source);
  if (offer.labels) {
    details.biDetails = offer.labels->biDetails;
    details.biPurpose = offer.labels->biPurpose;
    details.biPosition = offer.labels->biPosition;
  }
  if (tier) details.awardProfileId = tier->awarderProfile;
  // A tier of 50 Premium sets premiumDown to 50 and leaves the other two fields alone. Like the
  // charge itself, this reads only the first currency, so the tier must have one.
  if (tier && withPrice) {
    using enum network::DeltaCurrencyType;
    const auto [currency, amount] = tier->currencies[0];
    if (currency == Premium) details.premiumDown = amount;
    if (currency == PremiumSilver) details.premiumSilverDown = amount;
    if (currency == PremiumGold) details.premiumGoldDown = amount;
  }
  return details;
}

}  // namespace velkor::meta
