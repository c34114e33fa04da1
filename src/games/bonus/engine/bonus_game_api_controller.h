#pragma once

#include "games/bonus/engine/basic_bonus_game_state.h"
#include "network/controllers/api_controller.h"

#include <optional>
#include <string_view>
#include <vector>

namespace velkor::bonus {

/// Absent members are sent as null.
struct BonusGameAdvanceRequest {
  std::optional<int> choiceId = {};  // without one, the game is closed
  std::optional<std::vector<int>> choiceIds = {};
  std::optional<std::vector<int>> stageState = std::vector<int>();

  Json ToJson() const;
};

/// The bonus games of the game server. A reply with an unusable state is a fatal failure.
class BonusGameApiController : public network::ApiController {
 public:
  INJECT(BonusGameApiController(network::ApiDependencies& api)) : ApiController(api, api.endPoints.velkor) {}

  network::ApiCall<BasicBonusGameAdvance> DoAdvance(std::string_view gameId, const BonusGameAdvanceRequest& request);
  network::ApiCall<BasicBonusGameState> GetState(std::string_view gameId);
};

}  // namespace velkor::bonus
