#pragma once

#include "network/controllers/api_controller.h"
#include "network/models/common_response.h"

#include <optional>
#include <string>

namespace velkor::games {

struct RollRequest {
  int amount = 0;
  network::DeltaCurrencyType currencyType = network::DeltaCurrencyType::Unknown;
  int diceCostTier = 0;
  std::optional<std::string> cheat = {};

  Json ToJson() const;
};

/// The dice game of the game server. Callers name the record that a reply is read into.
class BasicDiceApiController : public network::ApiController {
 public:
  INJECT(BasicDiceApiController(network::ApiDependencies& api)) : ApiController(api, api.endPoints.luckyDice) {}

  template <class Roll>
  network::ApiCall<Roll> DoRoll(const RollRequest& request) {
    return Send<Roll>(Interactive, Result, network::Request::Post(GetPath("roll"), request.ToJson()));
  }
  /// A roll with a cheat.
  template <class Roll>
  network::ApiCall<Roll> DoCustomRoll(const RollRequest& request) {
    return Send<Roll>(Interactive, Result, network::Request::Post(GetPath("cheat"), request.ToJson()));
  }
  template <class State>
  network::ApiCall<State> GetState() {
    return Send<State>(Interactive, NeverEmpty, network::Request::Get(GetPath("state")), {.showsNotice = false});
  }
};

}  // namespace velkor::games
