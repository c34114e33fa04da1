#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"

namespace velkor::meta {

class QuestMetaModel;

/// Tells a lobby card about the player's latest challenge, with the event "SagaLobbyCardInit".
class SagaLobbyCardDecorator {
 public:
  INJECT(SagaLobbyCardDecorator(Services& element, CoroutineRunner& runner, QuestMetaModel& quests))
      : element_(element), quests_(quests), tasks_(runner) {}

  /// Raises the event now, and again whenever a challenge starts.
  void SagaLobbyCardInit();

 private:
  TaskHandle Show();
  Task<> CoShowNewQuest();

  Services& element_;
  QuestMetaModel& quests_;
  TaskScope tasks_;
  Subscription started_;
};

}  // namespace velkor::meta
