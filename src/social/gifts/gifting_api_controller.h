#pragma once

#include "network/controllers/api_controller.h"
#include "social/forward.h"
#include "social/gifts/gifting_meta_model.h"

#include <string>
#include <string_view>
#include <vector>

namespace velkor::social {

/// A gift is named by its id and by the session in which it was sent.
class GiftingApiController : public network::ApiController {
 public:
  INJECT(GiftingApiController(network::ApiDependencies& api, GiftingMetaModel& model))
      : ApiController(api, api.endPoints.gifts), model_(model) {}

  /// The model has them before the caller goes on.
  network::ApiCall<GiftingRestriction> GetGiftRestrictions();
  /// Recipients whose ids aren't numbers are left out. The kind says whether the player has asked for it; the caller
  /// then tells about a failure.
  network::ApiCall<SendGiftResponse> SendGift(network::CallKind kind, std::string_view sessionId,
                                              std::string_view giftId, const std::vector<std::string>& recipients);
  network::ApiCall<CollectGiftResponse> CollectGift(std::string_view sessionId, std::string_view giftId);
  network::ApiCall<CollectGiftAllResonse> CollectGiftAll(
      const OrderedMap<std::string, std::vector<std::string>>& sessionsByGift);
  /// For developers.
  network::ApiCall<> ClearServerSendHistory();

 private:
  GiftingMetaModel& model_;
};

}  // namespace velkor::social
