/*
 * Turns changes of the campaign quest into an ordered run of sequence events on one widget.
 * InitQuestMilestone supplies the views, CheckIntro and CheckOutro switch the widget on and off,
 * and quest signals start further coroutines in tasks_. The coroutines share two counters:
 * numTasks_ counts the presentations that hold the quest in place, and numPendingChanges_ the
 * changes that wait for them to end. milestoneId_ is the milestone that the badge stands for; it
 * lags behind the quest's own next milestone until the presentation of a spin has caught up.
 */
#include "meta/quests/views/campaign_quest_widget_controller.h"

#include "base/containers/collections.h"
#include "base/log/log.h"
#include "config/i_asset_bundle_loader.h"
#include "engine/scene/scene.h"
#include "engine/templates/templates.h"
#include "framework/source.h"
#include "meta/consumables/consumable_pauser.h"
#include "meta/consumables/model/pending_consumables.h"
#include "network/models/common_response.h"
#include "sequencer/params/event_params.h"
#include "sequencer/playback/raise_event.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "sequencer/views/view_lookup.h"
#include "ui/effects/line_builders.h"
#include "ui/navigation/i_main_controller.h"
#include "ui/view_locker_manager.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::meta {

using sequencer::EventParams;
using Event = QuestWidgetSequenceEnum;

namespace {

// The badge is added to the view lookup and removed from it under this same id.
constexpr std::string_view kBadgeId = "Milestone";

// Raises the counter at once and lowers it when the subscription ends, which also happens if a
// waiting coroutine is destroyed. The counter is held by reference and must outlive the
// subscription.
Subscription Count(int& counter) {
  ++counter;
  return Subscription([&counter] { --counter; });
}

}  // namespace

void Describe(Fields& f, WheelProgressParams& p) { f("Duration", p.duration)("Amount", p.amount); }

CampaignQuestWidgetController::CampaignQuestWidgetController(Dependencies element, CoroutineRunner& runner,
                                                             QuestMetaModel& quests, const ServerTime& time,
                                                             Named<Logger, "QUEST"> log)
    : element_(element),
      runner_(runner),
      quests_(quests),
      countDown_(runner, quests, time, log),
      log_(log),
      tasks_(runner) {}

void CampaignQuestWidgetController::InitQuestMilestone(const sequencer::TargetsParams& p) {
  if (p.targets.size() < 5) {
    throw sequencer::InvalidMethodParamsException(
        "CreateQuestMilestone needs a button, a holder, a word, a timer and a meter.");
  }
  const Ref<ui::BaseButton> button = p.targets[0].Get().GetOrAddComponent<ui::BaseButton>();
  // The locker can signal after the button is gone, so the captured reference is tested on each
  // call.
  const auto enable = [button](bool isEnabled) {
    if (button) button->SetButtonEnabled(isEnabled);
  };
  auto& locker = element_.Get<ui::ViewLockerManager>();
  // Drops the listeners of an earlier call; without this, a second initialisation would make one
  // tap start the action twice.
  button_.Clear();
  button_ += button->ButtonPressedEvent().AddListener([this] { OnTap(); });
  button_ += locker.LockViewSignal().AddListener([enable] { enable(false); });
  button_ += locker.UnlockViewSignal().AddListener([enable] { enable(true); });
  // The signals report changes only, so a lock that was taken before this call has to be applied
  // by hand.
  enable(!locker.IsLocked());
  countDown_.SetCountDown(p.targets[3].Get(), p.targets[2].Get());
  meter_ = p.targets[4].Get().Require<ui::SpriteWheelWedge>();
  // CoShow and CoWheelProgress wait until this is set, so they may be started before the views are
  // known.
  badgeHolder_ = p.targets[1].Get();
}

Subscription CampaignQuestWidgetController::CountTask() { return Count(numTasks_); }

// The pending count stays raised for the whole wait, and CoPassMilestone reads it to leave out a
// last badge that would be removed at once. Several waiters can be released together, so callers
// have to check the state again afterwards.
Task<> CampaignQuestWidgetController::CoWaitUntilIdle() {
  const Subscription pending = Count(numPendingChanges_);
  co_await Until([this] { return numTasks_ == 0; });
}

