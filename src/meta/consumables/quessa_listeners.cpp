/*
 * Carries signals of the quessa models to those who react to them. One module lives at the root
 * and starts listening after the first load, forwarding updates as campaign events and turning
 * dialogs, paid spins and bonus games into reasons to pause. A second module is added to elements
 * and raises the same changes there as sequencer events, with a set of parameters for each boost.
 * Both keep their subscriptions in a member that is cleared on removal, so that no callback
 * reaches a module that is gone. The free functions at the end describe timers and answer the
 * counts that campaign conditions ask for, and one registration function ties it all to the
 * feature tables.
 */
#include "meta/consumables/quessa_listeners.h"

#include "framework/context.h"
#include "framework/event_manager.h"
#include "framework/feature_registry.h"
#include "meta/consumables/bonus_game_signals.h"
#include "meta/consumables/consumable_inventory_bi_logger.h"
#include "meta/consumables/consumable_pauser.h"
#include "meta/consumables/consumable_timers_triggerer.h"
#include "meta/consumables/model/quessa_boosts_model.h"
#include "meta/consumables/model/quessa_consumables_model.h"
#include "meta/consumables/model/quessa_counters_model.h"
#include "meta/consumables/model/quessa_global_boosts_model.h"
#include "meta/consumables/quessa_consumables_api_controller.h"
#include "meta/consumables/quessa_signals.h"
#include "meta/timers/timers_feature.h"
#include "sequencer/campaigns/i_tessivar_controller.h"
#include "sequencer/campaigns/tessivar_context_validator.h"
#include "sequencer/params/event_params_factory.h"
#include "sequencer/playback/event_executor.h"
#include "sequencer/playback/event_names.h"
#include "sequencer/playback/raise_event.h"
#include "ui/dialogs/dialog_signals.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/elements/configured_contexts.h"

namespace velkor::meta {

namespace {

using sequencer::ListParam;

/// Listens once the first load has completed.
class RootListeners final : public ContextBindingModule {
  void OnBind() override {}

  // These subscriptions are made at once, unlike those of OnLoaded, so global boosts that arrive
  // before the first load completes are not missed.
  void OnInit() override {
    auto& events = GetInstance<EventManager>();
    subscriptions_ += events.initialLoadCompleteSignal.AddListener([this] { OnLoaded(); });
    // A reset passes an empty list, which goes through the same update as a reply from the server
    // and so leaves no global boost of the previous state active.
    subscriptions_ += events.resetPlayerStateSignal.AddListener(
        [this] { GetInstance<QuessaGlobalBoostsModel>().UpdateActiveGlobalBoosts({}); });
    subscriptions_ += GetInstance<QuessaConsumablesApiController>().GlobalBoostsSignal().AddListener(
        [this](const auto& boosts) { GetInstance<QuessaGlobalBoostsModel>().UpdateActiveGlobalBoosts(boosts); });
  }

  void OnRemove() override { subscriptions_.Clear(); }

  // Runs after each initial load, and a restart brings another one. The exchange returns the old
  // flag, so the first call sees false and subscribes, while later calls see true and skip that.
  // Without the flag each restart would add a second set of listeners, and one change would
  // trigger its campaign event twice.
  void OnLoaded() {
    if (!std::exchange(isListening_, true)) {
      // The result is dropped, since the request is made just to have the instance exist from the
      // first load on.
      GetInstance<ConsumableTimersTriggerer>();
      ListenForCampaigns();
      ListenForPauses();
    } else if (GetInstance<ui::IDialogQueueManager>().AreDialogsFinished()) {
      // A restart destroys dialogs without closing them.
      GetInstance<ConsumablePauser>().RemovePauseReason(PauseReason::Dialog, true);
    }
  }

