/*
 * Keeps one challenge at a time in quest_ and turns its changes into sequence events that carry
 * the numbers to draw. QuestIntro and later start signals go through ChangeQuest, which clears the
 * old quest and takes the next from the model; changing_ chains these changes so that they run one
 * after another. While an active quest is shown, the listeners in questSignals_ pass its spins,
 * end and cancellation to coroutines on tasks_. InitMeters has to come before the meter can fill.
 * When the dialogs after a finished challenge are over, the widget clears itself unless another
 * quest is active.
 */
#include "meta/saga/challenge/saga_quest_widget_controller.h"

#include "base/containers/collections.h"
#include "base/log/log.h"
#include "engine/scene/game_object.h"
#include "framework/prefs/player_prefs.h"
#include "meta/level_up/level_up_controller.h"
#include "meta/quests/quest_meta_model.h"
#include "meta/quests/quest_views.h"
#include "meta/saga/challenge/challenge_params.h"
#include "meta/saga/challenge/i_challenge_slot.h"
#include "meta/saga/challenge/saga_automatic_start.h"
#include "meta/saga/challenge/saga_quest_dialogs_flow.h"
#include "meta/saga/challenge/saga_widget_buttons.h"
#include "meta/saga/model/challenge_progress.h"
#include "meta/saga/model/saga_map.h"
#include "meta/saga/model/saga_map_meta_model.h"
#include "meta/saga/model/saga_quest_model.h"
#include "sequencer/playback/raise_event.h"
#include "sequencer/routing/game_manifest_model.h"
#include "ui/effects/line_builders.h"
#include "ui/i_slots_tutorial_manager.h"
#include "ui/navigation/i_main_controller.h"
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
                                                     SagaWidgetButtons& buttons, Named<Logger, "QUEST"> log)
    : runner_(runner),
      services_(services),
      quests_(quests),
      journey_(journey),
      buttons_(buttons),
      log_(log),
      tasks_(runner) {
  // Lives as long as the controller, unlike the quest's listeners, so a bet can change while no
  // quest is held. TriggerOnBetChanged then returns at once.
  betChanged_ =
      services.Get<IChallengeSlot>().BetChangedSignal().AddListener([this](int, int) { TriggerOnBetChanged(); });
}

// Expects the wedge on the first target. Until this has run, FillMeter starts nothing and returns
// an empty handle.
void SagaQuestWidgetController::InitMeters(const sequencer::TargetsParams& p) {
  meter_ = p.targets.at(0).Get().Require<ui::SpriteWheelWedge>();
}

void SagaQuestWidgetController::QuestIntro() {
  if (!journey_.Map().IsAvailable()) return;
  ChangeQuest();
  // Subscribed before the automatic start is considered below, so that a quest started from there
  // is heard.
  questStarted_ = quests_.SagaQuestStarted().AddListener([this] { return ChangeQuest(); });
  if (!quests_.GetQuestToDisplay(QuestType::Saga)) services_.Get<SagaAutomaticStart>().Consider();
}

TaskHandle SagaQuestWidgetController::QuestOutro() {
  // Ended first, so that a quest starting during the outro doesn't queue another change behind it
  // and bring the widget back.
  questStarted_.End();
  return changing_ = tasks_.Start(CoChangeQuest(changing_, false));
}

TaskHandle SagaQuestWidgetController::ChangeQuest() {
  log_.Info("QuestChanged Event");
  // The old handle goes in as the change to wait for, and the new one takes its place, so a third
  // change waits for the second.
  return changing_ = tasks_.Start(CoChangeQuest(changing_, true));
}

/// One change at a time. A quest that replaces another is announced twice: as a cancellation and as a start.
Task<> SagaQuestWidgetController::CoChangeQuest(TaskHandle previous, bool showsNext) {
  co_await previous;
  // The second announcement finds its quest already on display and stops here; otherwise the same
  // quest would play its outro and intro again. An outro passes showsNext as false and so gets
  // past this.
  if (showsNext && IsQuestActive() && quest_ == quests_.GetQuestToDisplay(QuestType::Saga)) co_return;
  co_await CoClearQuest();
  if (showsNext) co_await CoInitCurrentQuest();
}