Task<> CampaignQuestWidgetController::CoShow(bool shows) {
  shows_ = shows;
  co_await Until([this] { return bool(badgeHolder_); });
  co_await CoWaitUntilIdle();
  // A later request may have come in during the waits. If CheckOutro follows CheckIntro while a
  // spin is presented, the first coroutine finds true against false and stops here.
  if (shows != shows_) co_return;
  questStarted_.End();
  if (shows) {
    // Listening starts before the first change, so a quest that starts while that change is
    // running isn't missed.
    questStarted_ = quests_.CampaignQuestStarted().AddListener([this] { return tasks_.Start(CoChangeQuest()); });
    co_await CoChangeQuest();
  } else {
    co_await CoClear();
  }
}

Task<> CampaignQuestWidgetController::CoChangeQuest() {
  co_await CoWaitUntilIdle();
  // Read after the wait, since the quest to display may have changed in the meantime.
  const auto next = quests_.GetQuestToDisplay(QuestType::Campaign);
  // An offer that the player has joined is the same quest, but has another badge and countdown.
  const bool hasJoined = isOffer_ && next && next->Mode() == QuestMode::Active;
  if (!shows_ || (next == quest_ && !hasJoined)) co_return;
  // CoClear has a count of its own, but that ends when it returns. This one also covers the step
  // to CoTakeUp, so no other change gets in between.
  const Subscription busy = CountTask();
  co_await CoClear();
  if (!next) co_return;
  // A quest whose configuration names another element leaves this widget empty, with the old quest
  // already cleared.
  const std::string& ownId = element_.Get<ISource<sequencer::EventAction>>().Get().actionId;
  if (next->WidgetConfig().GetElement().configId == ownId) co_await CoTakeUp();
}

Task<> CampaignQuestWidgetController::CoTakeUp() {
  // The outro may have taken many frames, so the quest is fetched again and may now be null. When
  // the game doesn't count, quest_ stays set: the event carries its parameters, and CoChangeQuest
  // doesn't announce the same quest again.
  quest_ = quests_.GetQuestToDisplay(QuestType::Campaign);
  if (!quest_ || !CountsInCurrentGame()) {
    co_await Raise(quest_ ? Event::QuestInvalidGame : Event::QuestNoneAvailable);
    co_return;
  }
  // Remembered because the same quest object later turns Active, and CoChangeQuest needs to notice
  // that.
  isOffer_ = quest_->Mode() == QuestMode::Available || quest_->Mode() == QuestMode::Replayable;
  questSignals_ +=
      quest_->SpinEventSignal().AddListener([this](const QuestSpinEvent& event, const network::Balances& balances,
                                                   bool) { return tasks_.Start(CoPresentSpin(event, balances)); });
  questSignals_ += quest_->QuestExpiredSignal().AddListener([this] { return tasks_.Start(CoShowExpiry()); });
  // Only the text changes here; the completion itself is presented by CoPresentSpin, from the
  // completed flag of the spin.
  questSignals_ += quest_->QuestCompletedSignal().AddListener([this] {
    countDown_.SetText();
    return TaskHandle();
  });
  questSignals_ += quests_.OffersRefreshed().AddListener([this] { countDown_.SetText(); });
  questSignals_ += quest_->StyleChangedSignal().AddListener([this] { return Raise(Event::QuestStyleChanged); });
  // Not awaited, so loading the icon doesn't hold up the intro. The build holds its own count, so
  // a change of quest still waits for it.
  tasks_.Start(CoBuildBadge({}));
  countDown_.SetText();
  co_await Raise(Event::QuestIntro);
}

// Needs a quest. The list restricts games alone: without a current action, outside a game or
// without a list the answer is yes, while a list that is present but empty admits no game.
bool CampaignQuestWidgetController::CountsInCurrentGame() const {
  const sequencer::EventAction* screen = element_.Get<ui::IMainController>().GetCurrentAction();
  const auto& games = quest_->SlotGameConfig().slotGames;
  return !screen || screen->system != sequencer::EventActionSystem::Game || !games ||
         Contains(*games, screen->actionId);
}

Task<> CampaignQuestWidgetController::CoClear() {
  if (!quest_) co_return;
  const Subscription busy = CountTask();
  // The signals go first, so that no new presentation starts during the outro. quest_ is cleared
  // last, because Raise takes the event's parameters from it.
  questSignals_.Clear();
  co_await Raise(Event::QuestOutro);
  co_await CoResetBadge();
  countDown_.Cancel();
  quest_ = nullptr;
  isOffer_ = false;
}

