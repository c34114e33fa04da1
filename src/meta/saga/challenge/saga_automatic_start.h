#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "meta/forward.h"
#include "sequencer/playback/raise_event.h"

#include <string_view>

namespace velkor::meta {

/// What the widgets of all slots share.
struct SagaWidgetSession {
  bool hasAutoStarted = false;
};

/// Starts a player's first challenge by itself, when the document "SagaClientOptions" says so. Until the saga is
/// unlocked, the widget is hidden with its event "Disable"; "Enable" shows it.
class SagaAutomaticStart {
 public:
  using Dependencies = Uses<EventManager, sequencer::EventServices, ui::ISlotsTutorialManager, QuestMetaModel,
                            SagaChallengeStarter, SagaWidgetButtons, SagaWidgetSession, player::UnlockablesManager>;

  INJECT(SagaAutomaticStart(CoroutineRunner& runner, Dependencies services, const SagaMapMetaModel& journey,
                            Named<Logger, "QUEST"> log))
      : services_(services), journey_(journey), log_(log), tasks_(runner) {}

  /// For a player without a challenge: starts one now, or when a new level unlocks the saga.
  void Consider();

 private:
  void OnLevelUp(int level);
  Task<> CoStart(bool showsTutorial, SagaBiEnum source);
  void Raise(std::string_view event) const;

  Dependencies services_;
  const SagaMapMetaModel& journey_;
  Logger& log_;
  TaskScope tasks_;
  Subscription levelUp_;
};

}  // namespace velkor::meta
