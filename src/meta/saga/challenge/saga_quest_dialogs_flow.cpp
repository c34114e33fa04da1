/*
 * Leads the player through the dialogs after a challenge has ended, won or lost. `QuestComplete`
 * and `QuestFailed` log the end at once and then queue a sequence, which waits for the sequence
 * before it, the animation, the game and a free screen. A win goes from the result to the zone's
 * end, boosters, the next zone and the next challenge; a loss may offer the same challenge again.
 * The sequences share `zoneEnd_` and the flags in `journey_`, which are cleared as their dialogs
 * come up. Every dialog opened by `CoShow` is shown again if a change of screen swallowed it.
 */
#include "meta/saga/challenge/saga_quest_dialogs_flow.h"

#include "base/log/log.h"
#include "framework/event_manager.h"
#include "framework/prefs/player_prefs.h"
#include "meta/quests/quest_meta_model.h"
#include "meta/saga/challenge/i_challenge_slot.h"
#include "meta/saga/challenge/saga_result_decorators.h"
#include "meta/saga/model/saga_api_controller.h"
#include "meta/saga/model/saga_bi_logger.h"
#include "meta/saga/model/saga_event_action_factory.h"
#include "meta/saga/model/saga_map.h"
#include "meta/saga/model/saga_map_meta_model.h"
#include "player/unlockables_manager.h"
#include "sequencer/init_data.h"
#include "sequencer/params/event_params_overlays.h"
#include "sequencer/routing/i_action_router.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/dialogs/interruptions.h"
#include "ui/hud/i_main_view.h"
#include "ui/navigation/i_main_controller.h"