/// Without an id, that of the milestone that the quest is heading for.
Task<> CampaignQuestWidgetController::CoBuildBadge(std::string milestoneId) {
  const Subscription busy = CountTask();
  const bool isReplay = milestoneId.empty() && quest_->Mode() == QuestMode::Replayable;
  if (milestoneId.empty()) milestoneId = quest_->GetCurrentNextMilestone();
  // Set before the load, so that it marks the latest request. If a build for B is still loading
  // when one for C begins, B's template arrives to find C here and is dropped by the test below.
  milestoneId_ = milestoneId;
  if (milestoneId.empty()) co_return;
  Shared<Template> prefab;
  if (const auto icon = quest_->GetMilestoneIcon(milestoneId, isReplay))
    prefab = co_await element_.Get<config::IAssetBundleLoader>().GetAssetFromBundle<Template>(*icon);
  if (!prefab || !badgeHolder_ || milestoneId != milestoneId_) co_return;

  RemoveBadge();
  badge_ = badgeHolder_->GetScene().Instantiate(*prefab, badgeHolder_.Get());
  badge_->SetLocalPosition(quest_->WidgetConfig().milestoneOffset);
  badge_->SetLocalScale(quest_->WidgetConfig().milestoneScale);
  element_.Get<sequencer::ViewLookup>().AddById(std::string(kBadgeId), *badge_);
  co_await Raise(Event::QuestNewMilestone);
}

Task<> CampaignQuestWidgetController::CoResetBadge() {
  // Raised while the badge still exists, so that the event can have it as its target.
  co_await Raise(Event::QuestResetMilestone);
  RemoveBadge();
  milestoneId_.clear();
}

void CampaignQuestWidgetController::RemoveBadge() {
  if (!badge_) return;
  // The lookup entry goes before the object, and badge_ is null from then on, so a second call
  // does nothing.
  element_.Get<sequencer::ViewLookup>().RemoveById(kBadgeId);
  std::exchange(badge_, nullptr)->Destroy();
}

// Takes copies, because the coroutine goes on after the references that the signal passed may have
// ended.
Task<> CampaignQuestWidgetController::CoPresentSpin(QuestSpinEvent event, network::Balances balances) {
  const Subscription busy = CountTask();
  // Works back to the points before the spin, so that each event shows a running total. With a
  // total of 120 and deltas of 15 and 5 it starts at 100, and the events show 115 and 120.
  Decimal points = event.totalPoints - event.SumOfDeltas();
  for (int index = 0; const QuestSpinEventDelta& delta : event.deltas) {
    points += delta.value;
    co_await Raise(Event::QuestSpinEventDelta, [&](EventParams& params) {
      params.questsPointsDelta = delta.value;
      params.type = delta.type;
      params.questPointsTotal = points;
      // The index keeps the ids distinct when two deltas have the same type.
      params.questEventId = fmt::format("quest_{}_{}", delta.type, index);
    });
    ++index;
  }
  co_await Raise(Event::QuestSpinEventTotal, [&event](EventParams& params) {
    params.questsPointsDelta = event.SumOfDeltas();
    params.questPointsTotal = event.totalPoints;
  });
  if (event.completed) {
    co_await CoComplete(balances);
  } else if (!event.milestonesCompleted.empty()) {
    co_await CoPassMilestones(false, balances);
  }
}

Task<> CampaignQuestWidgetController::CoComplete(const network::Balances& balances) {
  auto& pending = element_.Get<PendingConsumables>();
  // Covers the milestones from the badge's to the one that the quest has arrived at. It is
  // computed before the passes, since they move milestoneId_.
  auto awards = GetConsumableAwards(quest_->GetMilestones(
      quest_->GetMilestoneIndex(milestoneId_), quest_->GetMilestoneIndex(quest_->GetCurrentNextMilestone())));
  for (const auto& [id, count] : awards) pending.AddPendingConsumable(id, count);
  // If the widget is destroyed, no sequence claims them, and the inventory would go on leaving them out.
  const Subscription onCancel([&] {
    for (const auto& [id, count] : awards) pending.RemovePendingConsumable(id);
  });
  co_await CoPassMilestones(true, balances);
  co_await Raise(Event::QuestComplete);
  // onCancel also runs on a normal exit; with the list empty it then takes nothing back.
  awards.clear();
}

