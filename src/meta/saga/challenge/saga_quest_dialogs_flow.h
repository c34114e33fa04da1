#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "meta/forward.h"
#include "meta/saga/challenge/saga_challenge_starter.h"
#include "meta/saga/challenge/saga_result_decorators.h"
#include "sequencer/routing/event_action.h"
#include "ui/dialogs/i_felgan_dialog_displayer.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

namespace velkor::meta {

/// A parameter of the complete dialog, which then has no buttons that lead away from the slot.
inline constexpr std::string_view kGameGoesOn = "GameGoesOn";

/// What the complete dialog answers; with `Replay`, the difficulty is its parameter `DifficultyId`.
enum class SagaDialogResults : uint8_t { Replay, ViewOnMap, DifficultyId };
ENUM_NAMES(SagaDialogResults, Replay, ViewOnMap, DifficultyId)

/// The dialogs that follow a challenge, as the document "SagaClientOptions" chooses them. One for the application, so
/// that a player who leaves the slot from one of them still sees the awards. A restart ends it.
class SagaQuestDialogsFlow {
 public:
  using Dependencies =
      Uses<sequencer::IActionRouter, IChallengeSlot, ui::IFelganDialogDisplayer, ui::IMainController, LevelUpController,
           PlayerPrefs, QuessaSignals, QuestMetaModel, SagaApiController, SagaBILogger, SagaChallengeStarter,
           SagaResultDecoratorsServices, player::UnlockablesManager>;

  INJECT(SagaQuestDialogsFlow(CoroutineRunner& runner, Dependencies services, SagaMapMetaModel& journey,
                              const SagaQuestModel& results, const SagaEventActionFactory& actions,
                              ui::IDialogQueueManager& dialogs, EventManager& events, Named<Logger, "QUEST"> log));

  // Neither offers the next challenge while a bonus game or free spins are left, which the player would leave for it.
  // The offer comes before the next paid spin.
  TaskHandle QuestComplete(SagaChallenge challenge, bool bonusGameFollows = false) {
    return tasks_.Start(CoComplete(std::move(challenge), bonusGameFollows));
  }
  TaskHandle QuestFailed(SagaChallenge challenge, float shareDone, bool bonusGameFollows) {
    return tasks_.Start(CoFail(std::move(challenge), shareDone, bonusGameFollows));
  }
  /// While one of these exists a widget calls `QuestComplete`. Otherwise the flow begins by itself: the widget may be
  /// late or missing, or gone with its slot.
  Subscription LeaveToWidget();

 private:
  using Result = sequencer::EventActionCallbackParams;

  Task<> CoComplete(SagaChallenge challenge, bool bonusGameFollows);
  Task<> CoFail(SagaChallenge challenge, float shareDone, bool bonusGameFollows);
  void FollowQuest();
  void Begin();
  /// Reads one of the options with three positions.
  bool IsOn(int option) const { return option >= 2 || (option == 1 && wasAutoSpinning_); }

  /// A bonus game or free spins are left.
  bool GameGoesOn(bool bonusGameFollows) const;
  /// Comes before a result that may lead away from the slot, or the level's chips would be counted long before its
  /// dialog names them. While the game goes on, nothing leads away.
  TaskHandle ShowLevel(bool gameGoesOn);
  Task<Result> CoShowResult(SagaChallenge challenge, bool gameGoesOn);
  Task<> CoShowZoneComplete(SagaChallenge challenge);
  Task<> CoShowZoneAward();
  Task<> CoShowAward(ui::AwardDialogType type, network::AwardInfo award);
  void ShowBoosters();
  Task<> CoShowZoneUnlock(std::string completedZoneId);
  /// The walk to the next stop, if it has just opened, and its challenge unless the player has asked for the map.
  Task<> CoShowWhatIsNext(SagaNode next, bool isOnMap);
  Task<> CoShowAgain(SagaChallenge failed);
  TaskHandle Offer(std::function<TaskHandle()> offer, bool gameGoesOn);
  Task<> CoJoinUnlessPlaying(SagaChallenge challenge, SagaBiEnum source);
  /// Ends when no dialog is left, whatever has become of this one.
  Task<> CoShow(sequencer::EventAction dialog, std::optional<int> autoCloseOption);

  Dependencies services_;
  SagaMapMetaModel& journey_;
  const SagaQuestModel& results_;
  const SagaEventActionFactory& actions_;
  ui::IDialogQueueManager& dialogs_;
  Logger& log_;
  int numWidgets_ = 0;
  bool wasAutoSpinning_ = false;
  /// The challenge that completed a zone. After a restart, the zone's dialogs follow a later challenge.
  std::optional<SagaChallenge> zoneEnd_;
  std::function<TaskHandle()> postponedOffer_;
  TaskScope tasks_;
  Subscriptions questSignals_, subscriptions_;
};

}  // namespace velkor::meta
