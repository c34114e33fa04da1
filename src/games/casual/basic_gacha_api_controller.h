#pragma once

#include "network/controllers/api_controller.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::games {

/// An award that a cheat forces.
struct CheatedAward {
  std::optional<std::string> type = {}, collectibleId = {}, awarderProfileInAppId = {};
};

/// Absent members are left out of the body.
struct DrawRequest {
  std::optional<std::string> costTierId = {};
  std::optional<std::vector<CheatedAward>> cheatedAwards = {};

  Json ToJson() const;
};

/// The capsule draws of the game server. Callers name the record that a reply is read into.
class BasicGachaApiController : public network::ApiController {
 public:
  INJECT(BasicGachaApiController(network::ApiServices& api)) : ApiController(api, api.endPoints.gacha) {}

  template <class Draw>
  network::ApiCall<Draw> DoDraw(std::string_view gachaId, const DrawRequest& request) {
    return Send<Draw>(network::Request::Post(GetPath(gachaId, "draw"), request.ToJson()));
  }
  /// A draw with cheated awards.
  template <class Draw>
  network::ApiCall<Draw> DoCustomDraw(std::string_view gachaId, const DrawRequest& request) {
    return Send<Draw>(network::Request::Post(GetPath(gachaId, "cheat"), request.ToJson()));
  }
};

}  // namespace velkor::games
