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

  INJECT(PellaqApiController(network::ApiDependencies& api, const DeviceClock& clock))
      : ApiController(api, api.endPoints.pellaq), clock_(clock) {}

  /// The kind says whether the player has asked for it.
  network::ApiCall<PellaqStateModel> Preview(network::CallKind kind) {
    return SendWithOffset<PellaqStateModel>(kind, "preview");
  }
  network::ApiCall<network::PunchCardsInfo> Prepare() {
    return SendWithOffset<network::PunchCardsInfo>(Background, "prepare");
  }
  network::ApiCall<PellaqClaimResopnse> Claim() {
    return Send<PellaqClaimResopnse>(
        Interactive, Result, network::Request::Post(GetPath("claim")),
        {.onFailure = [](const network::Transaction& failed) { return failed.ErrorCode() == kAlreadyClaimed; }});
  }

 private:
  template <class T>
  network::ApiCall<T> SendWithOffset(network::CallKind kind, std::string_view path) {
    return Send<T>(kind, MayBeEmpty, [this, kind, path] {
      const Json body = Json::Object({{"utcoffset", ToText(clock_.UtcNow().LocalOffset())}});
      network::Request request = network::Request::Post(GetPath(path), body);
      if (kind == Background) request.longestWait = kLongestWait;
      return request;
    });
  }

  static constexpr double kLongestWait = 5;  // seconds; later than that, the player is busy with something else

  const DeviceClock& clock_;
};

}  // namespace velkor::meta
