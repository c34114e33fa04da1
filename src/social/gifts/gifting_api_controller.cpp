/*
 * Builds the requests for sending and collecting gifts and for the limits on sending. Fetching the
 * limits and clearing the history also update the model, in the callback that handles the reply.
 * Sending and collecting leave it alone, so a gift just sent is barred in the model only after
 * `AddSendRestriction`.
 */
#include "social/gifts/gifting_api_controller.h"

namespace velkor::social {

using network::ApiCall;
using network::ApiCallbackResult;
using network::Request;

ApiCall<GiftingRestriction> GiftingApiController::GetGiftRestrictions() {
  return Send<GiftingRestriction>(Background, MayBeEmpty, Request::Get(GetPath("restrictions")), {},
                                  [this](GiftingRestriction& restriction) {
                                    // Replaces all that the model held, including what
                                    // `AddSendRestriction` has added since the last fetch.
                                    model_.SetGiftingRestriction(restriction);
                                    return ApiCallbackResult::Ok;
                                  });
}

ApiCall<SendGiftResponse> GiftingApiController::SendGift(network::CallKind kind, std::string_view sessionId,
                                                         std::string_view giftId,
                                                         const std::vector<std::string>& recipients) {
  Json ids = Json::Array();
  for (const std::string& recipient : recipients) {
    // Recipients "12", "abc" and "7" are sent as [12, 7]. If none can be parsed, the request still
    // goes out with an empty array.
    if (const auto id = ParseGiftRecipient(recipient)) ids.Append(*id);
  }
  return Send<SendGiftResponse>(
      kind, Result, Request::Put(GetPath(sessionId, giftId), Json::Object({{"Recipients", std::move(ids)}})),
      {.showsNotice = false});
}

ApiCall<CollectGiftResponse> GiftingApiController::CollectGift(std::string_view sessionId, std::string_view giftId) {
  return Send<CollectGiftResponse>(Interactive, Result, Request::Post(GetPath(sessionId, giftId)));
}

ApiCall<CollectGiftAllResonse> GiftingApiController::CollectGiftAll(
    const OrderedMap<std::string, std::vector<std::string>>& sessionsByGift) {
  // The map goes out as it is, with the gift's id as the key and its sessions as the value.
  return Send<CollectGiftAllResonse>(Interactive, Result,
                                     Request::Post(GetPath(), Json::Object({{"Gifts", Write(sessionsByGift)}})));
}

ApiCall<> GiftingApiController::ClearServerSendHistory() {
  return Send(Interactive, Request::Post(GetPath("cheats", "reset")), {}, [this](std::monostate&) {
    // Done when the reply is handled, not when the request is sent, so the restrictions hold until
    // then.
    model_.ClearAllRestriction();
    return ApiCallbackResult::Ok;
  });
}

}  // namespace velkor::social
