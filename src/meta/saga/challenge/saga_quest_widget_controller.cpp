#include "meta/saga/challenge/saga_quest_widget_controller.h"

#include "base/containers/collections.h"
#include "base/log/log.h"
#include "engine/scene/game_object.h"
#include "framework/event_manager.h"
#include "framework/prefs/player_prefs.h"
#include "meta/level_up/level_up_controller.h"
#include "meta/quests/quest_meta_model.h"
#include "meta/quests/quest_views.h"
#include "meta/saga/challenge/challenge_params.h"
#include "meta/saga/challenge/i_challenge_slot.h"
#include "meta/saga/challenge/saga_quest_dialogs_flow.h"
#include "meta/saga/model/challenge_progress.h"
#include "meta/saga/model/saga_bi_logger.h"
#include "meta/saga/model/saga_event_action_factory.h"
#include "meta/saga/model/saga_map.h"
#include "meta/saga/model/saga_map_meta_model.h"
#include "meta/saga/model/saga_meta_model.h"
#include "meta/saga/model/saga_quest_model.h"
#include "player/unlockables_manager.h"
#include "sequencer/playback/raise_event.h"
#include "sequencer/routing/game_manifest_model.h"
#include "sequencer/routing/i_action_router.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/effects/line_builders.h"
#include "ui/i_slots_tutorial_manager.h"
#include "ui/navigation/i_main_controller.h"
#include "ui/view_locker_manager.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::meta {

using sequencer::EventParams;
using Event = QuestWidgetSequenceEnum;

void Describe(Fields& f, SagaQuestWidgetController::WheelProgressParams& p) {
  Describe(f, static_cast<sequencer::TargetsParams&>(p));
  f("Duration", p.duration)("EndValue", p.endValue);
}

SagaQuestWidgetController::SagaQuestWidgetController(CoroutineRunner& runner, Dependencies services,
                                                     QuestMetaModel& quests, const SagaMapMetaModel& journey,
                                                     Named<Logger, "QUEST"> log)
    : runner_(runner), services_(services), quests_(quests), journey_(journey), log_(log), tasks_(runner) {
  betChanged_ =
      services.Get<IChallengeSlot>().BetChangedSignal().AddListener([this](int, int) { TriggerOnBetChanged(); });
}

void SagaQuestWidgetController::InitQuestTasks(const sequencer::TargetsParams& p) {
  buttons_.Clear();
  tasksButton_ = p.targets.at(0).Get().GetOrAddComponent<ui::BaseButton>();
  buttons_ += tasksButton_->ButtonPressedEvent().AddListener([this] { OnPress(); });
  if (p.targets.size() < 2) return;
  mapButton_ = p.targets[1].Get().GetOrAddComponent<ui::BaseButton>();
  mapButton_->Object().SetActive(services_.Get<SagaMetaModel>().FurthestFinishedLocation().has_value());
  buttons_ += mapButton_->ButtonPressedEvent().AddListener([this] {
    services_.Get<SagaBILogger>().LogTapWidget(EnumName(SagaBiEnum::map));
    services_.Get<SagaChallengeStarter>().ShowMap(SagaBiEnum::map);
  });
  auto& locker = services_.Get<ui::ViewLockerManager>();
  buttons_ += locker.LockViewSignal().AddListener([this] { FollowViewLock(); });
  buttons_ += locker.UnlockViewSignal().AddListener([this] { FollowViewLock(); });
}

void SagaQuestWidgetController::FollowViewLock() {
  if (mapButton_) mapButton_->SetButtonEnabled(!services_.Get<ui::ViewLockerManager>().IsLocked());
}

void SagaQuestWidgetController::InitMeters(const sequencer::TargetsParams& p) {
  meter_ = p.targets.at(0).Get().Require<ui::SpriteWheelWedge>();
}

void SagaQuestWidgetController::QuestIntro() {
  if (!journey_.Map().IsAvailable()) return;
  ChangeQuest();
  questStarted_ = quests_.SagaQuestStarted().AddListener([this] { return ChangeQuest(); });
  if (!quests_.GetQuestToDisplay(QuestType::Saga)) ConsiderAutomaticStart();
}

TaskHandle SagaQuestWidgetController::QuestOutro() {
  questStarted_.End();
  return changing_ = tasks_.Start(CoChangeQuest(changing_, false));
}

TaskHandle SagaQuestWidgetController::ChangeQuest() {
  log_.Info("QuestChanged Event");
  return changing_ = tasks_.Start(CoChangeQuest(changing_, true));
}

