/*
 * Requests leaderboards and profiles from the server, which knows players by number, and joins
 * them with the partner's user records, which supply the names. Both leaderboard calls take the
 * same path: the shared request also brings back the friends, and the join then turns rows into
 * items. The friends serve twice, as ids for a server that asks for them and as the first source
 * of user records. In a leaderboard a failed request gives an empty result, whereas a failed user
 * lookup merely leaves people out.
 */
#include "meta/saga/friends/saga_friends_api_controller.h"

#include "base/containers/collections.h"
#include "base/log/log.h"
#include "social/auth/social_sdk_controller.h"

#include <fmt/ranges.h>

#include <ranges>

namespace velkor::meta {

using network::Request;
using social::SocialUser;

// The id is a number here but text in `SocialUser`, so it is converted before the two are
// compared.
struct NodeLeaderboardFriendResponse {
  int64_t externalPlayerId = 0;
  Decimal highScore;
};

void Describe(Fields& f, NodeLeaderboardFriendResponse& r) {
  f("ExternalPlayerId", r.externalPlayerId)("HighScore", r.highScore);
}

// One reply covers the nodes of a whole zone, with a list of rows under each node id.
// `CoGetLeaderboard` reads `code`, so a response type used with it must have that member.
struct NodeLeaderboardsResponse {
  std::string code;
  OrderedMap<std::string, std::vector<NodeLeaderboardFriendResponse>> nodeLeaderboards;
};

void Describe(Fields& f, NodeLeaderboardsResponse& r) { f("Code", r.code)("NodeLeaderboards", r.nodeLeaderboards); }

struct ZoneLeaderboardFriendResponse {
  int64_t externalPlayerId = 0;
  int numCompletedNodes = 0;
};

void Describe(Fields& f, ZoneLeaderboardFriendResponse& r) {
  f("ExternalPlayerId", r.externalPlayerId)("NumCompletedNodes", r.numCompletedNodes);
}

struct ZoneLeaderboardResponse {
  std::string code;
  std::vector<ZoneLeaderboardFriendResponse> friends;
};

void Describe(Fields& f, ZoneLeaderboardResponse& r) { f("Code", r.code)("Friends", r.friends); }

// Has no `code`, so it is requested directly and not through `CoGetLeaderboard`.
struct PlayerSagaProfileResponse {
  int level = 0;
  OrderedMap<std::string, int> numCompletedDifficulties;
};

void Describe(Fields& f, PlayerSagaProfileResponse& r) {
  f("Level", r.level)("NumCompletedDifficulties", r.numCompletedDifficulties);
}

namespace {

// Limits the length of the query. Friends beyond this number aren't sent, but they still take part
// in the join.
constexpr int kMostFriendsSent = 100;

// The ids 12 and 34 give "?ids=12,34&sendingFriends=true". Without friends the `ids` part is left
// out altogether, and the flag alone tells the server that the list was sent. Each id is escaped
// by itself, so the commas between them stay separators.
std::string FriendsQuery(const std::vector<SocialUser>& friends) {
  std::vector<std::string> ids;
  for (const SocialUser& user : friends | std::views::take(kMostFriendsSent))
    ids.push_back(network::EscapeUri(user.userId));
  return ids.empty() ? "?sendingFriends=true" : fmt::format("?ids={}&sendingFriends=true", fmt::join(ids, ","));
}

/// An item for each row: friends first, then those of the others whom the partner knows.
template <class Item, class Row, class Value>
Task<std::vector<Item>> CoJoinUsers(social::ISocialSdkController& social, const std::vector<SocialUser>& friends,
                                    std::vector<Row> rows, Value Row::* value) {
  const auto idOf = [](const Row& row) { return std::to_string(row.externalPlayerId); };
  std::vector<Item> items;
  std::vector<std::string> otherIds;
  // The first pass needs no request: friends are matched from the list at hand and keep the order
  // of the rows. Ids that match no friend are collected for a single lookup.
  for (const Row& row : rows) {
    if (const SocialUser* user = FindBy(friends, idOf(row), &SocialUser::userId)) {
      items.push_back({*user, row.*value});
    } else {
      otherIds.push_back(idOf(row));
    }
  }
  if (otherIds.empty()) co_return items;
  // If this lookup fails it counts as having found nobody, and the friends are still returned.
  const auto others = co_await social.CoGetUsers(std::move(otherIds));
  // These items follow the order of the partner's answer, not that of the rows, so a caller that
  // needs a ranking has to sort.
  for (const SocialUser& user : others.value_or(std::vector<SocialUser>())) {
    if (const Row* row = FindBy(rows, user.userId, idOf)) items.push_back({user, row->*value});
  }
  co_return items;
}

}  // namespace

SagaFriendsApiController::SagaFriendsApiController(network::ApiDependencies& api, social::ISocialSdkController& social,
                                                   Named<Logger, "SAGA"> log)
    : ApiController(api, api.endPoints.saga), social_(social), log_(log) {}

/// Also fetches the friends, and sends their ids if the server doesn't know them yet.
template <class Response>
Task<std::optional<Response>> SagaFriendsApiController::CoGetLeaderboard(std::string path, Users& friends) {
  // The first request goes out without ids, which spares the long query when the server already
  // has them.
  auto reply = co_await Send<Response>(Background, NeverEmpty, Request::Get(path));
  if (!reply) co_return std::nullopt;
  // Needed even if the first reply was a success, because the caller joins the rows with them. A
  // failed fetch counts as having no friends.
  friends = (co_await social_.CoGetFriends()).value_or(Users());
  // Asks again once at most. If the second reply has the same code, it ends in the error below.
  if (reply->code == "NeedExternalIds")
    reply = co_await Send<Response>(Background, NeverEmpty, Request::Get(path + FriendsQuery(friends)));
  // The second request may have failed, so the reply is tested again before its code is read.
  if (reply && reply->code != "Success") {
    log_.Error("Code '{}' not supported.", reply->code);
    co_return std::nullopt;
  }
  co_return std::move(reply.value);
}

Task<std::optional<NodeLeaderboards>> SagaFriendsApiController::CoGetFriendsWithNodeCompleted(std::string zoneId) {
  Users friends;
  const auto reply =
      co_await CoGetLeaderboard<NodeLeaderboardsResponse>(GetPath(zoneId, "leaderboard", "batch"), friends);
  if (!reply) co_return std::nullopt;
  NodeLeaderboards boards;
  // The nodes are joined one after another with the same friends, and each may need its own lookup
  // for the remaining players.
  for (const auto& [nodeId, rows] : reply->nodeLeaderboards) {
    boards[nodeId] =
        co_await CoJoinUsers<NodeLeaderboardItem>(social_, friends, rows, &NodeLeaderboardFriendResponse::highScore);
  }
  co_return boards;
}

Task<std::optional<std::vector<ZoneLeaderboardItem>>> SagaFriendsApiController::CoGetFriendsWithZoneUncompleted(
    std::string zoneId) {
  Users friends;
  const auto reply = co_await CoGetLeaderboard<ZoneLeaderboardResponse>(GetPath(zoneId, "leaderboard"), friends);
  if (!reply) co_return std::nullopt;
  co_return co_await CoJoinUsers<ZoneLeaderboardItem>(social_, friends, reply->friends,
                                                      &ZoneLeaderboardFriendResponse::numCompletedNodes);
}

// The level and the counts come from the server and the names from the partner, so both must
// answer. Unlike in a leaderboard, an unknown user makes the whole result empty.
Task<std::optional<PlayerSagaProfile>> SagaFriendsApiController::CoGetPlayerSagaProfile(std::string externalPlayerId) {
  auto reply = co_await Send<PlayerSagaProfileResponse>(Background, MayBeEmpty,
                                                        Request::Get(GetPath("profile", externalPlayerId)));
  if (!reply) co_return std::nullopt;
  const auto users = co_await social_.CoGetUsers({externalPlayerId});
  if (!users || users->empty()) {
    log_.Error("Could not find social user with external player id {}", externalPlayerId);
    co_return std::nullopt;
  }
  // One id was asked for, so the first user is the one wanted.
  const SocialUser& user = users->front();
  co_return PlayerSagaProfile{user.name, user.firstName, user.lastName, reply->level, reply->numCompletedDifficulties};
}

}  // namespace velkor::meta
