#pragma once

#include "base/containers/ordered_map.h"
#include "base/decimal.h"
#include "meta/forward.h"
#include "network/controllers/api_controller.h"
#include "social/auth/social_user.h"

#include <optional>
#include <string>
#include <vector>

namespace velkor::meta {

struct NodeLeaderboardItem {
  social::SocialUser user;
  Decimal highScore;
  bool isSelf = false;
};
using NodeLeaderboards = OrderedMap<std::string, std::vector<NodeLeaderboardItem>>;  // by node id

struct ZoneLeaderboardItem {
  social::SocialUser user;
  int numCompletedNodes = 0;  // also the position, in the zone's list, of the node that they have reached
  bool isSelf = false;
};

struct PlayerSagaProfile {
  std::string name, firstName, lastName;
  int level = 0;
  OrderedMap<std::string, int> numCompletedDifficulties;
};

/// Asks the server's saga area about other players, and the sign-in partner who they are. In a list friends come first,
/// and people whom the partner doesn't know are left out. A result is empty when the request failed.
class SagaFriendsApiController : public network::ApiController {
 public:
  INJECT(SagaFriendsApiController(network::ApiDependencies& api, social::ISocialSdkController& social,
                                  Named<Logger, "SAGA"> log));

  Task<std::optional<NodeLeaderboards>> CoGetFriendsWithNodeCompleted(std::string zoneId);
  Task<std::optional<std::vector<ZoneLeaderboardItem>>> CoGetFriendsWithZoneUncompleted(std::string zoneId);
  Task<std::optional<PlayerSagaProfile>> CoGetPlayerSagaProfile(std::string externalPlayerId);

 private:
  using Users = std::vector<social::SocialUser>;

  template <class Response>
  Task<std::optional<Response>> CoGetLeaderboard(std::string path, Users& friends);

  social::ISocialSdkController& social_;
  Logger& log_;
};

}  // namespace velkor::meta
