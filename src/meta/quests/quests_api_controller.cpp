/*
 * Sends the quest requests to the server and joins the leaderboard with social profiles. The
 * leaderboard takes several steps: it fetches the friends, asks for their rows, looks up the
 * players who aren't among the friends, and then pairs rows with users. Failed profile lookups
 * shorten the result but don't stop it.
 */
#include "meta/quests/quests_api_controller.h"

#include "base/containers/collections.h"
#include "base/log/log.h"
#include "social/auth/social_sdk_controller.h"

namespace velkor::meta {

using network::Request;
using social::SocialUser;

void Describe(Fields& f, QuestStateReply& r) { f("Common", r.common); }

network::ApiCall<QuestStateModel> QuestsApiController::Participate(network::CallKind kind, const std::string& questId) {
  return Send<QuestStateModel>(kind, NeverEmpty,
                               Request::Post(GetPath("participate"), Json::Object({{"QuestId", questId}})));
}

network::ApiCall<QuestStateReply> QuestsApiController::GetState() {
  return Send<QuestStateReply>(Background, MayBeEmpty, Request::Get(GetPath("state")));
}

Task<std::optional<std::vector<QuestLeaderboardItem>>> QuestsApiController::CoGetLeaderboard(
    std::string questCampaignId) {
  // If the friends can't be fetched, the request goes out without ids.
  const auto friends = (co_await social_->CoGetFriends()).value_or(std::vector<SocialUser>());
  std::string path = GetPath("campaign", questCampaignId, "leaderboard");
  for (const SocialUser& user : friends)
    path += (&user == friends.data() ? "?ids=" : ",") + network::EscapeUri(user.userId);
  const auto reply = co_await Send<QuestLeaderboardResponse>(Background, MayBeEmpty, Request::Get(path));
  if (!reply) co_return std::nullopt;

  std::vector<SocialUser> users;
  std::vector<std::string> strangers;
  for (const QuestLeaderboardResponseFriend& row : reply->friends) {
    // The reply has numeric ids and the social users have text ones, so they are compared as text.
    const std::string id = std::to_string(row.externalPlayerId);
    const SocialUser* known = FindBy(friends, id, &SocialUser::userId);
    known ? users.push_back(*known) : strangers.push_back(id);
  }
  if (!strangers.empty()) {
    // If this lookup fails, the rows of these players find no user and are left out by CreateItems
    // with a warning.
    if (const auto found = co_await social_->CoGetUsers(std::move(strangers)))
      users.insert(users.end(), found->begin(), found->end());
  }
  co_return CreateItems(*reply, users);
}

std::vector<QuestLeaderboardItem> QuestsApiController::CreateItems(const QuestLeaderboardResponse& reply,
                                                                   const std::vector<SocialUser>& users) const {
  for (const SocialUser& user : users) {
    // The search finds another entry than this one when the id occurs more than once. Duplicates
    // are only logged.
    if (FindBy(users, user.userId, &SocialUser::userId) != &user)
      log_.Warn("Quest leaderboard: Duplicate social user with user id '{}.'", user.userId);
  }
  std::vector<QuestLeaderboardItem> items;
  // The items keep the order of the reply, whatever the order of the users.
  for (const QuestLeaderboardResponseFriend& row : reply.friends) {
    if (const SocialUser* user = FindBy(users, std::to_string(row.externalPlayerId), &SocialUser::userId)) {
      items.push_back({*user, row.numberOfRoundsCompleted});
    } else {
      log_.Warn("Quest leaderboard: Could not find social user with user id '{}'.", row.externalPlayerId);
    }
  }
  return items;
}

}  // namespace velkor::meta