Task<> SagaQuestWidgetController::CoInitCurrentQuest() {
  // CoComplete and CoFail switch the button off, and this switches it on again for the next quest.
  SetTasksButtonEnabled(true);
  quest_ = quests_.GetQuestToDisplay(QuestType::Saga);
  buttons_.SetQuest(quest_);
  if (IsQuestActive()) {
    ListenToQuest();
    co_await Raise(Event::QuestAvailable);
    UpdateToCurrent();
    // Worked out once per quest, and before TriggerOnBetChanged, which sends it along with each
    // change of the bet.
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
  // Kept with the quest's listeners, so clearing them also hands the dialogs back to the flow.
  questSignals_ += services_.Get<SagaQuestDialogsFlow>().LeaveToWidget();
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
  // Uses up a hint that is still due while the quest is held, so that it can't carry over to the
  // next one.
  OnQuestSpinEnded();
  // A cancellation gets here from inside one of the quest's own listeners. A frame later that call
  // has returned, and the listeners can be removed.
  co_await NextFrame();
  log_.Info("Remove Quest Listeners");
  questSignals_.Clear();
  co_await Raise(Event::QuestOutro);
  // Must come before the reset, because FillMeter does nothing without a quest. The outro event
  // above needs the quest too, for its parameters.
  FillMeter(0, 0);
  quest_.reset();
  buttons_.SetQuest(nullptr);
}

// Needs a quest. True also when the challenge names no game or the current screen isn't a game;
// false when the named game is unknown or has no action to compare.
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
    // The minimum itself is enough: with a minimum of 500, a bet of 500 is available and one of
    // 499 isn't. If either amount is missing, no event is raised.
    params.isAvailable = *bet >= *minimum;
    params.isValid = isGameValid_;
    params.chips = *minimum;
  });
}

/// First each task's own progress, then what the challenge wilds gave in one step.
Task<> SagaQuestWidgetController::CoShowSpin(QuestSpinEvent event, bool hasBonusGame) {
  // Points into the event, which the coroutine holds by value, so it stays valid across the waits.
  // Example: task A gains 5, 2 of them from wilds, and task B gains 2, both from wilds. A shows 3
  // as order 0, B has no step of its own, and the wilds show 4 as order 1, on B as the last task
  // they moved.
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
  // Only noted here; the hint waits for OnQuestSpinEnded. A stored 0 makes it due.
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
  // The lambda refers to locals of this method, so it has to run before Raise returns.
  return Raise(Event::QuestTaskDelta, [&](EventParams& params) {
    params.questTaskComplete = task.isComplete;
    params.questTaskCurrent = SumOf(task.counters, &QuestUpdatedTaskCounter::total);
    params.questTaskGoal = SumOf(task.counters, &QuestUpdatedTaskCounter::goal);
    params.progressPercent = task.isComplete ? 1 : ShareDone(task.counters);
    // The position in the progress list, from the distance between pointers: the third task gives
    // 2. Without progress, or when the task isn't listed, it is -1.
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
    // A challenge without a spin count is reported as 0.
    params.remainingSpins = progress.numSpinsRemaining.value_or(0);
    params.progressPercent = MeanShareDone(progress);
  });
}

TaskHandle SagaQuestWidgetController::MainWheelProgress(WheelProgressParams p) {
  if (!quest_) log_.Error("Expecing a Null Reference Exception here");
  // Milliseconds become seconds: 1500 gives 1.5.
  return FillMeter(p.endValue, p.duration / 1000);
}