namespace velkor::meta {

using sequencer::EventAction;

namespace {

// Gives a copy of the dialog's action that carries the zone's logo and id, and the difficulty if
// there is one, as the base data of its events. The action passed in stays as it was.
EventAction WithZone(const EventAction& dialog, const SagaMapZoneConfig& zone,
                     std::optional<std::string> difficultyId) {
  auto data = std::make_shared<sequencer::InitData>();
  data->baseData = sequencer::ZoneCompleteEventParamsOverlay{zone.zoneLogo.bundle, zone.zoneLogo.asset, zone.zoneId,
                                                             std::move(difficultyId)};
  return dialog.WithInitData(std::move(data));
}

}  // namespace

SagaQuestDialogsFlow::SagaQuestDialogsFlow(CoroutineRunner& runner, Dependencies services, SagaMapMetaModel& journey,
                                           SagaQuestModel& results, const SagaEventActionFactory& actions,
                                           ui::IDialogQueueManager& dialogs, EventManager& events,
                                           Named<Logger, "QUEST"> log)
    : services_(services),
      journey_(journey),
      results_(results),
      actions_(actions),
      dialogs_(dialogs),
      log_(log),
      tasks_(runner) {
  // Takes any arguments, so that one lambda fits signals of different types. It stops the running
  // sequence along with those queued behind it, as all are tasks of the same scope.
  const auto cancel = [this](const auto&...) {
    tasks_.StopAll();
    return TaskHandle();
  };
  subscriptions_ += events.restartAppNoStartup.AddListener(cancel);
  subscriptions_ += events.restartAppWithLoadAndStartup.AddListener(cancel);
  subscriptions_ += events.restartAppWithStartup.AddListener(cancel);
  subscriptions_ += events.resetSagaStateSignal.AddListener([this, cancel] {  // for another player
    // The other signals keep the remembered zone end, but it must not pass to another player.
    zoneEnd_.reset();
    cancel();
  });
  subscriptions_ += services.Get<QuestMetaModel>().SagaQuestStarted().AddListener([this] {
    FollowQuest();
    return TaskHandle();
  });
}

// While at least one of the returned subscriptions is alive, a completed quest isn't handled here,
// since a widget does that itself. It is a count and not a flag because widgets may overlap: with
// two, the end of the first leaves 1, and the flow still stays out.
Subscription SagaQuestDialogsFlow::LeaveToWidget() {
  ++numWidgets_;
  return Subscription([this] { --numWidgets_; });
}

void SagaQuestDialogsFlow::FollowQuest() {
  // Cleared before the check, so that the quest before is let go even when no new one is active.
  questSignals_.Clear();
  QuestModel* quest = results_.GetActiveSagaQuest().get();
  if (!quest) return;
  // The plain pointer is enough: the listener is called by the quest's own signal, so the quest
  // exists whenever it runs.
  questSignals_ += quest->QuestCompletedSignal().AddListener([this, quest] {
    if (numWidgets_ == 0) QuestComplete(ChallengeOf(quest->State()));
    return TaskHandle();
  });
}

// The analytics don't wait for the dialogs, since the player may end the program before.

TaskHandle SagaQuestDialogsFlow::QuestComplete(SagaChallenge challenge, TaskHandle animation) {
  const SagaNode& location = challenge.location;
  auto& analytics = services_.Get<SagaBILogger>();
  analytics.LogFinishChallenge(location, challenge.difficultyId, true, results_.completedSagaQuest, {});
  const SagaMap& map = journey_.Map();
  // A node that has left the map has no next one, and the map must not be asked for it.
  const std::optional<SagaNode> next = map.HasNode(location) ? map.GetNextLocation(location) : std::nullopt;
  // A zone counts as unlocked only when its predecessor's last node is done and the map goes on
  // after it.
  if (next && location.nodeId == map.GetZoneConfig(location.zoneId).lastNodeId) analytics.LogUnlockZoneId(next->zoneId);
  // The result is copied into the coroutine now, since another challenge may overwrite the shared
  // one before this sequence has its turn.
  return ShowAfterGame(std::move(animation), CoComplete(std::move(challenge), results_.completedSagaQuest));
}

TaskHandle SagaQuestDialogsFlow::QuestFailed(SagaChallenge challenge, float shareDone, TaskHandle animation) {
  services_.Get<SagaBILogger>().LogFinishChallenge(challenge.location, challenge.difficultyId, false, {},
                                                   results_.failedSagaQuest);
  return ShowAfterGame(std::move(animation), CoFail(std::move(challenge), shareDone));
}

TaskHandle SagaQuestDialogsFlow::ShowAfterGame(TaskHandle animation, Task<> dialogs) {
  // One that was asked for during the spin is out of date.
  dialogs_.RemoveQueuedDialog(EventAction(sequencer::EventActionSystem::Dialog, "LunetDialog", "SagaChallengeDialog"));
  // The old handle is copied into the new task before the member is replaced, which makes a chain:
  // if B ends while A's dialogs are open, B waits for A, and a later C waits for B. `showing_` is
  // always the last, so waiting for it means waiting for all.
  return showing_ = tasks_.Start(CoShowAfterGame(showing_, std::move(animation), std::move(dialogs)));
}

Task<> SagaQuestDialogsFlow::CoShowAfterGame(TaskHandle previous, TaskHandle animation, Task<> dialogs) {
  // Held for the life of the coroutine, the waits included, and let go even when the task is
  // stopped.
  const Subscription prizeHeldBack = services_.Get<ui::IMainView>().HoldMeters();
  co_await previous;
  co_await animation;
  // The game comes before the free screen, since a spin still running could bring up something of
  // its own.
  co_await CoWaitForGame();
  co_await services_.Get<ui::Interruptions>().CoWaitForFreeScreen();
  co_await std::move(dialogs);
  // The next spin counts for the challenge that the player has started.
  const auto& quests = services_.Get<QuestMetaModel>();
  co_await Until([&quests] { return !quests.IsUpdating(); });
}

Task<> SagaQuestDialogsFlow::CoShowNow() {
  if (!showing_.IsRunning()) co_return;
  // The caller stands still until the dialogs are done, while they would wait for the slot to come
  // to rest. The flag breaks that circle.
  slotWaits_ = true;
  // Takes the flag back on every way out, also when the waiting coroutine is stopped.
  const Subscription waiting([this] { slotWaits_ = false; });
  // The spin holds back one that was still loading when it began.
  dialogs_.DrainSuppressionQueue();
  co_await showing_;
}

Task<> SagaQuestDialogsFlow::CoWaitForGame() const {
  const auto& slot = services_.Get<IChallengeSlot>();
  const auto& screens = services_.Get<ui::IMainController>();
  // The flag replaces only the test for rest; a change of screen is waited for in any case.
  co_await Until([&] { return !screens.IsTransitioning() && (slotWaits_ || slot.IsAtRest()); });
}

// Called first by both endings, so a lost challenge also counts as the first one finished. A
// stored 0 sets the index to 2 and becomes 1; a 1 changes nothing on the next call; a 2 sets the
// index to 3.
void SagaQuestDialogsFlow::Begin() {
  wasAutoSpinning_ = services_.Get<IChallengeSlot>().PlaysAutomatically();
  auto& prefs = services_.Get<PlayerPrefs>();
  const int finished = prefs.GetInt(PlayerPrefsKey::did_finish_first_saga_challenge);
  if (finished == 0) {
    prefs.SetInt(PlayerPrefsKey::saga_challenge_FTUE_Index, 2);
    prefs.SetInt(PlayerPrefsKey::did_finish_first_saga_challenge, 1);
  } else if (finished == 2) {
    prefs.SetInt(PlayerPrefsKey::saga_challenge_FTUE_Index, 3);
  }
}

Task<> SagaQuestDialogsFlow::CoComplete(SagaChallenge challenge, std::optional<CompletedSagaQuestData> result) {
  results_.completedSagaQuest = std::move(result);  // the next challenge may have ended meanwhile
  Begin();

  const SagaMap& map = journey_.Map();
  // A copy, so the whole sequence follows the same options even if the map's change while a dialog
  // is open.
  const SagaClientOptionsConfig options = map.Options();
  const SagaNode& location = challenge.location;
  // Without its node there is no dialog for the result and no next challenge, but the awards are
  // still shown.
  if (!map.HasNode(location)) {
    log_.Error("The completed {} is not on the map.", location.ToString());
    if (const auto& completed = results_.completedSagaQuest)
      co_await CoShowAward(ui::AwardDialogType::FelganAward, completed->award.awardEvent);
    co_await CoShowZoneAward();
    co_return;
  }
  // Remembers which challenge ended the zone, and keeps the first one. If the sequence is
  // cancelled before the zone's dialogs, a completion in zone 2 later finds the challenge of zone
  // 1 here and shows the right zone.
  if (!zoneEnd_ && (journey_.sagaZoneComplete || journey_.unlockedSagaZone)) zoneEnd_ = challenge;
  const std::optional<SagaNode> next = map.GetNextLocation(location);
  // The mini map's animation begins with the state before the completion.
  journey_.nodeStateA = journey_.GetNodeClientState(location);
  journey_.difficultyForAnimation = challenge.difficultyId;
  if (next) journey_.nodeStateB = journey_.GetNodeClientState(*next);

  log_.Info("Saga widget: getting saga state");
  // Asked only after both states above are taken, because the reply may change what the map tells
  // of these nodes.
  co_await services_.Get<SagaApiController>().GetSagaZones({location.zoneId});

  log_.Info("Saga widget: start complete dialog");
  const Result answer = co_await CoShowResult(challenge);
  // Takes the remembered challenge and empties the member in one step; without one, the challenge
  // just completed is used.
  const SagaChallenge zoneEnd = std::exchange(zoneEnd_, {}).value_or(challenge);
  // The option is tested first, so the flag is used up only when the dialog is really shown.
  if (options.showZoneCompleteAwardDialog && std::exchange(journey_.sagaZoneComplete, false))
    co_await CoShowZoneComplete(zoneEnd);
  if (options.showBoosterAwardingFelganDialog) ShowBoosters();
  if (options.showZoneUnlockDialog && std::exchange(journey_.unlockedSagaZone, false))
    co_await CoShowZoneUnlock(zoneEnd.location.zoneId);
  // A replay ends the sequence here: neither the mini map nor the next challenge follows. Without
  // a difficulty in the answer, an empty one is passed on.
  if (answer.result == EnumName(SagaDialogResults::Replay)) {
    const Json* difficulty = answer.params.Find(EnumName(SagaDialogResults::DifficultyId));
    const std::string_view difficultyId = difficulty ? difficulty->AsText("") : "";
    co_await CoShow(actions_.GetSagaChallengeDialogEventAction(location, EnumName(SagaBiEnum::popup), difficultyId),
                    {});
    co_return;
  }
  // The last node of the map leads to the dialog for the whole saga, as there is nothing more to
  // offer.
  if (!next) {
    co_await CoShow(actions_.GetSagaCompleteAllDialogEventAction(), options.autoDismissFinalNodeDialog);
    co_return;
  }
  // Searched from the next node on, so the node on offer can be a different one from the neighbour
  // whose state was kept for the mini map.
  const SagaNode offered = journey_.FindUnfinishedLocation(*next);
  co_await CoShowWhatIsNext(offered, answer.result == EnumName(SagaDialogResults::ViewOnMap));
  co_await dialogs_.DrainSuppressionQueue();  // the boosters may have been the last
  if (IsOn(options.autoStartAfterSuccess))
    co_await CoJoinUnlessPlaying({offered, journey_.GetNodeMaxPlayableDifficultyId(offered)}, SagaBiEnum::success_auto);
}

Task<SagaQuestDialogsFlow::Result> SagaQuestDialogsFlow::CoShowResult(SagaChallenge challenge) {
  const SagaClientOptionsConfig& options = journey_.Map().Options();
  EventAction dialog = actions_.GetSagaCompleteDialogEventAction(challenge.location, challenge.difficultyId);
  if (const auto& completed = results_.completedSagaQuest) {
    const auto& items = completed->award.awardEvent.items;
    // The parameter is set only if the first group of the award has something in it; otherwise the
    // dialog's own default holds.
    if (!items.empty() && !items.front().items.empty())
      dialog.actionParams["AutoAdvance"] = IsOn(options.autoDismissAwardsDialog);
  }
  // Shared with the callback, which may still be called after this coroutine has been stopped. A
  // null result is stored as an empty one, which `CoShow` takes as no answer.
  const auto answer = std::make_shared<Result>();
  dialog.callback = [answer](const Result* result) { *answer = result ? *result : Result(); };
  co_await CoShow(std::move(dialog), options.autoDismissSuccessDialog, answer.get());
  co_return *answer;
}

Task<> SagaQuestDialogsFlow::CoShowZoneComplete(SagaChallenge challenge) {
  const SagaMap& map = journey_.Map();
  const SagaMapZoneConfig& zone = map.GetZoneConfig(challenge.location.zoneId);
  co_await CoShow(WithZone(actions_.GetSagaZoneCompleteDialogEventAction(), zone, challenge.difficultyId),
                  map.Options().autoDismissZoneCompleteAwardDialog);
  co_await CoShowZoneAward();
}

Task<> SagaQuestDialogsFlow::CoShowZoneAward() {
  // Taken out of the model as it is read, so the award is shown once, whichever of the two callers
  // comes first.
  std::optional<network::AwardInfo> award = std::exchange(journey_.sagaZoneCompleteAward, {});
  if (award) co_await CoShowAward(ui::AwardDialogType::SagaZoneComplete, *std::move(award));
}

Task<> SagaQuestDialogsFlow::CoShowAward(ui::AwardDialogType type, network::AwardInfo award) {
  co_await CoDrainDuring(services_.Get<ui::IFelganDialogDisplayer>().ShowAward(type, std::move(award)));
}

void SagaQuestDialogsFlow::ShowBoosters() {
  // The option lets boosters be shown to players who haven't unlocked their inventory yet.
  if (journey_.Map().Options().showBoosterAwardingBeforeUnlocking ||
      services_.Get<player::UnlockablesManager>().IsGameOrMetaFeatureUnlock("BoostInventory"))
    ShowSagaBoosterAward(services_);
}

Task<> SagaQuestDialogsFlow::CoShowZoneUnlock(std::string completedZoneId) {
  const SagaMap& map = journey_.Map();
  const std::optional<std::string> zoneId = map.GetNextZoneId(completedZoneId);
  // After the last zone there is none to unlock, so nothing is shown.
  if (!zoneId) co_return;
  co_await CoShow(WithZone(actions_.GetSagaZoneUnlockDialogEventAction(), map.GetZoneConfig(*zoneId), {}),
                  map.Options().autoDismissZoneUnlockDialog);
}

Task<> SagaQuestDialogsFlow::CoShowWhatIsNext(SagaNode next, bool isOnMap) {
  const SagaClientOptionsConfig options = journey_.Map().Options();
  // If the next node was still locked then, this completion has opened the way to it, and that is
  // what the mini map shows.
  const bool isNewWay = journey_.nodeStateB && journey_.nodeStateB->isLocked;  // before the completion
  if (options.showMiniMapDialog && isNewWay)
    co_await CoShow(actions_.GetSagaMiniMapDialogEventAction(), options.autoDismissMiniMapDialog);
  // The next challenge would cover the map that the player has asked to see.
  if (isOnMap || results_.GetActiveSagaQuest() || !IsOn(options.showChallengeAfterSuccess)) co_return;
  EventAction dialog = actions_.GetSagaChallengeDialogEventAction(next, EnumName(SagaBiEnum::popup));
  dialog.actionParams[EnumName(SagaParamKeys::DelaySeconds)] = 0.0;
  co_await CoShow(std::move(dialog), options.autoDismissNextChallengeDialog);
}

Task<> SagaQuestDialogsFlow::CoFail(SagaChallenge challenge, float shareDone) {
  Begin();
  const SagaClientOptionsConfig options = journey_.Map().Options();
  const auto& [location, difficultyId] = challenge;
  auto data = std::make_shared<sequencer::InitData>();
  // The share becomes whole percents, cut off and not rounded: 0.756 gives 75.
  data->baseData = [shareDone](sequencer::EventParams& params) { params.count = static_cast<int>(shareDone * 100); };
  co_await CoShow(actions_.GetSagaFailedDialogEventAction(location, difficultyId).WithInitData(std::move(data)),
                  options.autoDismissFailureDialog);
  if (IsOn(options.showChallengeAfterFailure)) {
    co_await CoShow(actions_.GetSagaChallengeDialogEventAction(location, EnumName(SagaBiEnum::popup), difficultyId),
                    options.autoDismissChallengeDialogAfterFailure);
  }
  // Comes after the dialogs, where the player may have started a challenge already; in that case
  // nothing is joined.
  if (IsOn(options.autoRetryAfterFailure)) co_await CoJoinUnlessPlaying(challenge, SagaBiEnum::fail_auto);
}

Task<> SagaQuestDialogsFlow::CoJoinUnlessPlaying(SagaChallenge challenge, SagaBiEnum source) {
  // Checked right before the join, since a challenge may have begun during the dialogs.
  if (results_.GetActiveSagaQuest()) co_return;
  co_await services_.Get<SagaChallengeStarter>().CoJoin(std::move(challenge), std::string(EnumName(source)));
}

// Repeats until the dialog has had its chance on the screen. If a change of screen swallows it,
// `wasLeft` becomes true, and the loop waits for the new screen and shows it again. It doesn't
// repeat once `answer` holds a result, since the player has then decided. An option without a
// value leaves "AutoClose" out.
Task<> SagaQuestDialogsFlow::CoShow(EventAction dialog, std::optional<int> autoCloseOption, const Result* answer) {
  if (autoCloseOption) dialog.actionParams["AutoClose"] = IsOn(*autoCloseOption);
  bool wasLeft = false;
  do {
    co_await CoWaitForGame();
    // Each try gets its own copy of the action. `wasLeft` can be passed by reference because this
    // coroutine waits for the task that writes it.
    co_await CoDrainDuring(tasks_.Start(CoShowOnScreen(dialog, wasLeft)));
  } while (wasLeft && !(answer && !answer->result.empty()));
}

Task<> SagaQuestDialogsFlow::CoShowOnScreen(EventAction dialog, bool& wasLeft) {
  const bool hasBeenOpen = co_await ui::CoShowDialog(services_, std::move(dialog));
  // A dialog that was open and then closed is done; only one that never opened, with the screen
  // now changing, counts as left.
  wasLeft = !hasBeenOpen && services_.Get<ui::IMainController>().IsTransitioning();
}

// Drains once per frame and not just at the start, because a dialog may enter the suppressed queue
// later, after loading. The queue is drained at least once, even if the task has already ended.
Task<> SagaQuestDialogsFlow::CoDrainDuring(TaskHandle showing) {
  do {
    co_await dialogs_.DrainSuppressionQueue();
    co_await NextFrame();
  } while (showing.IsRunning());
}

}  // namespace velkor::meta
