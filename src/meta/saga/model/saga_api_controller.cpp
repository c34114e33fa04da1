/*
 * Talks to the saga's server endpoints and hands the replies to the local models. State requests
 * go out in the background and store their result in SagaMetaModel, while the caller waits only
 * briefly. Joining a challenge updates QuestMetaModel and answers as soon as the new quest is
 * active, though the update may still be running. The cheat calls only send a request and leave
 * the models alone.
 */
#include "meta/saga/model/saga_api_controller.h"

#include "base/async/wait_at_most.h"
#include "base/containers/collections.h"
#include "meta/quests/quest_meta_model.h"
#include "meta/saga/model/saga_map.h"
#include "meta/saga/model/saga_meta_model.h"
#include "social/partner/i_brask_event_tracker.h"

#include <fmt/ranges.h>

namespace velkor::meta {

using network::ApiCall;
using network::ApiCallbackResult;
using network::Request;

struct SagaParticipateResponse {
  QuestStateModel questsV2;
};

void Describe(Fields& f, SagaParticipateResponse& r) { f("QuestsV2", r.questsV2); }

namespace {

constexpr double kLongestWaitSeconds = 3;

}  // namespace

SagaApiController::SagaApiController(network::ApiDependencies& api, CoroutineRunner& runner, const SagaMap& map,
                                     SagaMetaModel& progress, QuestMetaModel& quests,
                                     social::IBraskEventTracker& partner)
    : ApiController(api, api.endPoints.saga),
      runner_(runner),
      map_(map),
      progress_(progress),
      quests_(quests),
      partner_(partner),
      tasks_(runner) {}

// Where the map isn't available nothing is sent, and the empty handle leaves nothing to wait for.
TaskHandle SagaApiController::GetSagaState() {
  if (!map_.IsAvailable()) return {};
  const auto store = [this](SagaState& state) {
    progress_.SetSagaState(state);
    return ApiCallbackResult::Ok;
  };
  return WaitBriefly(Send<SagaState>(Background, MayBeEmpty, Request::Get(GetPath()), {}, store).Detach());
}

TaskHandle SagaApiController::GetSagaZones(const std::vector<std::string>& sagaZoneIds) {
  if (!map_.IsAvailable()) return {};
  using Zones = std::vector<SagaZoneState>;
  // The ids are captured by value because the reply is handled after this method has returned.
  const auto store = [this, sagaZoneIds](Zones& zones) {
    // Zones missing from the reply are added with nothing but their id, so the model gets an entry
    // for each one asked for. Asking for a and b and receiving only b stores b and a.
    for (const std::string& id : sagaZoneIds) {
      if (!FindBy(zones, id, &SagaZoneState::sagaZoneId)) zones.push_back({id});
    }
    progress_.SetOtherZonesState(zones);
    return ApiCallbackResult::Ok;
  };
  // Ids are escaped one by one before joining, so that the commas between them stay plain
  // separators.
  std::vector<std::string> escaped;
  for (const std::string& id : sagaZoneIds) escaped.push_back(network::EscapeUri(id));
  const Request request = Request::Get(fmt::format("{}?sagaZoneIds={}", GetPath(), fmt::join(escaped, ",")));
  return WaitBriefly(Send<Zones>(Background, MayBeEmpty, request, {}, store).Detach());
}

TaskHandle SagaApiController::FetchAllZoneState() {
  std::vector<std::string> ids;
  for (const SagaMapZoneConfig& zone : map_.Config().zones) ids.push_back(zone.zoneId);
  return GetSagaZones(ids);
}

// Limits how long a caller is held up, for requests whose result the callback stores and nobody
// has to read from the handle.
TaskHandle SagaApiController::WaitBriefly(TaskHandle request) {
  return tasks_.Start(CoWaitAtMost(runner_, std::move(request), kLongestWaitSeconds));
}

// CoJoin runs as a task of this controller, not of the caller, so it can go on after the answer is
// given. If it ends without calling the giver, the answer has no value and the result is false.
Task<bool> SagaApiController::CoParticipate(SagaNode location, std::string difficultyId, bool useCheat,
                                            network::CallOptions options) {
  Answer<> joined;
  tasks_.Start(CoJoin(std::move(location), std::move(difficultyId), useCheat, std::move(options), joined.Giver()));
  co_return (co_await joined).has_value();
}

Task<> SagaApiController::CoJoin(SagaNode location, std::string difficultyId, bool useCheat,
                                 network::CallOptions options, Answer<>::GiverOf joined) {
  const std::optional<std::string> cheat = useCheat ? std::optional("cheat") : std::nullopt;
  auto reply = co_await Send<SagaParticipateResponse>(
      Interactive, NeverEmpty, Request::Post(GetPath(location.zoneId, location.nodeId, difficultyId, cheat)),
      std::move(options));
  if (!reply) co_return;
  std::vector<QuestState>& states = reply->questsV2.actives;
  // Only the quest just joined is passed on: zone, node and difficulty must all match, so a state
  // for the same node at another difficulty is dropped.
  std::erase_if(states, [&](const QuestState& state) {
    return state.sagaZoneId != location.zoneId || state.sagaZoneNodeId != location.nodeId ||
           state.sagaZoneNodeDifficultyId != difficultyId;
  });
  // The update also lasts as long as the widget presents the new quest, which the caller needn't wait for.
  const std::shared_ptr<QuestModel> before = quests_.GetActiveQuest(QuestType::Saga);
  const TaskHandle update = quests_.UpdateQuestStates(std::move(states), QuestMode::Active);
  quests_.CheckQuestEligibility();
  partner_.LogChallengeParticipate();
  // Ends when a quest other than the earlier one is active, or when the update is over. The
  // earlier quest has to be read before the update, as the two are told apart by pointer; the
  // second condition prevents an endless wait if no new quest appears.
  co_await Until([&] {
    const std::shared_ptr<QuestModel> active = quests_.GetActiveQuest(QuestType::Saga);
    return !update.IsRunning() || (active && active != before);
  });
  joined();
}

ApiCall<> SagaApiController::CheatChallenge() { return Send(Interactive, Request::Post(GetPath("task", "cheat"))); }

// Completes one difficulty of a single node; the variant below leaves the node out of the path and
// covers the zone.
ApiCall<> SagaApiController::GetCheatCompleteNodeDifficulty(const SagaNode& location, const std::string& difficultyId) {
  return Send(Interactive, Request::Post(GetPath(location.zoneId, location.nodeId, difficultyId, "complete", "cheat")));
}

ApiCall<> SagaApiController::GetCheatCompleteZoneDifficulty(const std::string& zoneId,
                                                            const std::string& difficultyId) {
  return Send(Interactive, Request::Post(GetPath(zoneId, difficultyId, "complete", "cheat")));
}

}  // namespace velkor::meta
