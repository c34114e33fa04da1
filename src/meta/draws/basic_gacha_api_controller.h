#pragma once

#include "network/controllers/api_controller.h"
#include "network/models/common_response.h"

#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::meta {

/// What a developer forces into the next draw.
struct GachaCheat {
  struct CheatItem {
    std::string type;  // a currency's name, "Collectible" or "Consumable"
    std::optional<std::string> collectibleId = {}, awarderProfileInAppId = {};
  };
  std::vector<CheatItem> cheatedAwards;
};

struct DrawRequest {
  Json ToJson() const;

  std::string costTierId;
  std::optional<GachaCheat> cheat = {};
};

struct BasicGachaDraw {
  std::optional<network::CommonResponseBlock> common;
  std::optional<network::AwardInfo> awardEvent;  // an item for each capsule
};
void Describe(Fields& f, BasicGachaDraw& d);

/// Draws from a capsule machine or buys a pack of boosters. The document "GachaCostTiers" has the prices.
class BasicGachaApiController : public network::ApiController {
 public:
  INJECT(BasicGachaApiController(network::ApiDependencies& api)) : ApiController(api, api.endPoints.gacha) {}

  /// A request with a cheat goes to the cheat path.
  network::ApiCall<BasicGachaDraw> DoDraw(std::string_view gachaId, const DrawRequest& request,
                                          network::CallOptions options = {});
};

/// For `CallOptions::onFailure`: the server has declined the draw, as for lack of funds, and the game can go on.
bool IsRefusal(const network::Transaction& transaction);

/// Filled by the cheat panel. One for the application.
struct GachaCheatData {
  /// A cheat serves one draw, whatever becomes of it.
  std::optional<GachaCheat> Take() { return std::exchange(cheat, std::nullopt); }

  std::optional<GachaCheat> cheat;
};

}  // namespace velkor::meta
