#pragma once

#include "meta/forward.h"
#include "meta/quests/quest_state.h"
#include "network/controllers/api_controller.h"
#include "network/models/common_response.h"
#include "social/auth/social_user.h"

#include <optional>
#include <string>
#include <vector>

namespace velkor::meta {

/// A row of a campaign's leaderboard.
struct QuestLeaderboardItem {
  social::SocialUser user;
  int numCompletedNodes = 0;  // rounds
  bool isSelf = false;
};

/// The offers are in its common block.
struct QuestStateReply {
  std::optional<network::CommonResponseBlock> common;
};
void Describe(Fields& f, QuestStateReply& r);

class QuestsApiController : public network::ApiController {
 public:
  INJECT(QuestsApiController(network::ApiDependencies& api, Lazy<social::ISocialSdkController> social,
                             Named<Logger, "QUEST"> log))
      : ApiController(api, api.endPoints.quest), social_(social), log_(log) {}

  /// The kind says whether the player has asked for it.
  network::ApiCall<QuestStateModel> Participate(network::CallKind kind, const std::string& questId);
  network::ApiCall<QuestStateReply> GetState();
  /// The friends' rows, in the server's order; nothing when the request fails.
  Task<std::optional<std::vector<QuestLeaderboardItem>>> CoGetLeaderboard(std::string questCampaignId);

 private:
  std::vector<QuestLeaderboardItem> CreateItems(const QuestLeaderboardResponse& reply,
                                                const std::vector<social::SocialUser>& users) const;

  Lazy<social::ISocialSdkController> social_;
  Logger& log_;
};

}  // namespace velkor::meta
