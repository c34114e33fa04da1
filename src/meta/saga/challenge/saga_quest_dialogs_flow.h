#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "meta/forward.h"
#include "meta/saga/challenge/saga_challenge_starter.h"
#include "meta/saga/challenge/saga_result_decorators.h"
#include "meta/saga/model/saga_quest_model.h"
#include "sequencer/routing/event_action.h"
#include "ui/dialogs/dialog_waits.h"
#include "ui/dialogs/i_felgan_dialog_displayer.h"

#include <cstdint>
#include <optional>
#include <string>
#include <utility>

namespace velkor::meta {

/// What the complete dialog answers; with `Replay`, the difficulty is its parameter `DifficultyId`.
enum class SagaDialogResults : uint8_t { Replay, ViewOnMap, DifficultyId };
ENUM_NAMES(SagaDialogResults, Replay, ViewOnMap, DifficultyId)

/// The dialogs that follow a challenge, as the document "SagaClientOptions" chooses them. One for the application, so
/// that a player who leaves the slot from one of them still sees the awards. A restart ends it.
///
/// They lead away from the slot, so they wait until neither free spins nor a bonus game are left. Neither of these may
/// wait for them.
class SagaQuestDialogsFlow {
 public:
  using Dependencies =
      Uses<IChallengeSlot, ui::DialogServices, ui::IFelganDialogDisplayer, ui::IMainController, ui::IMainView,
           ui::Interruptions, PlayerPrefs, QuestMetaModel, SagaApiController, SagaBILogger, SagaChallengeStarter,
           SagaResultDecoratorsServices, player::UnlockablesManager>;

  INJECT(SagaQuestDialogsFlow(CoroutineRunner& runner, Dependencies services, SagaMapMetaModel& journey,
                              SagaQuestModel& results, const SagaEventActionFactory& actions,
                              ui::IDialogQueueManager& dialogs, EventManager& events, Named<Logger, "QUEST"> log));

  /// Both begin when the widget's animation has ended, or has gone with its slot.
  TaskHandle QuestComplete(SagaChallenge challenge, TaskHandle animation = {});
  TaskHandle QuestFailed(SagaChallenge challenge, float shareDone, TaskHandle animation);
  /// The slot calls it before a paid spin, and waits for the dialogs.
  TaskHandle ShowNow() { return tasks_.Start(CoShowNow()); }
  /// While one of these exists a widget calls `QuestComplete`. Otherwise the flow begins by itself: the widget may be
  /// late or missing, or gone with its slot.
  Subscription LeaveToWidget();

 private:
  using Result = sequencer::EventActionCallbackParams;

  TaskHandle ShowAfterGame(TaskHandle animation, Task<> dialogs);
  Task<> CoShowNow();
  Task<> CoShowAfterGame(TaskHandle previous, TaskHandle animation, Task<> dialogs);
  /// Until the slot waits for the dialogs, or the player may leave the screen.
  Task<> CoWaitForGame() const;
  Task<> CoComplete(SagaChallenge challenge, std::optional<CompletedSagaQuestData> result);
  Task<> CoFail(SagaChallenge challenge, float shareDone);
  void FollowQuest();
  void Begin();
  /// Reads one of the options with three positions.
  bool IsOn(int option) const { return option >= 2 || (option == 1 && wasAutoSpinning_); }

  Task<Result> CoShowResult(SagaChallenge challenge);
  Task<> CoShowZoneComplete(SagaChallenge challenge);
  Task<> CoShowZoneAward();
  Task<> CoShowAward(ui::AwardDialogType type, network::AwardInfo award);
  void ShowBoosters();
  Task<> CoShowZoneUnlock(std::string completedZoneId);
  /// The walk to the next stop, if it has just opened, and its challenge unless the player has asked for the map or is
  /// playing another.
  Task<> CoShowWhatIsNext(SagaNode next, bool isOnMap);
  Task<> CoJoinUnlessPlaying(SagaChallenge challenge, SagaBiEnum source);
  /// Ends when no dialog is left, whatever has become of this one. One that hasn't opened when the player leaves
  /// follows to the next screen, unless one of its buttons, which gives the `answer`, has led there.
  Task<> CoShow(sequencer::EventAction dialog, std::optional<int> autoCloseOption, const Result* answer = nullptr);
  Task<> CoShowOnScreen(sequencer::EventAction dialog, bool& wasLeft);
  /// The slot holds dialogs back, and each container of an award queues its own.
  Task<> CoDrainDuring(TaskHandle showing);

  Dependencies services_;
  SagaMapMetaModel& journey_;
  SagaQuestModel& results_;
  const SagaEventActionFactory& actions_;
  ui::IDialogQueueManager& dialogs_;
  Logger& log_;
  int numWidgets_ = 0;
  bool wasAutoSpinning_ = false;
  /// The challenge that completed a zone. After a restart, the zone's dialogs follow a later challenge.
  std::optional<SagaChallenge> zoneEnd_;
  bool slotWaits_ = false;
  TaskHandle showing_;
  TaskScope tasks_;
  Subscriptions questSignals_, subscriptions_;
};

}  // namespace velkor::meta
