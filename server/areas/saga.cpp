/*
 * Opens the saga's journey to clients and ties it to the quest engine. Handlers make a Journey for
 * the player, change it and answer with the state of the zone concerned. The engine asks
 * findChallenge for the goals of a challenge and reports its end through onChallengeEnded, where
 * the journey takes over again.
 */
#include "base/text/text.h"
#include "server/saga/journey.h"
#include "server/world.h"

namespace velkor::server {

namespace {

Json GetState(Call& call) {
  const Journey journey(*call.player);
  const std::string* zoneIds = call.query.Find("sagaZoneIds");
  // Without ids the whole state is returned, otherwise a list of the zones asked for. Unknown ids
  // are left out and cause no error.
  if (!zoneIds) return journey.State();
  Json zones = Json::Array();
  for (const std::string_view id : Split(*zoneIds, ',')) {
    if (const Json zone = journey.ZoneState(id); !zone.IsMissing()) zones.Append(zone);
  }
  return zones;
}

// The plain route and its cheat differ in ignoresLocks alone.
Json Participate(Call& call, bool ignoresLocks) {
  Journey journey(*call.player);
  journey.Start({call.arguments[0], call.arguments[1], call.arguments[2]}, ignoresLocks);
  return journey.ZoneState(call.arguments[0]).Set("QuestsV2", QuestsBlock(*call.player));
}

Json MarkCompleted(Call& call, const ChallengeId& id) {
  Journey journey(*call.player);
  journey.MarkCompleted(id);
  return journey.ZoneState(id.zoneId);
}

}  // namespace

/// The saga's progress and challenges. The quest engine keeps the score of a running challenge.
void AddSaga(Routes& routes, World& world) {
  world.rulesTypes.Add<SagaRules>("Saga");
  // The pointer leads into the world's rules and is good for as long as they are. An unknown id
  // gives null.
  world.findChallenge = [&world](const ChallengeId& id) {
    const SagaRules::Challenge* challenge = world.Rules<SagaRules>("Saga").FindChallenge(id);
    return challenge ? &challenge->goals : nullptr;
  };
  world.onChallengeEnded = [](Player& player, const EndedChallenge& challenge) { Journey(player).End(challenge); };
  world.commonParts.emplace_back(&Journey::AddResult);

  routes.On("GET saga", &GetState);
  routes.On("POST saga/*/*/*", [](Call& call) { return Participate(call, false); });

  routes.On("POST saga/*/*/*/cheat", [](Call& call) { return Participate(call, true); });
  routes.On("POST saga/*/*/*/complete/cheat",
            [](Call& call) { return MarkCompleted(call, {call.arguments[0], call.arguments[1], call.arguments[2]}); });
  // This path has no middle part: the second argument becomes the last part of the id, and the
  // middle one stays empty.
  routes.On("POST saga/*/*/complete/cheat",
            [](Call& call) { return MarkCompleted(call, {call.arguments[0], "", call.arguments[1]}); });
  routes.On("POST saga/task/cheat", [](Call& call) {
    FillChallengeTasks(*call.player);
    return Json::Object();
  });
}

}  // namespace velkor::server
