/*
 * Answers the saga's questions about the screen that is open now, and fills in the challenge
 * fields when a spin is described for analytics. The answering half is bound once for all contexts
 * and looks the slot's models up on each call, so it keeps no slot state. The reporting half
 * exists only with a basic slot and works through hook listeners, which it drops on removal. A
 * described spin passes from the active quest to its minimum bet and then to the latest spin's
 * quest events, before any field is written.
 */
#include "games/slots/features/quests/slot_challenges.h"

#include "analytics/events/bi_event_details.h"
#include "framework/context.h"
#include "framework/feature_registry.h"
#include "games/core/context/game_kinds.h"
#include "games/core/i_bet_model.h"
#include "games/core/spins/spin_event_data.h"
#include "games/slots/model/automatic_plays_model.h"
#include "games/slots/model/basic_slots_model.h"
#include "games/slots/model/basic_slots_signals.h"
#include "games/slots/model/free_spins_model.h"
#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/model/slot_hooks.h"
#include "meta/quests/quest_model.h"
#include "meta/saga/challenge/i_challenge_slot.h"
#include "meta/saga/challenge/saga_quest_dialogs_flow.h"
#include "meta/saga/model/challenge_progress.h"
#include "meta/saga/model/saga_map_meta_model.h"
#include "meta/saga/model/saga_quest_model.h"
#include "ui/navigation/open_screen.h"
#include "ui/view_locker_manager.h"

namespace velkor::slots {

namespace {

using SlotChallengesServices = Uses<games::IBetModel, LatestSpinSource, meta::SagaMapMetaModel, meta::SagaQuestModel>;

// Outlives the single slot, so the slot's own models can't be injected here. They are searched for
// in the current screen every time, and each method has an answer for when there are none.
class ChallengeSlot final : public meta::IChallengeSlot {
 public:
  using Dependencies = Uses<AutomaticPlaysModel, ui::IMainController, SharedSlotSignals, ui::ViewLockerManager>;

  INJECT(ChallengeSlot(Dependencies services)) : services_(services) {}

  // Empty means that the screen has no bet model, which a caller can tell apart from a bet of
  // zero.
  std::optional<Decimal> TotalBet() const override {
    const auto* bets = ui::FindInScreen<games::IBetModel>(services_.Get<ui::IMainController>());
    return bets ? std::optional(bets->TotalBet()) : std::nullopt;
  }
  ReadOnlySignal<int, int>& BetChangedSignal() override { return services_.Get<SharedSlotSignals>().betChangedSignal; }
  bool PlaysAutomatically() const override { return services_.Get<AutomaticPlaysModel>().PlaysAutomatically(); }
  bool HasFreeSpinsLeft() const override {
    const auto* freeSpins = ui::FindInScreen<FreeSpinsModel>(services_.Get<ui::IMainController>());
    return freeSpins && freeSpins->CurrentState().NextSpinIsFree();
  }
  // Judged by the slot's spin state: Pause counts as the bonus game. A screen without a slot model
  // gives false.
  bool IsInBonusGame() const override {
    const auto* slot = ui::FindInScreen<BasicSlotsModel>(services_.Get<ui::IMainController>());
    return slot && slot->CurrentSpinState() == SpinState::Pause;
  }
  // A slot model decides alone: only WaitingForInput is rest, and view locks aren't looked at.
  // Without one, a lock means no. After that the answer is false only if both the current action
  // and its origin belong to the Game system, so a game opened from a screen of another system
  // counts as rest.
  bool IsAtRest() const override {
    const auto& screens = services_.Get<ui::IMainController>();
    const auto* slot = ui::FindInScreen<BasicSlotsModel>(screens);
    if (slot) return slot->CurrentSpinState() == SpinState::WaitingForInput;
    if (services_.Get<ui::ViewLockerManager>().IsLocked()) return false;  // the dice roll
    using enum sequencer::EventActionSystem;
    const sequencer::EventAction& screen = *screens.GetCurrentAction();
    return screen.system != Game || screen.Origin().system != Game;  // a bonus game leads back to its slot
  }