/// One change at a time. A quest that replaces another is announced twice: as a cancellation and as a start.
Task<> SagaQuestWidgetController::CoChangeQuest(TaskHandle previous, bool showsNext) {
  co_await previous;
  if (showsNext && IsQuestActive() && quest_ == quests_.GetQuestToDisplay(QuestType::Saga)) co_return;
  co_await CoClearQuest();
  if (showsNext) co_await CoInitCurrentQuest();
}

Task<> SagaQuestWidgetController::CoInitCurrentQuest() {
  if (tasksButton_) tasksButton_->SetAcceptingInput(true);
  quest_ = quests_.GetQuestToDisplay(QuestType::Saga);
  if (IsQuestActive()) {
    ListenToQuest();
    co_await Raise(Event::QuestAvailable);
    UpdateToCurrent();
    isGameValid_ = IsInRequiredGame();
    if (!isGameValid_) co_await Raise(Event::QuestInvalidGame);
    TriggerOnBetChanged();
  } else {
    co_await Raise(Event::QuestNoneAvailable);
  }
  co_await Raise(Event::QuestIntro);
}

void SagaQuestWidgetController::ListenToQuest() {
  log_.Info("Add Quest Listeners");
  questSignals_ += quest_->SpinEventSignal().AddListener(
      [this](const QuestSpinEvent& event, const network::Balances&, bool hasBonusGame) {
        return tasks_.Start(CoShowSpin(event, hasBonusGame));
      });
  questSignals_ += quest_->QuestCompletedSignal().AddListener([this] { return tasks_.Start(CoComplete()); });
  questSignals_ += quest_->QuestExpiredSignal().AddListener([this] { return tasks_.Start(CoFail()); });
  questSignals_ += quest_->QuestCancelledSignal().AddListener([this] { return ChangeQuest(); });
  questSignals_ += quest_->SpinEndedSignal().AddListener([this] {
    OnQuestSpinEnded();
    return TaskHandle();
  });
}

Task<> SagaQuestWidgetController::CoClearQuest() {
  if (!quest_) co_return;
  OnQuestSpinEnded();
  co_await NextFrame();
  log_.Info("Remove Quest Listeners");
  questSignals_.Clear();
  co_await Raise(Event::QuestOutro);
  FillMeter(0, 0);
  quest_.reset();
}

bool SagaQuestWidgetController::IsInRequiredGame() const {
  const sequencer::EventAction* screen = services_.Get<ui::IMainController>().GetCurrentAction();
  const auto [location, difficultyId] = ChallengeOf(quest_->State());
  const std::optional<std::string> required = journey_.GetRequiredGame(location, difficultyId);
  if (!required || !screen || screen->system != sequencer::EventActionSystem::Game) return true;
  const auto game = services_.Get<sequencer::GameManifestModel>().GetFromGameName(*required);
  if (!game) log_.Error("The challenge names the unknown game '{}'.", *required);
  return game && game->eventAction && game->eventAction->actionId == screen->actionId;
}

void SagaQuestWidgetController::TriggerOnBetChanged() {
  if (!IsQuestActive()) return;
  const auto [location, difficultyId] = ChallengeOf(quest_->State());
  const std::optional<Decimal> bet = services_.Get<IChallengeSlot>().TotalBet();
  const std::optional<Decimal> minimum = journey_.GetMinBet(location, difficultyId);
  if (!bet || !minimum) return;
  sequencer::RaiseEvent(services_, EnumName(Event::OnBetChanged), [&](EventParams& params) {
    params.isAvailable = *bet >= *minimum;
    params.isValid = isGameValid_;
    params.chips = *minimum;
  });
}

/// First each task's own progress, then what the challenge wilds gave in one step.
Task<> SagaQuestWidgetController::CoShowSpin(QuestSpinEvent event, bool hasBonusGame) {
  bonusGameFollows_ = hasBonusGame;
  const QuestSpinUpdatedTask* wildTask = nullptr;
  int wildTotal = 0, order = 0;
  for (const QuestSpinUpdatedTask& task : event.updatedTasks) {
    const int delta = SumOf(task.counters, &QuestUpdatedTaskCounter::delta);
    if (delta < 1) continue;
    const int wild = SumOf(task.counters, &QuestUpdatedTaskCounter::challengeWildDelta);
    wildTotal += wild;
    if (wild > 0) wildTask = &task;
    if (delta > wild) co_await DoQuestTaskDelta(task, false, delta - wild, order++);
  }
  if (wildTask) co_await DoQuestTaskDelta(*wildTask, true, wildTotal, order++);
  if (order > 0) co_await Raise(Event::QuestSpinEventDelta);
  if (wildTask && !hasBonusGame)
    isChallengeWildTutorialDue_ = services_.Get<PlayerPrefs>().GetInt(PlayerPrefsKey::firstTimeInChallengeWild) == 0;
  UpdateToCurrent();
}

