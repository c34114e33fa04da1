#pragma once

#include "base/time/device_clock.h"
#include "meta/punch_cards/pellaq_state.h"
#include "network/controllers/api_controller.h"
#include "network/models/bonuses.h"

#include <string_view>

namespace velkor::meta {

class PellaqApiController : public network::ApiController {
 public:
  /// The status of a claim when today's card was claimed elsewhere.
  static constexpr int kAlreadyClaimed = 409;

  INJECT(PellaqApiController(network::ApiServices& api, const DeviceClock& clock))
      : ApiController(api, api.endPoints.pellaq), clock_(clock) {}

  network::ApiCall<PellaqStateModel> Preview() { return SendWithOffset<PellaqStateModel>("preview"); }
  network::ApiCall<network::PunchCardsInfo> Prepare() { return SendWithOffset<network::PunchCardsInfo>("prepare"); }
  network::ApiCall<PellaqClaimResopnse> Claim() {
    return Send<PellaqClaimResopnse>(
        network::Request::Post(GetPath("claim")),
        {.onFailure = [](const network::Transaction& failed) { return failed.ErrorCode() == kAlreadyClaimed; }});
  }

 private:
  template <class T>
  network::ApiCall<T> SendWithOffset(std::string_view path) {
    return Send<T>([this, path] {
      return network::Request::Post(GetPath(path),
                                    Json::Object({{"utcoffset", ToText(clock_.UtcNow().LocalOffset())}}));
    });
  }

  const DeviceClock& clock_;
};

}  // namespace velkor::meta
