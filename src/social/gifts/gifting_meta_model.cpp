/*
 * Decides who can be offered a gift, from lists of restricted ids for each gift, and maps the
 * gifting replies to JSON. Social ids are texts elsewhere but numbers in these lists, so checks
 * and additions both go through `ParseGiftRecipient`, as do the requests that send gifts.
 */
#include "social/gifts/gifting_meta_model.h"

#include "base/containers/collections.h"
#include "base/reflect/fields.h"
#include "social/auth/social_user.h"

#include <charconv>

namespace velkor::social {

// The quoted names are the keys in the JSON and must stay as they are even when a member is
// renamed.
void Describe(Fields& f, GiftingRestriction& r) {
  f("RestrictedExternalPlayerIds", r.restrictedExternalPlayerIds)("RestrictedExternalPlayerIdsByGift",
                                                                  r.restrictedExternalPlayerIdsByGift);
}

void Describe(Fields& f, SendGiftResponse::Recipient& r) { f("State", r.state); }

void Describe(Fields& f, SendGiftResponse& r) {
  f("SessionId", r.sessionId)("GiftConfigId", r.giftConfigId)("Code", r.code)("ExpireDate", r.expireDate)("Recipients",
                                                                                                          r.recipients);
}

void Describe(Fields& f, CollectGiftResponse& r) {
  f("SessionId", r.sessionId)("GiftConfigId", r.giftConfigId)("Code", r.code);
  f("AwardCurrencyType", r.awardCurrencyType)("AmountCollected", r.amountCollected);
}

void Describe(Fields& f, CollectGiftAllResonse& r) { f("Awards", r.awards); }

std::optional<int64_t> ParseGiftRecipient(std::string_view socialId) {
  int64_t id = 0;
  const auto [end, error] = std::from_chars(socialId.begin(), socialId.end(), id);
  // The whole text must be used up: "42" gives 42, but "42a" stops at the "a" and gives nothing.
  // An empty text, a leading space or plus sign, and a number too large for 64 bits give nothing
  // either.
  return error == std::errc() && end == socialId.end() ? std::optional(id) : std::nullopt;
}

// With 42 listed for gift "a", the id "42" is restricted for "a" but not for "b", which has no
// list. The id "x" is restricted for both, since it can't be sent as a recipient.
bool GiftingMetaModel::IsSendGiftRestricted(std::string_view toId, std::string_view giftConfigId) const {
  const std::optional<int64_t> id = ParseGiftRecipient(toId);
  const std::vector<int64_t>* restricted = restriction_.restrictedExternalPlayerIdsByGift.Find(giftConfigId);
  return !id || (restricted && Contains(*restricted, *id));
}

std::vector<SocialUser> GiftingMetaModel::FilterFriendForSendGift(std::vector<SocialUser> friends,
                                                                  std::string_view giftId) const {
  std::erase_if(friends, [&](const SocialUser& user) { return IsSendGiftRestricted(user.userId, giftId); });
  return friends;
}

void GiftingMetaModel::AddSendRestriction(std::string_view giftConfigId, std::string_view toId) {
  // The first restriction for a gift creates its list. An id that isn't a number needs no entry,
  // as it is restricted anyway.
  if (const auto id = ParseGiftRecipient(toId))
    restriction_.restrictedExternalPlayerIdsByGift[giftConfigId].push_back(*id);
}

}  // namespace velkor::social