TaskHandle SagaQuestWidgetController::DoQuestTaskDelta(const QuestSpinUpdatedTask& task, bool isChallengeWild,
                                                       int quantity, int order) {
  if (!quest_) return {};
  const auto [location, difficultyId] = ChallengeOf(quest_->State());
  // By the quest's id, because it is no longer in progress when this spin has ended it.
  const SagaChallengeDifficultyConfig* config = journey_.Map().FindQuestDefinition(location.zoneId, quest_->QuestId());
  const auto* known = config ? FindBy(config->tasks, task.taskId, &SagaChallengeDiffcultyTaskConfig::taskId) : nullptr;
  const SagaTaskTypeConfig* type = known ? journey_.Map().Config().taskTypes.Find(known->type) : nullptr;
  if (!type) {
    log_.Error("The documents of {} lack the task '{}' of the difficulty '{}', or its type.", location.ToString(),
               task.taskId, difficultyId);
    return {};
  }
  const std::optional<QuestProgress>& progress = quest_->State().progress;
  const QuestTask* listed = progress ? FindBy(progress->tasks, task.taskId, &QuestTask::taskId) : nullptr;
  return Raise(Event::QuestTaskDelta, [&](EventParams& params) {
    params.questTaskComplete = task.isComplete;
    params.questTaskCurrent = SumOf(task.counters, &QuestUpdatedTaskCounter::total);
    params.questTaskGoal = SumOf(task.counters, &QuestUpdatedTaskCounter::goal);
    params.progressPercent = task.isComplete ? 1 : ShareDone(task.counters);
    params.questTaskIndex = listed ? static_cast<int>(listed - progress->tasks.data()) : -1;
    params.questTaskOrder = order;
    params.questTaskId = task.taskId;
    params.questTaskIsChallengeWild = isChallengeWild;
    params.questTaskDelta = quantity;
    params.key = known->calloutKey;
    params.prefabBundle = type->iconPrefab.bundle;
    params.prefabAsset = type->iconPrefab.asset;
  });
}

void SagaQuestWidgetController::UpdateToCurrent() {
  if (!quest_ || !quest_->State().progress) return;
  const QuestProgress& progress = *quest_->State().progress;
  Raise(Event::QuestTotalDisplay, [&progress](EventParams& params) {
    params.remainingSpins = progress.numSpinsRemaining.value_or(0);
    params.progressPercent = MeanShareDone(progress);
  });
}

TaskHandle SagaQuestWidgetController::MainWheelProgress(WheelProgressParams p) {
  if (!quest_) log_.Error("Expecing a Null Reference Exception here");
  return FillMeter(p.endValue, p.duration / 1000);
}

TaskHandle SagaQuestWidgetController::FillMeter(float percent, float seconds) {
  filling_.Stop();
  if (!quest_ || !meter_) return {};
  return filling_ = tasks_.Start(CoFillQuestMeter(runner_, *meter_, quest_->WidgetConfig(), percent, seconds));
}

void SagaQuestWidgetController::OnQuestSpinEnded() {
  if (isChallengeWildTutorialDue_) tasks_.Start(CoShowChallengeWildTutorial());
}

Task<> SagaQuestWidgetController::CoShowChallengeWildTutorial() {
  co_await services_.Get<LevelUpController>().DoPendingLevelUp();
  if (tasksButton_) services_.Get<ui::ISlotsTutorialManager>().DoSagaChallengeWildTutorial(tasksButton_->Object());
}

Task<> SagaQuestWidgetController::CoComplete() {
  log_.Info("QuestComplete Event");
  const SagaChallenge challenge = ChallengeOf(quest_->State());
  if (tasksButton_) tasksButton_->SetAcceptingInput(false);
  log_.Info("Saga widget: quest complete flow start");
  co_await Raise(Event::QuestComplete);
  co_await services_.Get<SagaQuestDialogsFlow>().QuestComplete(challenge, bonusGameFollows_);
  log_.Info("Saga widget: drain queue");
  co_await services_.Get<ui::IDialogQueueManager>().DrainSuppressionQueue();
  co_await Until([this] { return !quests_.IsUpdating(); });

  log_.Info("Saga widget: check if new quest");
  if (quests_.GetActiveQuest(QuestType::Saga)) {
    log_.Info("Started new quest");
  } else {
    log_.Info("Saga widget: Didn't start a new quest, so clear it.");
    co_await ChangeQuest();
  }
  if (!mapButton_ || mapButton_->Object().IsActive()) co_return;
  mapButton_->Object().SetActive(true);
  Raise(Event::MapButtonIntro);
}