TaskHandle SagaQuestWidgetController::FillMeter(float percent, float seconds) {
  // Stopped before the checks, so that two fills never move the meter at once and a running one
  // ends even if no new one follows.
  filling_.Stop();
  if (!quest_ || !meter_) return {};
  return filling_ = tasks_.Start(CoFillQuestMeter(runner_, *meter_, quest_->WidgetConfig(), percent, seconds));
}

/// A challenge that the spin has ended needs no hint, and neither does the next one.
void SagaQuestWidgetController::OnQuestSpinEnded() {
  // The exchange comes first in the condition, so the flag is cleared even when the quest is no
  // longer active, and a second call does nothing.
  if (std::exchange(isChallengeWildTutorialDue_, false) && IsQuestActive()) tasks_.Start(CoShowChallengeWildTutorial());
}

Task<> SagaQuestWidgetController::CoShowChallengeWildTutorial() {
  co_await services_.Get<LevelUpController>().DoPendingLevelUp();
  // Looked up after the level-up, since the button may have changed or gone during that wait.
  // Without one the hint is skipped.
  const ui::BaseButton* button = buttons_.TasksButton();
  if (button) services_.Get<ui::ISlotsTutorialManager>().DoSagaChallengeWildTutorial(button->Object());
}

Task<> SagaQuestWidgetController::CoComplete() {
  log_.Info("QuestComplete Event");
  // Taken before the first wait, because the quest may be replaced while the animation plays.
  const SagaChallenge challenge = ChallengeOf(quest_->State());
  SetTasksButtonEnabled(false);
  log_.Info("Saga widget: quest complete flow start");
  // One handle serves two waits: the flow opens its dialogs after the animation, and the
  // listener's task ends with it.
  const TaskHandle animation = Raise(Event::QuestComplete);
  tasks_.Start(CoShowNextQuest(services_.Get<SagaQuestDialogsFlow>().QuestComplete(challenge, animation), true));
  co_await animation;
}

Task<> SagaQuestWidgetController::CoFail() {
  log_.Info("QuestFailed Event");
  const SagaChallenge challenge = ChallengeOf(quest_->State());
  SetTasksButtonEnabled(false);
  // The share reached at the end, or 0 if the quest has no progress.
  const float shareDone = quest_->State().progress ? MeanShareDone(*quest_->State().progress) : 0;
  const TaskHandle animation = Raise(Event::QuestFail);
  tasks_.Start(
      CoShowNextQuest(services_.Get<SagaQuestDialogsFlow>().QuestFailed(challenge, shareDone, animation), false));
  co_await animation;
}

Task<> SagaQuestWidgetController::CoShowNextQuest(TaskHandle dialogs, bool isCompleted) {
  co_await dialogs;
  log_.Info("Saga widget: check if new quest");
  // A quest that started during the dialogs has already queued its own change through
  // questStarted_, so nothing is left to do for it here.
  if (quests_.GetActiveQuest(QuestType::Saga)) {
    log_.Info("Started new quest");
  } else {
    log_.Info("Saga widget: Didn't start a new quest, so clear it.");
    co_await ChangeQuest();
  }
  if (isCompleted && buttons_.ShowMapButton()) Raise(Event::MapButtonIntro);
}

void SagaQuestWidgetController::SetTasksButtonEnabled(bool isEnabled) {
  if (ui::BaseButton* button = buttons_.TasksButton()) button->SetAcceptingInput(isEnabled);
}

// A finished quest stays in quest_ until it is cleared, so a held quest isn't necessarily an
// active one.
bool SagaQuestWidgetController::IsQuestActive() const { return quest_ && quest_->Mode() == QuestMode::Active; }

TaskHandle SagaQuestWidgetController::Raise(Event event, const sequencer::EventParamsOverlay& fill) {
  return sequencer::RaiseEvent(services_, EnumName(event), [&](EventParams& params) {
    if (quest_) AddSagaQuestParams(params, *quest_, journey_.Map());
    // Runs after the quest's parameters, so the caller's values win where both set the same field.
    if (fill) fill(params);
  });
}

}  // namespace velkor::meta
