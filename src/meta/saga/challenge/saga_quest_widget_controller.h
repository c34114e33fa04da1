#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "engine/scene/ref.h"
#include "meta/forward.h"
#include "sequencer/params/action_params.h"
#include "sequencer/params/event_params.h"
#include "sequencer/playback/raise_event.h"

#include <cstdint>
#include <memory>

namespace velkor::meta {

class SagaAutomaticStart;
class SagaQuestDialogsFlow;

struct QuestSpinUpdatedTask;
enum class QuestWidgetSequenceEnum : uint8_t;

/// The widget of the challenge beside the reels. Its document calls the public methods as sequence actions, and draws
/// the events that this raises. A finished challenge goes to `SagaQuestDialogsFlow`. The spin waits for all that.
class SagaQuestWidgetController {
 public:
  using Dependencies =
      Uses<sequencer::EventServices, sequencer::GameManifestModel, IChallengeSlot, ui::IMainController,
           ui::ISlotsTutorialManager, LevelUpController, PlayerPrefs, SagaAutomaticStart, SagaQuestDialogsFlow>;

  struct WheelProgressParams : sequencer::TargetsParams {
    float duration = 0;  // in milliseconds
    float endValue = 0;  // from 0 to 1
  };

  INJECT(SagaQuestWidgetController(CoroutineRunner& runner, Dependencies services, QuestMetaModel& quests,
                                   const SagaMapMetaModel& journey, SagaWidgetButtons& buttons,
                                   Named<Logger, "QUEST"> log));

  void InitMeters(const sequencer::TargetsParams& p);
  /// Shows the saga's quest, and each later one. Does nothing when there is no saga.
  void QuestIntro();
  TaskHandle QuestOutro();
  TaskHandle MainWheelProgress(WheelProgressParams p);

 private:
  TaskHandle ChangeQuest();
  Task<> CoChangeQuest(TaskHandle previous, bool showsNext);
  Task<> CoInitCurrentQuest();
  void ListenToQuest();
  Task<> CoClearQuest();
  bool IsInRequiredGame() const;
  void TriggerOnBetChanged();

  Task<> CoShowSpin(QuestSpinEvent event, bool hasBonusGame);
  TaskHandle DoQuestTaskDelta(const QuestSpinUpdatedTask& task, bool isChallengeWild, int quantity, int order);
  void UpdateToCurrent();
  TaskHandle FillMeter(float percent, float seconds);
  void OnQuestSpinEnded();
  Task<> CoShowChallengeWildTutorial();
  Task<> CoComplete();
  Task<> CoFail();
  /// After the dialogs, for which the spin doesn't wait here: free spins may come first.
  Task<> CoShowNextQuest(TaskHandle dialogs, bool isCompleted);

  void SetTasksButtonEnabled(bool isEnabled);
  bool IsQuestActive() const;
  TaskHandle Raise(QuestWidgetSequenceEnum event, const sequencer::EventParamsOverlay& fill = {});

  CoroutineRunner& runner_;
  Dependencies services_;
  QuestMetaModel& quests_;
  const SagaMapMetaModel& journey_;
  SagaWidgetButtons& buttons_;
  Logger& log_;

  std::shared_ptr<QuestModel> quest_;
  Ref<ui::SpriteWheelWedge> meter_;
  bool isGameValid_ = true;
  bool isChallengeWildTutorialDue_ = false;
  TaskHandle changing_, filling_;
  TaskScope tasks_;
  Subscription betChanged_, questStarted_;
  Subscriptions questSignals_;
};
void Describe(Fields& f, SagaQuestWidgetController::WheelProgressParams& p);

}  // namespace velkor::meta
