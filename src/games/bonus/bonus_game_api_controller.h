#pragma once

#include "network/controllers/api_controller.h"

#include <optional>
#include <string_view>
#include <vector>

namespace velkor::games {

/// Absent members are left out of the body.
struct BonusGameAdvanceRequest {
  std::optional<int> choiceId = {};
  std::optional<std::vector<int>> choiceIds = {};
  std::optional<std::vector<int>> stageState = std::vector<int>();

  Json ToJson() const;
};

/// The bonus games of the game server. Callers name the record that a reply is read into.
class BonusGameApiController : public network::ApiController {
 public:
  INJECT(BonusGameApiController(network::ApiServices& api)) : ApiController(api, api.endPoints.velkor) {}

  template <class Advance>
  network::ApiCall<Advance> DoAdvance(std::string_view gameId, const BonusGameAdvanceRequest& request) {
    return Send<Advance>(network::Request::Post(GetPath(gameId, "bonus", "BonusGame"), request.ToJson()));
  }
  template <class State>
  network::ApiCall<State> GetState(std::string_view gameId) {
    return Send<State>(network::Request::Get(GetPath(gameId, "bonus", "BonusGame", "state")));
  }
};

}  // namespace velkor::games
