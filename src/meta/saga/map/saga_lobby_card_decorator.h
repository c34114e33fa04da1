#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "meta/forward.h"
#include "sequencer/playback/raise_event.h"

namespace velkor::meta {

/// Tells a lobby card about the player's latest challenge, with the event "SagaLobbyCardInit".
class SagaLobbyCardDecorator {
 public:
  using Dependencies = Uses<sequencer::EventServices, PlayerPrefs, SagaMap>;

  INJECT(SagaLobbyCardDecorator(Dependencies element, CoroutineRunner& runner, QuestMetaModel& quests))
      : element_(element), quests_(quests), tasks_(runner) {}

  /// Raises the event now, and again whenever a challenge starts.
  void SagaLobbyCardInit();

 private:
  TaskHandle Show();
  Task<> CoShowNewQuest();

  Dependencies element_;
  QuestMetaModel& quests_;
  TaskScope tasks_;
  Subscription started_;
};

}  // namespace velkor::meta
