/*
 * Ties the reward models to the server's field names, and picks the banner of a reward from its
 * stock and whether it is featured. The Describe functions list each field under the exact name
 * used in the JSON, and Read goes by them. Restrictions are read one by one, so that a malformed
 * entry costs only itself.
 */
#include "commerce/rewards/reward_models.h"

#include "base/containers/collections.h"
#include "base/log/static_logger.h"
#include "base/reflect/fields.h"
#include "base/reflect/member_forms.h"

namespace velkor::commerce {

// Stock comes before featuring, in the same order as in GetBannerTextKey, so that colour and text
// agree: a featured reward that runs low is red and tells what remains, not blue. Channels run
// from 0 to 1, hence the division by 255.
Color Reward::GetBannerColor() const {
  if (IsSoldOut() || IsLowStock()) return {132 / 255.f, 3 / 255.f, 3 / 255.f, 1};
  return featured ? Color{0, 154 / 255.f, 227 / 255.f, 1} : Color{1, 1, 1, 1};
}

// Sold out is tested before low stock, so a reward that counts as both is shown as sold out. A
// reward that is neither, nor featured, gets the plain quantity text, even when its quantity is
// limited by the day.
std::string_view Reward::GetBannerTextKey() const {
  if (IsSoldOut()) return "META/REWARDS_BANNER_SOLD_OUT";
  if (IsLowStock()) return GetQuantityRemainingText();
  return featured ? "META/REWARDS_BANNER_FEATURED" : "META/REWARDS_BANNER_REMAINING_QUANTITY";
}

// Returns a text key, not the finished text: the number itself isn't filled in here.
std::string_view Reward::GetQuantityRemainingText() const {
  return isQuantityLimitedByDailyLimit ? "META/REWARDS_BANNER_REMAINING_QUANTITY_TODAY"
                                       : "META/REWARDS_BANNER_REMAINING_QUANTITY";
}

bool RewardDetails::IsShowingMoreInfoSectionOfPurchaseDialog() const {
  // One link of this type is enough, wherever it stands in the list. Without links the answer is
  // false.
  return FindBy(links, RewardLinkType::Pre, &RewardLink::type);
}

void Describe(Fields& f, Reward& r) {
  f("BICardSliderIndex", r.biCardSliderIndex)("RewardId", r.rewardId)("LocationGroupId", r.locationGroupId);
  f("LocationGroupImage", r.locationGroupImage)("LocationGroupName", r.locationGroupName)("CategoryId", r.categoryId);
  f("OfferId", r.offerId)("Name", r.name)("NameShort", r.nameShort)("PropertyId", r.propertyId);
  f("ImageThumbUrl", r.imageThumbUrl)("Cost", r.cost)("Featured", r.featured);
  f("IsQuantityLimitedByDailyLimit", r.isQuantityLimitedByDailyLimit)("QuantityRemaining", r.quantityRemaining);
  f("CategoryOrder", r.categoryOrder)("PropertyOrder", r.propertyOrder)("FeaturedOrder", r.featuredOrder);
}

void Describe(Fields& f, AvailableRewards& r) { f("Rewards", r.rewards); }

void Describe(Fields& f, RewardLink& l) {
  f("Type", l.type)("Description", l.description)("Label", l.label)("Url", l.url);
}

void Describe(Fields& f, RewardDetails& d) {
  f("RewardId", d.rewardId)("OfferId", d.offerId)("Name", d.name)("NameShort", d.nameShort)("PartnerId", d.partnerId);
  f("PropertyId", d.propertyId)("ImageThumbUrl", d.imageThumbUrl)("Cost", d.cost)("Featured", d.featured);
  f("IsQuantityLimitedByDailyLimit", d.isQuantityLimitedByDailyLimit)("QuantityRemaining", d.quantityRemaining);
  f("CategoryId", d.categoryId)("Description", d.description)("Details", d.details)("LocationName", d.locationName);
  // Besides the list of links there is a single one, spread over three fields.
  // IsShowingMoreInfoSectionOfPurchaseDialog looks at the list alone.
  f("OutletName", d.outletName)("Links", d.links)("LinkUrl", d.linkUrl)("LinkLabel", d.linkLabel);
  f("LinkDescription", d.linkDescription)("RedemptionEndDate", d.redemptionEndDate);
  f("RedemptionInstructionsSummary", d.redemptionInstructionsSummary);
  f("TermsAndConditionsExtended", d.termsAndConditionsExtended)("DurationDays", d.durationDays);
  f("NonRefundable", d.nonRefundable)("PlayerLimit", d.playerLimit)("UnlockLevel", d.unlockLevel);
}

void Describe(Fields& f, RewardGroupings::Category& c) {
  f("Id", c.id)("Name", c.name)("ImageThumbUrl", c.imageThumbUrl);
}

// The id goes by "LocationGroupId" here, as it does in a Reward, while categories and properties
// call theirs plain "Id".
void Describe(Fields& f, RewardGroupings::Location& l) {
  f("LocationGroupId", l.locationGroupId)("DisplayOrder", l.displayOrder)("Image", l.image)("Name", l.name);
}

void Describe(Fields& f, RewardGroupings::Property& p) {
  f("Id", p.id)("Name", p.name)("ImageThumbUrl", p.imageThumbUrl)("LogoUrl", p.logoUrl)("Url", p.url);
  f("PhoneNumer", p.phoneNumber);  // as the server spells it
  f("StreetAddress", p.streetAddress)("City", p.city)("State", p.state)("ZipCode", p.zipCode);
}

void Describe(Fields& f, RewardGroupings& g) {
  f("Categories", g.categories)("LocationGroups", g.locationGroups)("Properties", g.properties);
}

void Describe(Fields& f, RewardRestriction& r) {
  f("PartnerId", r.partnerId, AsRounded)("PartnerName", r.partnerName);
  f("CooldownDurationDays", r.cooldownDurationDays, AsRounded)("SlotTotalCount", r.slotTotalCount, AsRounded);
  f("SlotOccupiedCount", r.slotOccupiedCount, AsRounded)("SlotCooldownCount", r.slotCooldownCount, AsRounded);
}

// Keeps the entries that can be read, in their order. If the second of three is malformed, the
// result holds the first and the third, so its positions needn't match those in the list.
std::vector<RewardRestriction> ReadRewardRestrictions(const Json& list) {
  std::vector<RewardRestriction> restrictions;
  for (const Json& item : list.Items()) {
    try {
      // The try block is inside the loop for this reason: around the loop, one bad entry would
      // lose all that follow it. Errors other than JsonError still reach the caller.
      restrictions.push_back(Read<RewardRestriction>(item));
    } catch (const JsonError& error) {
      // Logs the whole list next to the bad entry, once for each bad entry.
      QvLog::LogError("Error parsing JSON list item in server repsponse: exception[{}] invalidItem[{}] parsedJson[{}]",
                      error.what(), item.ToText(), list.ToText());
    }
  }
  return restrictions;
}

void Describe(Fields& f, PurchasedReward& r) {
  f("OfferId", r.offerId)("TransactionId", r.transactionId)("CategoryId", r.categoryId)("PropertyId", r.propertyId);
  f("Name", r.name)("NameShort", r.nameShort)("Description", r.description)("Cost", r.cost)("Expires", r.expires);
  f("ImageThumbUrl", r.imageThumbUrl)("Links", r.links)("LocationName", r.locationName)("OutletName", r.outletName);
  f("Status", r.status)("RedemptionCode", r.redemptionCode)("RedemptionHours", r.redemptionHours);
  f("RedemptionInstructionsExtended", r.redemptionInstructionsExtended)("RedemptionPhone", r.redemptionPhone);
  f("RefundPolicy", r.refundPolicy)("TermsAndConditionsExtended", r.termsAndConditionsExtended);
}

// The member is called rewards here, in AvailableRewards and in WalletRewards, but each has its
// own name in the JSON, so the three aren't interchangeable.
void Describe(Fields& f, PurchasedRewards& r) {
  f("PurchasedRewards", r.rewards)("RewardErrorCode", r.rewardErrorCode);
}

void Describe(Fields& f, WalletRewards& r) { f("WalletRewards", r.rewards); }

// Holds the buyer's name and email, which matters wherever this request is written out as text.
void Describe(Fields& f, RewardPurchaseRequest& r) {
  f("Email", r.email)("FirstName", r.firstName)("LastName", r.lastName)("OfferId", r.offerId)("IsoCode", r.isoCode);
}

}  // namespace velkor::commerce