Task<> SagaQuestWidgetController::CoFail() {
  log_.Info("QuestFailed Event");
  const SagaChallenge challenge = ChallengeOf(quest_->State());
  if (tasksButton_) tasksButton_->SetAcceptingInput(false);
  co_await Raise(Event::QuestFail);
  const float shareDone = quest_->State().progress ? MeanShareDone(*quest_->State().progress) : 0;
  co_await services_.Get<SagaQuestDialogsFlow>().QuestFailed(challenge, shareDone, bonusGameFollows_);
  if (!quests_.GetActiveQuest(QuestType::Saga)) co_await ChangeQuest();
}

void SagaQuestWidgetController::ConsiderAutomaticStart() {
  const SagaClientOptionsConfig& options = journey_.Map().Options();
  if (!services_.Get<player::UnlockablesManager>().IsGameOrMetaFeatureUnlock("Saga")) {
    if (!options.autoStartAfterUnlock) return;
    levelUp_ = services_.Get<EventManager>().levelUpSignal.AddListener(
        [this](int level, const network::Balances&) { CheckLevel(level); });
    log_.Info("Hiding saga widget because saga is not unlocked");
    Raise("Disable");
  } else if (options.autoStartIfLevelOneUnlock && services_.Get<ui::ISlotsTutorialManager>().PlayerIsLevelOne()) {
    tasks_.Start(CoStartFirstQuest(false, SagaBiEnum::levelzero));
  } else if (options.autoStartOnSession && !std::exchange(services_.Get<SagaWidgetSession>().hasAutoStarted, true)) {
    tasks_.Start(CoStartFirstQuest(true, SagaBiEnum::session));
  }
}

void SagaQuestWidgetController::CheckLevel(int level) {
  log_.Info("Checking saga unlock after level up");
  if (!services_.Get<player::UnlockablesManager>().IsGameOrMetaFeatureUnlock("Saga", level)) return;
  log_.Info("Saga unlock!");
  tasks_.Start(CoStartFirstQuest(true, SagaBiEnum::tutorial));
  levelUp_.End();
}

Task<> SagaQuestWidgetController::CoStartFirstQuest(bool showsTutorial, SagaBiEnum source) {
  const SagaNode target = journey_.GetFurthestPlayableLocation();
  log_.Info("Force starting first saga quest");
  const std::vector<std::string> difficultyIds = journey_.Map().GetAllDifficultyIds(target);
  if (difficultyIds.empty()) co_return;
  auto& starter = services_.Get<SagaChallengeStarter>();
  const bool hasJoined = co_await starter.CoJoin({target, difficultyIds.front()}, std::string(EnumName(source)));
  if (hasJoined) log_.Info("Showing saga widget and starting shroud");
  if (!showsTutorial || target != journey_.Map().GetFirstNode()) co_return;
  if (hasJoined && tasksButton_) services_.Get<ui::ISlotsTutorialManager>().DoSagaTutorial(tasksButton_->Object());
  co_await Raise("Enable");  // also without a challenge, so that the player can start one
}

void SagaQuestWidgetController::OnPress() {
  if (Contains(services_.Get<ui::ViewLockerManager>().Holders(), ui::LockerResponsible::SlotTutorial)) return;
  auto& prefs = services_.Get<PlayerPrefs>();
  if (prefs.GetInt(PlayerPrefsKey::did_finish_first_saga_challenge) == 0)
    prefs.SetInt(PlayerPrefsKey::saga_challenge_FTUE_Index, 1);
  const auto [location, difficultyId] =
      IsQuestActive() ? ChallengeOf(quest_->State()) : SagaChallenge{journey_.TargetLocation(), {}};
  const SagaBiEnum source = IsQuestActive() ? SagaBiEnum::task : SagaBiEnum::ingame;
  services_.Get<sequencer::IActionRouter>().StartAction(
      services_.Get<SagaEventActionFactory>().GetSagaChallengeDialogEventAction(location, EnumName(source),
                                                                                difficultyId));
  services_.Get<SagaBILogger>().LogTapWidget(EnumName(SagaBiEnum::widget));
}

bool SagaQuestWidgetController::IsQuestActive() const { return quest_ && quest_->Mode() == QuestMode::Active; }

TaskHandle SagaQuestWidgetController::Raise(Event event, const sequencer::EventParamsOverlay& fill) {
  return Raise(EnumName(event), fill);
}

TaskHandle SagaQuestWidgetController::Raise(std::string_view event, const sequencer::EventParamsOverlay& fill) {
  return sequencer::RaiseEvent(services_, event, [&](EventParams& params) {
    if (quest_) AddSagaQuestParams(params, *quest_, journey_.Map());
    if (fill) fill(params);
  });
}

}  // namespace velkor::meta
