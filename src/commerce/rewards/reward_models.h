#pragma once

#include "base/color.h"
#include "base/decimal.h"
#include "base/reflect/enum_names.h"
#include "base/time/date_time.h"
#include "commerce/forward.h"

#include <chrono>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::commerce {

/// An entry of the catalogue of what loyalty points buy.
struct Reward {
  bool IsSoldOut() const { return quantityRemaining && *quantityRemaining <= 0; }
  bool IsLowStock() const { return quantityRemaining && *quantityRemaining >= 1 && *quantityRemaining <= 10; }
  bool ShouldCheckFeatured() const { return featured && featuredOrder; }
  bool IsShowingBanner() const { return IsSoldOut() || IsLowStock() || featured; }
  Color GetBannerColor() const;
  /// Both are text keys, which take the quantity.
  std::string_view GetBannerTextKey() const;
  std::string_view GetQuantityRemainingText() const;

  int biCardSliderIndex = 0;  // its place on the screen
  int64_t rewardId = 0, offerId = 0, categoryId = 0, propertyId = 0;
  std::string locationGroupId, locationGroupImage, locationGroupName;
  std::string name, nameShort, imageThumbUrl;
  int cost = 0;
  bool featured = false, isQuantityLimitedByDailyLimit = false;
  std::optional<int64_t> quantityRemaining;  // empty when it is unlimited
  int categoryOrder = 0, propertyOrder = 0;
  std::optional<int> featuredOrder;
};

struct AvailableRewards {
  std::vector<Reward> rewards;
};
void Describe(Fields& f, AvailableRewards& r);

enum class RewardLinkType : int32_t { Pre, Post };  // before and after the purchase
ENUM_NAMES(RewardLinkType, Pre, Post)

struct RewardLink {
  RewardLinkType type = RewardLinkType::Pre;
  std::string description, label, url;
};

/// All that the purchase dialog shows of a reward.
struct RewardDetails {
  /// Whether it ends before the days have passed for which it could be used.
  bool ShouldUseRedemptionDeadline(DateTime now) const {
    return redemptionEndDate < now + std::chrono::days(durationDays);
  }
  bool HasPlayerPurchaseLimitations() const { return playerLimit > 0; }
  /// A text key, which takes the limit.
  std::string_view GetPlayerPurchaseLimitationsText() const { return "DIALOG_REWARD_DETAILS_PLAYER_LIMIT"; }
  bool IsShowingMoreInfoSectionOfPurchaseDialog() const;

  int rewardId = 0, offerId = 0, partnerId = 0, propertyId = 0, categoryId = 0;
  std::string name, nameShort, imageThumbUrl;
  std::string partnerName, propertyName;  // not in the reply: `RewardsManager` looks them up
  Decimal cost;
  bool featured = false;
  int isQuantityLimitedByDailyLimit = 0;
  std::optional<int> quantityRemaining;
  std::string description, details, locationName, outletName;
  std::vector<RewardLink> links;
  std::string linkUrl, linkLabel, linkDescription;
  DateTime redemptionEndDate;
  std::string redemptionInstructionsSummary, termsAndConditionsExtended;
  int durationDays = 0;
  bool nonRefundable = false;
  int playerLimit = 0;
  std::optional<int> unlockLevel;
};
void Describe(Fields& f, RewardDetails& d);

/// How the catalogue is organised.
struct RewardGroupings {
  struct Category {
    int id = 0;
    std::string name, imageThumbUrl;
  };
  struct Location {
    std::string locationGroupId;
    int displayOrder = 0;
    std::string image, name;
  };
  /// A venue.
  struct Property {
    int id = 0;
    std::string name, imageThumbUrl, logoUrl, url, phoneNumber, streetAddress, city, state, zipCode;
  };

  std::vector<Category> categories;
  std::vector<Location> locationGroups;
  std::vector<Property> properties;
};
void Describe(Fields& f, RewardGroupings& g);

/// How many rewards of one partner a player may hold.
struct RewardRestriction {
  bool IsRewardSlotAvaliable() const {
    return slotTotalCount == -1 || slotTotalCount - slotCooldownCount - slotOccupiedCount > 0;
  }
  /// A text key, which takes the total, the partner and the days; empty without a limit.
  std::string_view GetPartnerPurchaseLimitationText() const {
    return slotTotalCount < 1 ? "" : "DIALOG_REWARD_DETAILS_PARTNER_LIMIT";
  }
  /// A text key, which takes the partner and the days.
  std::string_view GetPartnerRestrictionWarningText() const { return "DIALOG_REWARD_RESTRICTION"; }

  int partnerId = 0;
  std::string partnerName;
  int cooldownDurationDays = 0;
  int slotTotalCount = 0;  // -1 for any number
  int slotOccupiedCount = 0, slotCooldownCount = 0;
};
void Describe(Fields& f, RewardRestriction& r);
/// Items that can't be read are logged and left out.
std::vector<RewardRestriction> ReadRewardRestrictions(const Json& list);

/// A reward in the player's wallet.
struct PurchasedReward {
  bool IsRedemptionPending() const { return status == 601 || status == 1500; }
  bool IsRedeemed() const { return status == 602 || status == 603 || status == 1600; }
  bool IsExpired() const { return status == 604 || status == 2000; }
  bool IsRefunded() const { return status == 605 || status == 1900; }
  bool IsCanceled() const { return status == 606 || status == 1800; }

  int64_t offerId = 0, transactionId = 0, categoryId = 0, propertyId = 0;
  std::string name, nameShort, description;
  int cost = 0;
  DateTime expires;
  std::string imageThumbUrl;
  std::vector<RewardLink> links;
  std::string locationName, outletName;
  int64_t status = 0;
  std::string redemptionCode, redemptionHours, redemptionInstructionsExtended, redemptionPhone;
  std::string refundPolicy, termsAndConditionsExtended;
};

struct PurchasedRewards {
  std::vector<PurchasedReward> rewards;
  std::optional<int> rewardErrorCode;  // absent or 0 on success
};
void Describe(Fields& f, PurchasedRewards& r);

struct WalletRewards {
  std::vector<PurchasedReward> rewards;
};
void Describe(Fields& f, WalletRewards& r);

struct RewardPurchaseRequest {
  std::optional<std::string> email, firstName, lastName;
  int64_t offerId = 0;
  std::string isoCode = {};
};
void Describe(Fields& f, RewardPurchaseRequest& r);

}  // namespace velkor::commerce
