#pragma once

#include "base/containers/ordered_map.h"
#include "base/decimal.h"
#include "base/time/date_time.h"
#include "social/forward.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::social {

/// The friends who may not get a gift again yet.
struct GiftingRestriction {
  std::vector<int64_t> restrictedExternalPlayerIds;  // accepted only
  OrderedMap<std::string, std::vector<int64_t>> restrictedExternalPlayerIdsByGift;
};
void Describe(Fields& f, GiftingRestriction& r);

struct SendGiftResponse {
  struct Recipient {
    std::string state;
  };

  std::string sessionId, giftConfigId;
  std::string code;  // "Added" on success
  DateTime expireDate;
  OrderedMap<std::string, Recipient> recipients;
};
void Describe(Fields& f, SendGiftResponse& r);

struct CollectGiftResponse {
  std::string sessionId, giftConfigId;
  std::string code;  // "Collected", "AlreadyCollected", "Expired", "InvalidRecipient", "GiftNotValid" or "GiftNotFound"
  std::string awardCurrencyType;  // "Credits", "Premium", "PremiumSilver" or "PremiumGold"
  Decimal amountCollected;
};
void Describe(Fields& f, CollectGiftResponse& r);

struct CollectGiftAllResonse {
  OrderedMap<std::string, Decimal> awards;  // by currency
};
void Describe(Fields& f, CollectGiftAllResonse& r);

/// A social id as the gifting calls write it; empty when it isn't a whole number.
std::optional<int64_t> ParseGiftRecipient(std::string_view socialId);

/// Who may get which gift: what the server has said, and what was sent since. Nobody whose id isn't a number may.
class GiftingMetaModel {
 public:
  void SetGiftingRestriction(GiftingRestriction restriction) { restriction_ = std::move(restriction); }
  bool IsSendGiftRestricted(std::string_view toId, std::string_view giftConfigId) const;
  std::vector<SocialUser> FilterFriendForSendGift(std::vector<SocialUser> friends, std::string_view giftId) const;
  void AddSendRestriction(std::string_view giftConfigId, std::string_view toId);
  void ClearAllRestriction() { restriction_ = {}; }

 private:
  GiftingRestriction restriction_;
};

}  // namespace velkor::social
