#pragma once

#include "games/jackpots/pools/progressives_state_data.h"
#include "network/controllers/api_controller.h"

#include <optional>
#include <string>
#include <vector>

namespace velkor::jackpots {

class ProgressiveApiController : public network::ApiController {
 public:
  INJECT(ProgressiveApiController(network::ApiDependencies& api)) : ApiController(api, api.endPoints.progressives) {}

  /// Empty without ids, and when the request fails: there is no dialog and no retry.
  Task<std::optional<ProgressivesStateData>> CoGetProgressivePoolsState(std::vector<std::string> poolIds);
};

}  // namespace velkor::jackpots
