#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "meta/forward.h"
#include "meta/saga/model/saga_node.h"
#include "sequencer/routing/event_action.h"

#include <optional>
#include <string>

namespace velkor::meta {

/// Joins challenges and leads to their screens. One for the application: a request outlives the dialog that asked.
class SagaChallengeStarter {
 public:
  using Dependencies = Uses<EventManager, sequencer::GameManifestModel, sequencer::IActionRouter, ui::IMainController,
                            sequencer::PresetEventActionLoader, QuestMetaModel, SagaApiController, SagaBILogger,
                            SagaMapMetaModel, SagaMetaModel>;

  INJECT(SagaChallengeStarter(CoroutineRunner& runner, Dependencies services)) : services_(services), tasks_(runner) {}

  /// True when the server agreed. `source` is a name of `SagaBiEnum`. A spin that may still end the running challenge
  /// comes first; if it does, its result leads on, and nothing is joined. A failure is silent unless the player has
  /// asked.
  Task<bool> CoJoin(SagaChallenge challenge, std::string source, bool isAsked = false);
  /// The player's own choice; calls `PlayGame` when the server has agreed.
  TaskHandle JoinAndPlay(SagaChallenge challenge, std::string source);
  /// Opens the game that the challenge names. One for any game is played in the open one, or else in the last slot.
  void PlayGame(const SagaChallenge& challenge);
  /// What that would open; empty when the player is there already.
  std::optional<sequencer::EventAction> FindScreenToOpen(const SagaChallenge& challenge) const;
  void ShowMap(SagaBiEnum origin, const std::optional<SagaNode>& target = {});

 private:
  Task<> CoJoinAndPlay(SagaChallenge challenge, std::string source);

  Dependencies services_;
  TaskScope tasks_;
};

}  // namespace velkor::meta
