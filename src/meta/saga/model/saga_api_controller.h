#pragma once

#include "base/async/task_loop.h"
#include "meta/forward.h"
#include "meta/saga/model/saga_node.h"
#include "network/controllers/api_controller.h"

#include <string>
#include <vector>

namespace velkor::meta {

/// The player's own part of the server's saga area; `SagaFriendsApiController` has the other players'. Replies update
/// the models whether or not anybody waits.
class SagaApiController : public network::ApiController {
 public:
  INJECT(SagaApiController(network::ApiDependencies& api, CoroutineRunner& runner, const SagaMap& map,
                           SagaMetaModel& progress, QuestMetaModel& quests, social::IBraskEventTracker& partner));

  // These fail silently, and ask nothing when there is no map. The task ends with the reply or after a few seconds; a
  // later reply still counts.
  TaskHandle GetSagaState();
  TaskHandle GetSagaZones(const std::vector<std::string>& sagaZoneIds);
  TaskHandle FetchAllZoneState();

  /// Joins a challenge. True when the server agreed; the saga quest is active by then, unless its documents are
  /// missing.
  Task<bool> CoParticipate(SagaNode location, std::string difficultyId, bool useCheat = false,
                           network::CallOptions options = {});

  // For developers.
  /// The next spin completes the challenge in progress. The quests' state has to be read afterwards.
  network::ApiCall<> CheatChallenge();
  network::ApiCall<> GetCheatCompleteNodeDifficulty(const SagaNode& location, const std::string& difficultyId);
  network::ApiCall<> GetCheatCompleteZoneDifficulty(const std::string& zoneId, const std::string& difficultyId);

 private:
  TaskHandle WaitBriefly(TaskHandle request);
  Task<> CoJoin(SagaNode location, std::string difficultyId, bool useCheat, network::CallOptions options,
                Answer<>::GiverOf joined);

  CoroutineRunner& runner_;
  const SagaMap& map_;
  SagaMetaModel& progress_;
  QuestMetaModel& quests_;
  social::IBraskEventTracker& partner_;
  TaskScope tasks_;
};

}  // namespace velkor::meta
