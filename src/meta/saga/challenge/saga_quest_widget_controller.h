#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "engine/scene/ref.h"
#include "meta/saga/challenge/saga_challenge_starter.h"
#include "sequencer/params/action_params.h"
#include "sequencer/params/event_params.h"
#include "sequencer/playback/raise_event.h"

#include <cstdint>
#include <memory>
#include <string_view>

namespace velkor {
class EventManager;
class Logger;
class PlayerPrefs;
}  // namespace velkor
namespace velkor::player {
class UnlockablesManager;
}
namespace velkor::sequencer {
class GameManifestModel;
class IActionRouter;
}  // namespace velkor::sequencer
namespace velkor::ui {
class BaseButton;
class IDialogQueueManager;
class IMainController;
class ISlotsTutorialManager;
class SpriteWheelWedge;
class ViewLockerManager;
}  // namespace velkor::ui

namespace velkor::meta {

class IChallengeSlot;
class LevelUpController;
class SagaBILogger;
class SagaEventActionFactory;
class SagaMetaModel;
class SagaQuestDialogsFlow;

class QuestMetaModel;
class QuestModel;
class SagaMapMetaModel;
struct QuestSpinEvent;
struct QuestSpinUpdatedTask;
enum class QuestWidgetSequenceEnum : uint8_t;

/// What the widgets of all slots share.
struct SagaWidgetSession {
  bool hasAutoStarted = false;
};

/// The widget of the challenge beside the reels. It raises events that its document draws, starts the first challenge
/// by itself, and hands a finished one to `SagaQuestDialogsFlow`. The spin waits for all that.
class SagaQuestWidgetController {
 public:
  using Dependencies =
      Uses<EventManager, sequencer::EventServices, sequencer::GameManifestModel, sequencer::IActionRouter,
           IChallengeSlot, ui::IDialogQueueManager, ui::IMainController, ui::ISlotsTutorialManager, LevelUpController,
           PlayerPrefs, SagaBILogger, SagaChallengeStarter, SagaEventActionFactory, SagaMetaModel, SagaQuestDialogsFlow,
           SagaWidgetSession, player::UnlockablesManager, ui::ViewLockerManager>;

  struct WheelProgressParams : sequencer::TargetsParams {
    float duration = 0;  // in milliseconds
    float endValue = 0;  // from 0 to 1
  };

  INJECT(SagaQuestWidgetController(CoroutineRunner& runner, Dependencies services, QuestMetaModel& quests,
                                   const SagaMapMetaModel& journey, Named<Logger, "QUEST"> log));

  /// The targets are the tasks button and, perhaps, the map button.
  void InitQuestTasks(const sequencer::TargetsParams& p);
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

  void ConsiderAutomaticStart();
  void CheckLevel(int level);
  Task<> CoStartFirstQuest(bool showsTutorial, SagaBiEnum source);
  void OnPress();
  void FollowViewLock();

  bool IsQuestActive() const;
  TaskHandle Raise(QuestWidgetSequenceEnum event, const sequencer::EventParamsOverlay& fill = {});
  TaskHandle Raise(std::string_view event, const sequencer::EventParamsOverlay& fill = {});

  CoroutineRunner& runner_;
  Dependencies services_;
  QuestMetaModel& quests_;
  const SagaMapMetaModel& journey_;
  Logger& log_;

  std::shared_ptr<QuestModel> quest_;
  Ref<ui::BaseButton> tasksButton_, mapButton_;
  Ref<ui::SpriteWheelWedge> meter_;
  bool isGameValid_ = true;
  bool isChallengeWildTutorialDue_ = false;
  bool bonusGameFollows_ = false;  // after the latest spin, until its slot opens again
  TaskHandle changing_, filling_;
  TaskScope tasks_;
  Subscription betChanged_, questStarted_, levelUp_;
  Subscriptions buttons_, questSignals_;
};
void Describe(Fields& f, SagaQuestWidgetController::WheelProgressParams& p);

}  // namespace velkor::meta
