#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "devtools/forward.h"
#include "meta/saga/model/saga_node.h"

#include <string>

namespace velkor::devtools {

/// A node's progress for the mini map's animation: -1 is locked, 0 unlocked, and n the difficulty "d<n>".
struct SagaNodeChange {
  meta::SagaNode location;
  int oldDifficulty = 0, newDifficulty = 0;
};

/// What the cheat panel does to the saga. Nothing happens in an edition without it.
class SagaCheats {
 public:
  using Dependencies =
      Uses<sequencer::IActionRouter, meta::QuestMetaModel, QuestsCheatApiController, meta::SagaApiController,
           meta::SagaEventActionFactory, meta::SagaMap, meta::SagaMapMetaModel>;

  INJECT(SagaCheats(Dependencies services, CoroutineRunner& runner)) : services_(services), tasks_(runner) {}

  /// Completes a node on the server, or without a node id the whole zone, and then reads all zones again.
  Task<> CoCompleteDifficulty(meta::SagaNode location, std::string difficultyId);
  /// The next spin completes the challenge in progress.
  void CheatChallenge();

  /// What the mini map shows when it next opens. The map's first two nodes stand in for nodes that it doesn't have.
  /// False when there is no map.
  bool SetAnimationDebug(SagaNodeChange a, SagaNodeChange b);
  void ShowZoneUnlockDialog(const std::string& zoneId);
  void ShowZoneCompleteDialog(const std::string& zoneId);

 private:
  Task<> CoCheatChallenge();
  void ShowZoneDialog(const sequencer::EventAction& action, const std::string& zoneId);

  Dependencies services_;
  TaskScope tasks_;
};

}  // namespace velkor::devtools
