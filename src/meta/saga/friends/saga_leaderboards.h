#pragma once

#include "base/async/subscription.h"
#include "framework/expirable_cache.h"
#include "meta/forward.h"
#include "meta/saga/friends/saga_friends_api_controller.h"
#include "meta/saga/model/saga_node.h"

#include <optional>
#include <string>
#include <vector>

namespace velkor::meta {

/// How the player's friends do in the saga. Replies are kept for an hour, but lists only until the map or a dialog with
/// one opens; the player's own row is always current. A list is empty when the player isn't signed in or the map's
/// document excludes it. When a request fails, friends stay as they last were.
class SagaLeaderboards {
 public:
  INJECT(SagaLeaderboards(SagaFriendsApiController& api, const SagaMapMetaModel& journey, const SagaMetaModel& progress,
                          social::ISocialSdkController& social, const ServerTime& time, EventManager& events));

  /// From now on the lists are asked for anew: friends play on.
  void Refresh();
  /// Those who have completed the node, the best score first.
  Task<std::vector<NodeLeaderboardItem>> CoGetNodeLeaderboard(SagaNode location);
  /// Those who are playing the zone, the furthest first.
  Task<std::vector<ZoneLeaderboardItem>> CoGetZoneLeaderboard(std::string zoneId);
  /// Empty when it can't be loaded.
  Task<std::optional<PlayerSagaProfile>> CoRequestProfile(std::string externalPlayerId);

 private:
  const social::SocialUser* Player() const;

  SagaFriendsApiController& api_;
  const SagaMapMetaModel& journey_;
  const SagaMetaModel& progress_;
  social::ISocialSdkController& social_;
  ExpirableCache<std::string, NodeLeaderboards> nodes_;  // by zone id
  ExpirableCache<std::string, std::vector<ZoneLeaderboardItem>> zones_;
  ExpirableCache<std::string, PlayerSagaProfile> profiles_;
  Subscription reset_;
};

}  // namespace velkor::meta