  void ListenForCampaigns() {
    auto& signals = GetInstance<QuessaSignals>();
    auto& campaigns = GetInstance<sequencer::ITessivarController>();
    // The signal also carries SpinCountersUpdated, which is dropped here: campaigns hear of
    // counters just for the value CountersUpdated, while elements get both.
    subscriptions_ += signals.countersUpdated.AddListener([&campaigns](QuessaSequenceEnums update) {
      if (update == QuessaSequenceEnums::CountersUpdated) campaigns.TriggerEvent("QuessaCounterInventoryUpdated");
    });
    subscriptions_ += signals.consumablesUpdated.AddListener(
        [&campaigns] { campaigns.TriggerEvent("QuessaConsumableInventoryUpdated"); });
    // The signal waits for tasks, so the listener has to return a handle. An empty one says that
    // there is nothing to wait for. SpinBoostActivated passes through without a log entry or a
    // campaign event.
    subscriptions_ += signals.boostActivated.AddListener([this, &campaigns](QuessaBoostType type) {
      if (type == QuessaBoostType::CommonBlockBoostActivated) {
        GetInstance<ConsumableInventoryBILogger>().LogNewBoosts();
        campaigns.TriggerEvent("QuessaBoostActivated");
      }
      return TaskHandle();
    });
  }

  void ListenForPauses() {
    using enum PauseReason;
    auto& pauser = GetInstance<ConsumablePauser>();
    auto& dialogs = GetInstance<ui::DialogSignals>();
    // The flag is the reverse of the pause: true, for paid spins, lifts the reason, and false, for
    // free spins, sets it.
    subscriptions_ += GetInstance<QuessaSignals>().paidSpinsChanged.AddListener([&pauser](bool arePaid) {
      arePaid ? pauser.RemovePauseReason(PaidSpins, true) : pauser.AddPauseReason(PaidSpins);
    });
    // The reason is added at each dialog that opens but removed once, when all of them have
    // closed. With two dialogs stacked, closing the upper one leaves boosters paused.
    subscriptions_ +=
        dialogs.dialogOpened.AddListener([&pauser](ui::IActiveDialog&) { pauser.AddPauseReason(Dialog); });
    subscriptions_ += dialogs.allDialogsClosed.AddListener([&pauser] { pauser.RemovePauseReason(Dialog, true); });
    subscriptions_ +=
        GetInstance<BonusGameStartedSignal>().AddListener([&pauser] { pauser.AddPauseReason(BonusGame); });
    // The slot may have announced its paid spins already; in free spins their reason still holds.
    subscriptions_ +=
        GetInstance<BonusGameEndedSignal>().AddListener([&pauser] { pauser.RemovePauseReason(BonusGame, true); });
  }

  bool isListening_ = false;
  Subscriptions subscriptions_;
};

/// Raises the events of `QuessaSequenceEnums` in an element, and those of `QuessaBoostType` once for each boost.
class ElementListeners final : public ContextBindingModule {
  void OnBind() override {}

  void OnInit() override {
    auto& signals = GetInstance<QuessaSignals>();
    // The event's name is the enumerator's own name, so renaming an enumerator renames the event
    // that elements have to define.
    const auto raise = [this](QuessaSequenceEnums event) { sequencer::RaiseEvent(GetContext(), EnumName(event)); };
    subscriptions_ += signals.countersUpdated.AddListener(raise);
    // This signal has no argument, so the enumerator that names the event is supplied here.
    subscriptions_ +=
        signals.consumablesUpdated.AddListener([raise] { raise(QuessaSequenceEnums::ConsumablesUpdated); });
    subscriptions_ += signals.boostActivated.AddListener([this](QuessaBoostType type) { return PresentBoosts(type); });
  }

  void OnRemove() override { subscriptions_.Clear(); }

  // The type just picks the event to play; the boosts are the model's whole current list, whatever
  // the type. The handle goes back to the signal, so whoever raised it can wait for the
  // presentation. With no boosts, or in an element without such an event, the handle is empty and
  // nothing delays the sender.
  TaskHandle PresentBoosts(QuessaBoostType type) {
    const std::vector<Boost> boosts = GetInstance<QuessaBoostsModel>().GetBoosts();
    auto& events = GetInstance<sequencer::IEventExecutor>();
    if (boosts.empty() || !events.HasEvent(type)) return {};
    std::vector<sequencer::IEventExecutor::Params> params;
    // One set of parameters for each boost, in the model's order: three boosts make three sets for
    // the same event.
    for (const Boost& boost : boosts) params.push_back(CreateEventParams(boost));
    return events.DoEvents(type, std::move(params));
  }

