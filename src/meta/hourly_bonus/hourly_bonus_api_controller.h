#pragma once

#include "network/controllers/api_controller.h"
#include "network/models/bonuses.h"

namespace velkor::meta {

class HourlyBonusApiController : public network::ApiController {
 public:
  /// The status of a bonus that isn't ready: it was collected on another device, or the clocks differ.
  static constexpr int kNotReady = 409;

  INJECT(HourlyBonusApiController(network::ApiDependencies& api)) : ApiController(api, api.endPoints.hourlyBonus) {}

  network::ApiCall<network::HourlyBonus> Collect() {
    return Send<network::HourlyBonus>(
        Interactive, Result, network::Request::Post(GetPath("collect")),
        {.onFailure = [](const network::Transaction& failed) { return failed.ErrorCode() == kNotReady; }});
  }
};

}  // namespace velkor::meta