 private:
  Dependencies services_;
};

/// By task id: how much of this spin's progress came from challenge wilds.
OrderedMap<std::string, int> GetWildProgress(const LatestSlotsSpin& spin, std::string_view questId) {
  // Deltas add up over the counters of a task and over the events of the quest: counters with 2
  // and 1 give 3. A task that was updated without wilds still gets an entry, with 0.
  OrderedMap<std::string, int> wilds;
  for (const games::QuestSpinEventData* event : spin.reelSpinEvents.GetAll<games::QuestSpinEventData>()) {
    if (event->questId != questId) continue;
    for (const meta::QuestSpinUpdatedTask& task : event->updatedTasks) {
      for (const auto& counter : task.counters) wilds[task.taskId] += counter.challengeWildDelta;
    }
  }
  return wilds;
}

/// Only for a challenge with a minimum bet, and a spin that reaches it.
void DescribeChallenge(SlotChallengesServices slot, analytics::AWSBIEventDetails& details) {
  const std::shared_ptr<meta::QuestModel> quest = slot.Get<meta::SagaQuestModel>().GetActiveSagaQuest();
  if (!quest) return;
  const meta::QuestState& state = quest->State();
  const auto [location, difficultyId] = meta::ChallengeOf(state);
  const std::optional<Decimal> minimum = slot.Get<meta::SagaMapMetaModel>().GetMinBet(location, difficultyId);
  // All early returns come before the first write, so a spin that doesn't count leaves the details
  // untouched. A bet equal to the minimum counts: with a minimum of 5, a bet of 5 passes.
  if (!minimum || slot.Get<games::IBetModel>().TotalBet() < *minimum) return;
  details.isInSagaChallengeMode = true;
  details.sagaZoneId = location.zoneId;
  details.sagaNodeId = location.nodeId;
  details.sagaDifficultyId = difficultyId;
  details.questInstanceId = state.questId;

  auto& byTask = details.tasksProgressionInformation.emplace();
  bool hasWild = false;
  for (const auto& [taskId, wild] : GetWildProgress(slot.Get<LatestSpinSource>().Get(), state.questId)) {
    byTask[taskId] = std::to_string(wild);
    hasWild |= wild > 0;
  }
  details.challengeWildAppeared = hasWild;
  // Without progress there are no tasks to go through, and the loop below adds nothing.
  const meta::QuestProgress progress = state.progress.value_or(meta::QuestProgress());
  for (const meta::QuestTask& task : progress.tasks) {
    // If any wild came, tasks it didn't touch get "0": with tasks A and B and 2 wilds for A, the
    // result is A "2", B "0". If none came, each task of the progress gets "", even where the loop
    // above wrote "0".
    if (!hasWild || !byTask.Contains(task.taskId)) byTask[task.taskId] = hasWild ? "0" : "";
  }
  details.sagaPercentageProgression = Decimal::FromDouble(meta::MeanShareDone(progress));
}

class ChallengeSlotBindings final : public ContextBindingModule {
  void OnBind() override { Bind<meta::IChallengeSlot>().To<ChallengeSlot>().CrossContext(); }
};

// Lives in the slot's context. Its listeners use objects of that context, so they have to end with
// it in OnRemove.
class ChallengeModule final : public ContextBindingModule {
  void OnBind() override {}
  void OnInit() override {
    auto& slot = GetInstance<SlotHooks>();
    subscriptions_ += slot.describeSpin.AddListener(
        [this](analytics::AWSBIEventDetails& details) { DescribeChallenge(GetContext(), details); });
    // The dialogs are looked up once, at init. What ShowNow returns is passed on to the hook.
    subscriptions_ += slot.beforePaidSpin.AddListener(
        [&dialogs = GetInstance<meta::SagaQuestDialogsFlow>()] { return dialogs.ShowNow(); });
  }
  void OnRemove() override { subscriptions_.Clear(); }

  Subscriptions subscriptions_;
};

}  // namespace

// The binding goes to the root because the saga may ask while no slot is open. The listeners go to
// basic slots alone, as they need SlotHooks.
void AddSlotChallenges(FeatureRegistry& features) {
  features.AddRootModule<ChallengeSlotBindings>();
  features.Table<games::GameKinds>().Extend<ChallengeModule>(games::GameLoaderType::BasicSlots);
}

}  // namespace velkor::slots