  // Starts from the common parameters and adds those of one boost, so that an event can use both
  // kinds.
  sequencer::IEventExecutor::Params CreateEventParams(const Boost& boost) {
    auto params = GetInstance<sequencer::ICommonEventParamsFactory>().CreateEventParams();
    params->boostTags = std::make_shared<ListParam>(boost.boostTags);
    params->consumableTags = std::make_shared<ListParam>(boost.consumableTags);
    params->boostDefinitionId = boost.boostDefinitionId;
    // A boost that comes from no consumable has an empty id; the parameter then stays as the
    // factory left it instead of becoming an empty text.
    if (!boost.consumableId.empty()) params->consumableId = boost.consumableId;
    params->originalValue = boost.originalValue;
    params->boostedValue = boost.boostedValue;
    // The count is read from the inventory at this moment, whereas the delta in the next line
    // belongs to the boost itself.
    params->consumableCount = GetInstance<QuessaConsumablesModel>().GetConsumable(boost.consumableId).count;
    params->consumableCountDelta = boost.consumableCountDelta;
    params->currencyType = EnumName(boost.currencyType);
    params->boostDelta = boost.delta;
    return params;
  }

  Subscriptions subscriptions_;
};

// Offers the timer's id to both models. A model that doesn't know the id returns nothing, and its
// parameters stay untouched. The timer's own tags are then reused as those of the consumable or
// the boost, so timerTags must be filled before this runs.
void DescribeTimer(Uses<QuessaConsumablesModel, QuessaGlobalBoostsModel> services, std::string_view timerId,
                   sequencer::EventParams& params) {
  if (const auto id = services.Get<QuessaConsumablesModel>().TryGetTriggeredConsumableIdFromTimerId(timerId)) {
    params.consumableId = id;
    params.consumableTags = params.timerTags;
  }
  if (const auto id = services.Get<QuessaGlobalBoostsModel>().TryGetGlobalBoostIdFromTimerId(timerId)) {
    params.boostDefinitionId = id;
    params.boostTags = params.timerTags;
  }
}

// An id takes precedence over a tag: a condition with the id "a" and the tag "b" looks up "a" and
// ignores "b". Without an id the count and delta are those of the whole tag. The template
// parameter lets counters and consumables share this rule.
sequencer::TessivarValidators::Countable Select(const auto& countables, const sequencer::QuessaCondition& condition) {
  if (condition.id.empty()) {
    const CountAndDelta sum = countables.GetTagged(condition.tag);
    return {sum.count, sum.delta};
  }
  const auto one = countables.Get(condition.id);
  return {one.count, one.delta};
}

}  // namespace

void AddQuessaListeners(FeatureRegistry& features) {
  features.AddRootModule<RootListeners>();
  // The names come from the enums, so an enumerator added with its ENUM_NAMES entry is registered
  // without a change here.
  features.Table<sequencer::EventNames>().Add<QuessaSequenceEnums>();
  features.Table<sequencer::EventNames>().Add<QuessaBoostType>();
  // These are the literals that RootListeners triggers for campaigns; the two places have to be
  // changed together.
  features.Table<sequencer::EventNames>().Add(
      {"QuessaCounterInventoryUpdated", "QuessaConsumableInventoryUpdated", "QuessaBoostActivated"});
  features.Table<ui::ContextModules>().AddToElements<ElementListeners>();
  // Setters add up, so this one joins those of other features, whereas the validators below are
  // single slots and an assignment replaces what was there.
  features.Table<TimerParamProviders>().setters.push_back(&DescribeTimer);
  auto& validators = features.Table<sequencer::TessivarValidators>();
  validators.counter = [](Uses<QuessaCountersModel> services, const sequencer::QuessaCondition& condition) {
    return Select(services.Get<QuessaCountersModel>().GetCounters(), condition);
  };
  validators.consumable = [](Uses<QuessaConsumablesModel> services, const sequencer::QuessaCondition& condition) {
    return Select(services.Get<QuessaConsumablesModel>().Countables(), condition);
  };
}

}  // namespace velkor::meta
