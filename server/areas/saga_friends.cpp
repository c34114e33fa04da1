/*
 * Answers how a player's friends do in the saga: boards for a zone or for its nodes, and the
 * profile of one person. A friend with an account is read from their own saved journey, and one
 * without is simulated from the rules and the asking player. Both become a Rival, so the row
 * writers needn't know which kind they have. Boards and profile share CountDifficulties, and so
 * agree about a simulated friend.
 */
#include "base/text/hash.h"
#include "base/text/text.h"
#include "server/players/people.h"
#include "server/saga/journey.h"
#include "server/world.h"

#include <ranges>

namespace velkor::server {

namespace {

/// How a friend does in a zone.
struct Rival {
  int64_t id;
  std::optional<int> completedNodes = {};     // empty unless the friend is in that zone
  OrderedMap<std::string, Json> scores = {};  // by node
};

/// Adds the rows to a reply that says "Success".
using AddRows = void (*)(const SagaRules::Zone& zone, const std::vector<Rival>& rivals, Json& reply);

/// Whether the client has sent its friends' ids, with this call or an earlier one. Otherwise it has to.
bool HasSentFriends(Call& call) {
  // With the flag, the sent list replaces the stored one and counts as sent even when it has no
  // ids. A later call without the flag then finds an empty list, and the client is asked again.
  if (!call.query.Contains("sendingFriends"))
    return !call.player->Load<std::vector<std::string>>("SagaFriends").empty();
  std::vector<std::string> ids;
  if (const std::string* sent = call.query.Find("ids")) {
    for (const std::string_view id : Split(*sent, ',')) ids.emplace_back(id);
  }
  call.player->Store("SagaFriends", ids);
  return true;
}

// Needs a friend with an account. Scores are gathered before the check of the current zone, so a
// friend who is elsewhere still appears on the node boards.
Rival ReadRival(World& world, const Friend& rival, const SagaRules::Zone& zone) {
  Player player(world, *rival.account);
  const Journey journey(player);
  Rival result{.id = rival.person->coreUserId};
  const Json progress = journey.ZoneState(zone.id);
  for (const auto& [nodeId, node] : progress["CompletedNodes"].Members()) result.scores[nodeId] = node["HighScore"];
  if (journey.State()["CurrentZone"]["SagaZoneId"] != Json(zone.id)) return result;
  const SagaRules::Node* next = zone.FindNode(progress["CurrentSagaZoneNodeId"].AsText(""));
  // The position of the friend's next node is the number of nodes behind it: at the third node, 2.
  // With no such node the whole zone counts as completed.
  result.completedNodes = next ? static_cast<int>(next - zone.nodes.data()) : static_cast<int>(zone.nodes.size());
  return result;
}

/// The difficulties at which a simulated player has completed a node: the second at half of the nodes behind them, the
/// third at a third of those.
int CountDifficulties(const SagaRules::Node& node, int index, int completedNodes) {
  // The division is cumulative. With 20 completed nodes and three challenges the limits are 20, 20
  // / 2 = 10 and 10 / 3 = 3, so index 2 has three difficulties, index 9 two, index 19 one and
  // index 20 none.
  int count = 0;
  while (count < static_cast<int>(node.challenges.Size()) && index < (completedNodes /= count + 1)) ++count;
  return count;
}

/// About what a player with average luck scores, always the same for that friend.
Decimal SimulateScore(const Person& person, const SagaRules::Node& node, int difficulties) {
  // Needs at least one difficulty, or this would step before the first challenge.
  const int spins = (node.challenges.begin() + difficulties - 1)->second.goals.spins.value_or(0);
  // The remainder is 0 to 40, which gives 80 to 120 percent. The hash depends only on the node and
  // the name, so the percentage is the same at each call.
  const int percent = 80 + static_cast<int>(Fnv1a(node.id + person.Name()) % 41);
  EndedChallenge average;
  average.spinsPlayed = spins;
  average.betsWon = spins;
  return (ScoreOf(average, difficulties) * percent / 100).Floor();
}

Rival SimulateRival(const Player& player, const Person& person, const SagaRules& rules, const SagaRules::Zone& zone) {
  const int* inAWeek = rules.friendsNodes.Find(person.id);
  const int completedNodes = SimulatedProgress(player, inAWeek ? *inAWeek : 0);
  int index = 0;
  // The span ends at the address of the zone, which therefore has to be an element of rules.zones
  // and not a copy.
  for (const SagaRules::Zone& earlier : std::span(rules.zones.data(), &zone))
    index += static_cast<int>(earlier.nodes.size());

  Rival result{.id = person.coreUserId};
  const int size = static_cast<int>(zone.nodes.size()), completedHere = completedNodes - index;
  // With zones of 10 and 12 nodes, 14 completed nodes put the friend in the second zone with 4,
  // and exactly 10 put them there with 0. Past the end of the saga they stay in the last zone, at
  // its full size.
  if (completedHere >= 0 && (completedHere < size || &zone == &rules.zones.back()))
    result.completedNodes = std::min(completedHere, size);
  for (const SagaRules::Node& node : zone.nodes) {
    // The index counts through the whole saga and has to move on at each node, completed or not.
    if (const int difficulties = CountDifficulties(node, index++, completedNodes))
      result.scores[node.id] = SimulateScore(person, node, difficulties);
  }
  return result;
}

Json Leaderboard(World& world, Call& call, AddRows addRows) {
  const auto& rules = world.Rules<SagaRules>("Saga");
  const SagaRules::Zone* zone = rules.FindZone(call.arguments[0]);
  if (!zone) throw Refusal(404, "There is no such zone.");
  const bool hasFriends = HasSentFriends(call);
  Json reply = Json::Object({{"Code", hasFriends ? "Success" : "NeedExternalIds"}, {"SagaZoneId", zone->id}});
  if (!hasFriends) return reply;

  std::vector<Rival> rivals;
  for (const Friend& rival : FriendsOf(world, *call.player))
    rivals.push_back(rival.account ? ReadRival(world, rival, *zone)
                                   : SimulateRival(*call.player, *rival.person, rules, *zone));
  addRows(*zone, rivals, reply);
  return reply;
}

void AddZoneRows(const SagaRules::Zone&, const std::vector<Rival>& rivals, Json& reply) {
  Json rows = Json::Array();
  for (const Rival& rival : rivals) {
    // Tests for presence, so a friend who has completed 0 nodes of the zone still gets a row.
    if (rival.completedNodes)
      rows.Append(Json::Object({{"ExternalPlayerId", rival.id}, {"NumCompletedNodes", *rival.completedNodes}}));
  }
  reply.Set("Friends", rows);
}

void AddNodeRows(const SagaRules::Zone& zone, const std::vector<Rival>& rivals, Json& reply) {
  Json boards = Json::Object();
  for (const SagaRules::Node& node : zone.nodes) {
    Json rows = Json::Array();
    for (const Rival& rival : rivals) {
      if (const Json* score = rival.scores.Find(node.id))
        rows.Append(Json::Object({{"ExternalPlayerId", rival.id}, {"HighScore", *score}}));
    }
    boards.Set(node.id, rows);
  }
  reply.Set("NodeLeaderboards", boards);
}

Json Profile(World& world, Call& call) {
  const std::string& self = world.accounts.Find(call.player->Id())->socialUser;
  const Person* person = FindPerson(call.arguments[0]);
  const auto describe = [](Player& player) {
    return Json::Object(
        {{"Level", player.Level()}, {"NumCompletedDifficulties", Journey(player).NumCompletedDifficulties()}});
  };
  // The test for null keeps two unknown names from passing for the same person.
  if (call.arguments[0] == self || (person && person == FindPerson(self))) return describe(*call.player);
  if (Account* account = person ? AccountOf(world, *person, self) : nullptr) {
    Player player(world, *account);
    return describe(player);
  }
  const auto& rules = world.Rules<SagaRules>("Saga");
  // Unlike on the boards, a person without an entry here is refused instead of being simulated
  // from 0.
  const int* inAWeek = person ? rules.friendsNodes.Find(person->id) : nullptr;
  if (!inAWeek) throw Refusal(404, "There is no such player.");
  const int completedNodes = SimulatedProgress(*call.player, *inAWeek);
  OrderedMap<std::string, int> counts;
  for (int index = 0; const SagaRules::Zone& zone : rules.zones) {
    for (const SagaRules::Node& node : zone.nodes) {
      const int difficulties = CountDifficulties(node, index++, completedNodes);
      for (const auto& [difficultyId, challenge] : node.challenges | std::views::take(difficulties))
        ++counts[difficultyId];
    }
  }
  return Json::Object(
      {{"Level", SimulatedProgress(*call.player, person->levelsInAWeek)}, {"NumCompletedDifficulties", Write(counts)}});
}

}  // namespace

/// How the player's friends do in the saga.
void AddSagaFriends(Routes& routes, World& world) {
  routes.On("GET saga/*/leaderboard", [&world](Call& call) { return Leaderboard(world, call, &AddZoneRows); });
  routes.On("GET saga/*/leaderboard/batch", [&world](Call& call) { return Leaderboard(world, call, &AddNodeRows); });
  routes.On("GET saga/profile/*", [&world](Call& call) { return Profile(world, call); });
}

}  // namespace velkor::server