Task<> CampaignQuestWidgetController::CoPassMilestones(bool isCompleted, const network::Balances& balances) {
  auto& pauser = element_.Get<ConsumablePauser>();
  pauser.AddPauseReason(PauseReason::QuestFlow);
  // Tied to the scope, so the pause is lifted even if the coroutine is destroyed halfway.
  const Subscription paused([&pauser] { pauser.RemovePauseReason(PauseReason::QuestFlow, true); });
  // Counted before the loop, because each pass moves the badge on. From index 1 to index 3 gives
  // two passes, and a completed quest adds one for the milestone at index 3 itself.
  const int steps =
      quest_->GetMilestoneIndex(quest_->GetCurrentNextMilestone()) - quest_->GetMilestoneIndex(milestoneId_);
  for (int step = 0; step < steps; ++step) co_await CoPassMilestone(false, balances);
  if (isCompleted) co_await CoPassMilestone(true, balances);
}

Task<> CampaignQuestWidgetController::CoPassMilestone(bool isLast, const network::Balances& balances) {
  // Read now, because CoResetBadge clears milestoneId_. If it is empty, CoBuildBadge falls back on
  // the quest's current milestone.
  std::string next = quest_->GetNextMilestone(milestoneId_);
  co_await NextFrame();
  co_await Raise(Event::QuestMilestoneComplete, [&](EventParams& params) { AddAwardParams(params, balances); });
  // A waiting change will clear the widget anyway, so the last badge stays for the outro and no
  // new one is built.
  if (isLast && numPendingChanges_ > 0) co_return;
  co_await CoResetBadge();
  co_await NextFrame();
  co_await CoBuildBadge(std::move(next));
}

void CampaignQuestWidgetController::AddAwardParams(EventParams& params, const network::Balances& balances) const {
  using enum network::DeltaCurrencyType;
  // Counts just what the quest gave for the badge's milestone, so this has to run before the badge
  // is reset.
  const auto total = [&](network::DeltaCurrencyType currency) {
    return balances.GetDeltaTotal(currency, network::DeltaReason::Quest, milestoneId_);
  };
  params.currentCreditsAward = total(Credits);
  params.currentPremiumAward = total(Premium);
  params.currentPremiumSilverAward = total(PremiumSilver);
  params.currentPremiumGoldAward = total(PremiumGold);
  const int index = quest_->GetMilestoneIndex(milestoneId_);
  AddConsumableAwards(params, quest_->GetMilestones(index, index), element_.Get<PendingConsumables>());
}

Task<> CampaignQuestWidgetController::CoShowExpiry() {
  const Subscription busy = CountTask();
  co_await NextFrame();
  countDown_.SetText();
  // With this set, CoChangeQuest takes the same quest turning Active for a newly joined one and
  // rebuilds the widget.
  isOffer_ = true;  // the server may offer the same round again
}

Task<> CampaignQuestWidgetController::CoWheelProgress(WheelProgressParams p) {
  co_await Until([this] { return bool(badgeHolder_); });
  if (!quest_ || !meter_) co_return;
  const Subscription busy = CountTask();
  // Measured against the badge's milestone, not the quest's next one, so the meter agrees with the
  // badge while earlier milestones are still being presented.
  const float percent = quest_->GetPercentUntilNextMilestone(milestoneId_, p.amount);
  const float seconds = p.duration / 1000;
  log_.Info("DOING WHEEL percent: {} duration: {}milestone: {}totalpoints: {}", percent, seconds, milestoneId_,
            p.amount);
  co_await CoFillQuestMeter(runner_, *meter_, quest_->WidgetConfig(), percent, seconds);
}

void CampaignQuestWidgetController::OnTap() const {
  if (!quest_ || !quest_->Definition().widgetButtonAction) return;
  sequencer::EventAction action =
      element_.Get<sequencer::PresetEventActionLoader>().CreateEventAction(*quest_->Definition().widgetButtonAction);
  // The preset may already list the module, and it shouldn't be there twice.
  AddDistinct(action.bindingModules, std::string("questdialog"));
  element_.Get<sequencer::IActionRouter>().StartAction(action);
}

TaskHandle CampaignQuestWidgetController::Raise(QuestWidgetSequenceEnum event,
                                                const sequencer::EventParamsOverlay& fill) const {
  // The caller's values are filled in last and so win over the common ones. Without a quest, as
  // for QuestNoneAvailable, the event carries the caller's values alone.
  return sequencer::RaiseEvent(element_, EnumName(event), [&](EventParams& params) {
    if (quest_) {
      AddCampaignQuestParams(params, *quest_);
      params.questMilestoneId = milestoneId_;
      if (badge_) params.target = element_.Get<sequencer::ViewLookup>().GetFullNameOfObject(*badge_);
    }
    if (fill) fill(params);
  });
}

}  // namespace velkor::meta
