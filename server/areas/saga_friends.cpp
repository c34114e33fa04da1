#include "base/containers/collections.h"
#include "base/text/hash.h"
#include "base/text/text.h"
#include "server/areas.h"
#include "server/players/people.h"
#include "server/saga/journey.h"

namespace velkor::server {

namespace {

struct Rival {
  const Person* person;
  int completedInZone;  // negative before they reach it
  int score;
};

/// Adds the rows to a reply that says "Success".
using AddRows = void (*)(const SagaRules::Zone& zone, const std::vector<Rival>& rivals, Json& reply);

/// The ids that the client has sent as its friends', with this call or an earlier one. Empty while it has to.
std::optional<std::vector<std::string>> KnownFriendIds(Call& call) {
  auto ids = call.player->Load<std::vector<std::string>>("SagaFriends");
  if (!call.query.Contains("sendingFriends")) return ids.empty() ? std::nullopt : std::optional(ids);
  ids.clear();
  if (const std::string* sent = call.query.Find("ids")) {
    for (const std::string_view id : Split(*sent, ',')) ids.emplace_back(id);
  }
  call.player->Store("SagaFriends", ids);
  return ids;
}

Json Leaderboard(World& world, Call& call, AddRows addRows) {
  const auto rules = world.Rules<SagaRules>("Saga");
  const SagaRules::Zone* zone = rules.FindZone(call.arguments[0]);
  if (!zone) throw Refusal(404, "There is no such zone.");
  const auto ids = KnownFriendIds(call);
  Json reply = Json::Object({{"Code", ids ? "Success" : "NeedExternalIds"}, {"SagaZoneId", zone->id}});
  if (!ids) return reply;

  int nodesBefore = 0;
  for (const SagaRules::Zone& earlier : std::span(rules.zones.data(), zone))
    nodesBefore += static_cast<int>(earlier.nodes.size());
  std::vector<Rival> rivals;
  for (const auto& [externalId, person] : FriendsOf(world, *call.player)) {
    if (const SagaRules::Rival* rival = rules.rivals.Find(person->id); rival && Contains(*ids, externalId))
      rivals.push_back({person, rival->completedNodes - nodesBefore, rival->score});
  }
  addRows(*zone, rivals, reply);
  return reply;
}

void AddZoneRows(const SagaRules::Zone& zone, const std::vector<Rival>& rivals, Json& reply) {
  Json rows = Json::Array();
  for (const auto& [person, completed, score] : rivals) {
    if (completed >= 0 && completed < std::ssize(zone.nodes))
      rows.Append(Json::Object({{"ExternalPlayerId", person->coreUserId}, {"NumCompletedNodes", completed}}));
  }
  reply.Set("Friends", rows);
}

void AddNodeRows(const SagaRules::Zone& zone, const std::vector<Rival>& rivals, Json& reply) {
  Json boards = Json::Object();
  for (int index = 0; const SagaRules::Node& node : zone.nodes) {
    Json rows = Json::Array();
    for (const auto& [person, completed, score] : rivals) {
      if (completed <= index) continue;
      const int percent = 80 + static_cast<int>(Fnv1a(node.id + person->Name()) % 41);  // the same at every call
      rows.Append(Json::Object({{"ExternalPlayerId", person->coreUserId}, {"HighScore", score * percent / 100}}));
    }
    boards.Set(node.id, rows);
    ++index;
  }
  reply.Set("NodeLeaderboards", boards);
}

Json Profile(World& world, Call& call) {
  const Person* person = FindPerson(call.arguments[0]);
  const std::string& self = world.accounts.Find(call.player->Id())->socialUser;
  if (call.arguments[0] == self || (person && person == FindPerson(self))) {
    return Json::Object({{"Level", call.player->Level()},
                         {"NumCompletedDifficulties", Journey(*call.player).NumCompletedDifficulties()}});
  }
  const auto rules = world.Rules<SagaRules>("Saga");
  const SagaRules::Rival* rival = person ? rules.rivals.Find(person->id) : nullptr;
  if (!rival) throw Refusal(404, "There is no such player.");
  const Json counts = Json::Object({{"d1", rival->completedNodes}, {"d2", rival->silver}, {"d3", rival->gold}});
  return Json::Object({{"Level", person->level}, {"NumCompletedDifficulties", counts}});
}

}  // namespace

/// How the simulated players do in the saga.
void AddSagaFriends(Routes& routes, World& world) {
  routes.On("GET saga/*/leaderboard", [&world](Call& call) { return Leaderboard(world, call, &AddZoneRows); });
  routes.On("GET saga/*/leaderboard/batch", [&world](Call& call) { return Leaderboard(world, call, &AddNodeRows); });
  routes.On("GET saga/profile/*", [&world](Call& call) { return Profile(world, call); });
}

}  // namespace velkor::server
