/*
 * Connects the campaign quest and the challenges to the routes and to the replies that carry their
 * state. Handlers make a CampaignQuest or Challenge for the player of the call, change it and
 * answer with a QuestsBlock made afterwards. The common part first lets both expire, so that the
 * previews come from a quest that is up to date.
 */
#include "base/containers/collections.h"
#include "base/text/text.h"
#include "server/players/people.h"
#include "server/quests/campaign_quest.h"
#include "server/quests/challenge.h"
#include "server/world.h"

namespace velkor::server {

namespace {

void AddCheats(Routes& routes, World& world) {
  // The change is moved into the handler, which runs long after this call has returned. The world
  // is held by reference and must outlive the routes.
  const auto on = [&](std::string_view name, std::function<void(Call&, CampaignQuest&)> change) {
    routes.On(fmt::format("POST quest/v2/cheat/{}", name), [&world, change = std::move(change)](Call& call) {
      CampaignQuest quest(world, *call.player);
      change(call, quest);
      return QuestsBlock(*call.player);
    });
  };
  on("points", [](Call& call, CampaignQuest& quest) { quest.SetPoints(call.body["Points"].AsInt()); });
  on("pointsDelta", [](Call& call, CampaignQuest& quest) {
    // Added in 64 bits, since two large int values could overflow before SetPoints sees the sum.
    quest.SetPoints(int64_t{quest.Points()} + call.body["PointsDelta"].AsInt());
  });
  on("delete", [](Call&, CampaignQuest& quest) { quest.Delete(); });
  // One step short of the milestone, so that a spin completes it.
  on("milestone", [](Call& call, CampaignQuest& quest) {
    Challenge challenge(*call.player);
    // An active challenge of that id gets its tasks filled, and the milestone index is then
    // ignored. Any other id means the campaign.
    if (challenge.IsActive() && challenge.QuestId() == call.body["QuestId"].AsText("")) return challenge.FillTasks();
    const auto& milestones = quest.GetRules().milestones;
    const int index = call.body["MilestoneIndex"].AsInt();
    if (index < 0 || index >= std::ssize(milestones)) throw Refusal(400, "The quest has no such milestone.");
    // A milestone at 500 points leaves the player with 499.
    quest.SetPoints(milestones[index].points - 1);
  });
}

}  // namespace

void AddQuests(Routes& routes, World& world) {
  world.rulesTypes.Add<CampaignQuest::Rules>("Quests");
  world.startUpParts.emplace_back([](Player& player, Json& reply) { reply.Set("QuestsV2", QuestsBlock(player)); });
  world.commonParts.emplace_back([&world](Player& player, Json& common) {
    Challenge(player).Expire();
    CampaignQuest quest(world, player);
    quest.Expire();
    if (const Json previews = quest.Previews()) common.Set("PreviewQuests", previews);
  });

  routes.On("POST quest/v2/participate", [&world](Call& call) {
    CampaignQuest(world, *call.player).Join(call.body["QuestId"].AsText(""));
    return QuestsBlock(*call.player);
  });

  routes.On("GET quest/v2/state", [](Call& call) {
    Json state = QuestsBlock(*call.player);
    return state.Set("Common", call.player->Common());
  });

  routes.On("GET quest/v2/campaign/*/leaderboard", [&world](Call& call) {
    const CampaignQuest::Rules& rules = world.questRules;
    if (call.arguments[0] != rules.campaignId) throw Refusal(404, "There is no such campaign.");
    const std::vector<std::string_view> ids = Split(call.query["ids"], ',');
    Json friends = Json::Array();
    for (const auto& [id, person, account] : FriendsOf(world, *call.player)) {
      const double* inAWeek = rules.friendsRounds.Find(person->id);
      // A friend is listed if the client asks for the id and there is something to count: an
      // account, or a pace in the rules.
      if (!Contains(ids, id) || (!account && !inAWeek)) continue;
      // Declared out here so that the player lives as long as the quest that is made from it.
      std::optional<Player> player;
      // Real rounds go before simulated ones if a friend has both.
      const int rounds = account ? CampaignQuest(world, player.emplace(world, *account)).CompletedRounds()
                                 : SimulatedProgress(*call.player, *inAWeek);
      friends.Append(Json::Object({{"ExternalPlayerId", person->coreUserId}, {"NumberOfRoundsCompleted", rounds}}));
    }
    return Json::Object({{"Friends", friends}});
  });

  AddCheats(routes, world);
}

}  // namespace velkor::server
