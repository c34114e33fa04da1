#include "base/text/hash.h"
#include "base/text/text.h"
#include "server/areas.h"
#include "server/players/people.h"
#include "server/saga/journey.h"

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
  if (!call.query.Contains("sendingFriends"))
    return !call.player->Load<std::vector<std::string>>("SagaFriends").empty();
  std::vector<std::string> ids;
  if (const std::string* sent = call.query.Find("ids")) {
    for (const std::string_view id : Split(*sent, ',')) ids.emplace_back(id);
  }
  call.player->Store("SagaFriends", ids);
  return true;
}

Rival ReadRival(World& world, const Friend& rival, const SagaRules::Zone& zone) {
  Player player(world, *rival.account);
  const Journey journey(player);
  Rival result{.id = rival.person->coreUserId};
  const Json progress = journey.ZoneState(zone.id);
  for (const auto& [nodeId, node] : progress["CompletedNodes"].Members()) result.scores[nodeId] = node["HighScore"];
  if (journey.State()["CurrentZone"]["SagaZoneId"] != Json(zone.id)) return result;
  if (const SagaRules::Node* next = zone.FindNode(progress["CurrentSagaZoneNodeId"].AsText("")))
    result.completedNodes = static_cast<int>(next - zone.nodes.data());
  return result;
}

/// What the spins of a node's easiest challenge win.
int ScoreOfSpins(const SagaRules::Node& node) {
  const auto easiest = node.challenges.begin();
  return easiest != node.challenges.end() ? 20 * easiest->second.goals.spins.value_or(0) : 0;
}

Rival SimulateRival(const Person& person, const SagaRules& rules, const SagaRules::Zone& zone) {
  const SagaRules::Rival* known = rules.rivals.Find(person.id);
  const SagaRules::Rival progress = known ? *known : SagaRules::Rival();
  int left = progress.completedNodes;
  for (const SagaRules::Zone& earlier : std::span(rules.zones.data(), &zone))
    left -= static_cast<int>(earlier.nodes.size());
  Rival result{.id = person.coreUserId};
  if (left >= 0 && left < std::ssize(zone.nodes)) result.completedNodes = left;
  for (const SagaRules::Node& node : zone.nodes) {
    if (left-- <= 0) break;
    const int percent = 80 + static_cast<int>(Fnv1a(node.id + person.Name()) % 41);  // the same at every call
    result.scores[node.id] = (progress.score + ScoreOfSpins(node)) * percent / 100;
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
    rivals.push_back(rival.account ? ReadRival(world, rival, *zone) : SimulateRival(*rival.person, rules, *zone));
  addRows(*zone, rivals, reply);
  return reply;
}

void AddZoneRows(const SagaRules::Zone&, const std::vector<Rival>& rivals, Json& reply) {
  Json rows = Json::Array();
  for (const Rival& rival : rivals) {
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
  if (call.arguments[0] == self || (person && person == FindPerson(self))) return describe(*call.player);
  if (Account* account = person ? AccountOf(world, *person, self) : nullptr) {
    Player player(world, *account);
    return describe(player);
  }
  const auto& rules = world.Rules<SagaRules>("Saga");
  const SagaRules::Rival* rival = person ? rules.rivals.Find(person->id) : nullptr;
  if (!rival) throw Refusal(404, "There is no such player.");
  const Json counts = Json::Object({{"d1", rival->completedNodes}, {"d2", rival->silver}, {"d3", rival->gold}});
  return Json::Object({{"Level", person->level}, {"NumCompletedDifficulties", counts}});
}

}  // namespace

/// How the player's friends do in the saga.
void AddSagaFriends(Routes& routes, World& world) {
  routes.On("GET saga/*/leaderboard", [&world](Call& call) { return Leaderboard(world, call, &AddZoneRows); });
  routes.On("GET saga/*/leaderboard/batch", [&world](Call& call) { return Leaderboard(world, call, &AddNodeRows); });
  routes.On("GET saga/profile/*", [&world](Call& call) { return Profile(world, call); });
}

}  // namespace velkor::server
