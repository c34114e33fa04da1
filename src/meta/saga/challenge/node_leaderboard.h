#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "meta/forward.h"
#include "meta/saga/challenge/saga_result_decorators.h"
#include "meta/saga/model/saga_node.h"
#include "sequencer/playback/raise_event.h"

namespace velkor::meta {

/// Shows a node's friends leaderboard in a dialog: raises "OnLeaderboardLoading", then "OnLeaderboardLoaded" with the
/// "Count" of rows and "OnLeaderboardItem" for each, the best first.
class NodeLeaderboard {
 public:
  using Dependencies = Uses<sequencer::EventServices, SagaLeaderboards, SagaResultDecoratorsServices>;

  INJECT(NodeLeaderboard(CoroutineRunner& runner, Dependencies services));

  /// A reply for the node before is dropped.
  void Update(const SagaNode& location);

 private:
  Task<> CoShow(SagaNode location);

  Dependencies services_;
  TaskScope tasks_;
};

}  // namespace velkor::meta
