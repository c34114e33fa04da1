/*
 * Answers leaderboard and profile requests through caches, and adds the player's own row from
 * local progress, which may be newer than the server's. A list is taken from its cache, gets the
 * own row at its front and is then sorted. The own row is thus worked out anew on each call,
 * however old the cached rows are. `Refresh` expires the two leaderboard caches but leaves the
 * profiles, while a reset of the saga state clears all three.
 */
#include "meta/saga/friends/saga_leaderboards.h"

#include "base/containers/collections.h"
#include "base/containers/stable_sort.h"
#include "framework/event_manager.h"
#include "meta/saga/model/saga_map_meta_model.h"
#include "meta/saga/model/saga_meta_model.h"
#include "social/auth/social_sdk_controller.h"

namespace velkor::meta {

namespace {

// Removes the server's row for the player first, so that the player isn't listed twice. Since the
// sort afterwards is stable, the place at the front puts the player ahead of others with an equal
// value.
template <class Item>
void PutOwnRow(std::vector<Item>& items, Item own) {
  std::erase_if(items, [&](const Item& item) { return item.user.userId == own.user.userId; });
  items.insert(items.begin(), std::move(own));
}

}  // namespace

SagaLeaderboards::SagaLeaderboards(SagaFriendsApiController& api, const SagaMapMetaModel& journey,
                                   const SagaMetaModel& progress, social::ISocialSdkController& social,
                                   const ServerTime& time, EventManager& events)
    : api_(api), journey_(journey), progress_(progress), social_(social), nodes_(time), zones_(time), profiles_(time) {
  reset_ = events.resetSagaStateSignal.AddListener([this] {
    nodes_.Clear();
    zones_.Clear();
    profiles_.Clear();
  });
}

void SagaLeaderboards::Refresh() {
  nodes_.Expire();
  zones_.Expire();
}

// Null while logged out. Callers ask again after each wait, because the login may have changed
// meanwhile.
const social::SocialUser* SagaLeaderboards::Player() const {
  return social_.IsLoggedIntoSdk() ? social_.GetPlayerProfile() : nullptr;
}

Task<std::vector<NodeLeaderboardItem>> SagaLeaderboards::CoGetNodeLeaderboard(SagaNode location) {
  std::vector<NodeLeaderboardItem> items;
  if (!Player() || !journey_.Map().IsLeaderboardEnabled(location)) co_return items;
  // Cached by zone, since one reply holds the boards of all its nodes.
  const auto boards = co_await nodes_.CoGet(location.zoneId, api_.CoGetFriendsWithNodeCompleted(location.zoneId));
  // A failed request or a node without rows leaves the list empty, and the own row can still be
  // added.
  if (const auto* rows = boards ? boards->Find(location.nodeId) : nullptr) items = *rows;

  const SagaZoneNodeState own = progress_.GetZoneNodeState(location.nodeId);
  // A player who hasn't completed any difficulty of this node gets no row.
  if (Player() && !own.completedDifficulties.IsEmpty()) PutOwnRow(items, {*Player(), own.highScore, true});
  // The negated score sorts from high to low: 900 comes before 500.
  StableSortBy(items, [](const NodeLeaderboardItem& item) { return -item.highScore; });
  co_return items;
}

Task<std::vector<ZoneLeaderboardItem>> SagaLeaderboards::CoGetZoneLeaderboard(std::string zoneId) {
  std::vector<ZoneLeaderboardItem> items;
  const SagaMap& map = journey_.Map();
  const SagaMapZoneConfig* zone = map.FindZone(zoneId);
  if (!Player() || !zone || zone->nodes.empty() || Contains(map.Config().zoneLeaderboardBlacklist, zoneId))
    co_return items;
  if (auto rows = co_await zones_.CoGet(zoneId, api_.CoGetFriendsWithZoneUncompleted(zoneId))) items = *std::move(rows);

  // The own row appears only in the zone of the player's current target. The target's index serves
  // as the count of completed nodes, so a target at index 3 gives 3.
  if (const SagaNode target = journey_.TargetLocation(); Player() && target.zoneId == zoneId)
    PutOwnRow(items, {*Player(), map.IndexInZone(target), true});
  StableSortBy(items, [](const ZoneLeaderboardItem& item) { return -item.numCompletedNodes; });
  co_return items;
}

Task<std::optional<PlayerSagaProfile>> SagaLeaderboards::CoRequestProfile(std::string externalPlayerId) {
  co_return co_await profiles_.CoGet(externalPlayerId, api_.CoGetPlayerSagaProfile(externalPlayerId));
}

}  // namespace velkor::meta
