/*
 * Wires the consumable inventory widget into its context: it binds the model, controller and event
 * parameters, offers sequence actions that turn scene objects into buttons, and connects game
 * signals to updates. Once initialization has succeeded, Start subscribes to counters, dialogs and
 * timers, which lead to UpdateInventory. The controller's signal comes back here to disconnect the
 * buttons of removed items. Paid spins unlock the widget, while other spins and bonus games lock
 * it; SetLocked passes this on to the expander, the action buttons and the sequences.
 */
#include "meta/boosters/inventory/consumable_inventory_bindings.h"

#include "config/known_names.h"
#include "framework/context.h"
#include "framework/feature_registry.h"
#include "meta/boosters/action_buttons.h"
#include "meta/boosters/inventory/consumable_inventory_controller.h"
#include "meta/boosters/inventory/consumable_inventory_event_params_factory.h"
#include "meta/boosters/store/felgan_store_controller.h"
#include "meta/boosters/store/felgan_store_group_bi_tracker.h"
#include "meta/consumables/bonus_game_signals.h"
#include "meta/consumables/consumable_inventory_bi_logger.h"
#include "meta/consumables/consumable_triggerer.h"
#include "meta/consumables/quessa_signals.h"
#include "meta/timers/active_timers_model.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/event_names.h"
#include "sequencer/playback/local_actions.h"
#include "sequencer/playback/raise_event.h"
#include "ui/dialogs/dialog_signals.h"
#include "ui/elements/initialized_signal.h"
#include "ui/hud/widget_expander.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::meta {

namespace {

struct ConsumableButtonParams : sequencer::TargetsParams {
  const std::string& Id() const {
    // Fails when the action runs, not later at a press, because the button creators call Id before
    // they add a handler.
    if (consumableId.empty()) throw std::invalid_argument("consumableId");
    return consumableId;
  }
  std::string consumableId;
};
void Describe(Fields& f, ConsumableButtonParams& p) {
  Describe(f, static_cast<sequencer::TargetsParams&>(p));
  f("ConsumableId", p.consumableId);
}

struct DoEventOnConsumableItemsParams {
  std::string eventName, excludedConsumableId;
};
void Describe(Fields& f, DoEventOnConsumableItemsParams& p) {
  f("EventName", p.eventName)("ExcludedConsumableId", p.excludedConsumableId);
}

// The last role value makes the button lockable. The id is copied into the handler, which runs
// after this call has returned; the task it returns keeps the button disabled until it ends.
void CreateTriggerButton(const ConsumableButtonParams& p, ActionButtons& buttons, ConsumableTriggerer& triggerer) {
  buttons.Add(p, {kCreateTriggerConsumableButton, p.Id(), true},
              [&triggerer, id = p.Id()] { return triggerer.Trigger(id); });
}

void CreateBuyButton(const ConsumableButtonParams& p, ActionButtons& buttons, const QuessaFlavorModel& flavors,
                     FelganStoreGroupBITracker& analytics, FelganStoreController& store) {
  // Not lockable, so this button isn't disabled by a lock of the widget. The captured references
  // are those of the services, whereas the id is a copy.
  buttons.Add(p, {"Buy", p.Id()}, [&, id = p.Id()] {
    // Looked up at each press, so the package is the one configured at that time.
    const QuessaItemConfig flavor = flavors.GetConsumableFlavor(id);
    const std::string& packageId = flavor.defaultFelganDrawPackageId;
    analytics.CleanCurrentFelganStoreGroups();
    analytics.RegisterCurrentFelganStoreBIData(packageId, flavor.biData, BoosterPurchaseSource::BoosterInventory);
    analytics.ReportStartedBoosterPurchase(packageId);
    return store.ObtainFelganDrawPackage(packageId, false);
  });
}

void CreateHighlightButton(const ConsumableButtonParams& p, ActionButtons& buttons,
                           ConsumableInventoryController& inventory) {
  buttons.Add(p, {"Highlight", p.Id(), true}, [&inventory, id = p.Id()] {
    inventory.HighlightConsumable(id);
    // The empty handle isn't running, so CoPress doesn't disable the button while the highlight
    // plays.
    return TaskHandle();
  });
}

void CreateUnhighlightButton(const sequencer::TargetsParams& p, ActionButtons& buttons,
                             ConsumableInventoryController& inventory) {
  // Without a subject, this button isn't among those disconnected when an item is removed.
  buttons.Add(p, {"Unhighlight"}, [&inventory] {
    inventory.UnhighlightConsumables();
    return TaskHandle();
  });
}

TaskHandle DoEventOnConsumableItems(DoEventOnConsumableItemsParams p, const ConsumableInventoryModel& model,
                                    ConsumableInventoryController& inventory) {
  std::vector<ConsumableInventoryItem> items = model.GetAllItems();
  // An empty ExcludedConsumableId matches no item that has an id, so the event then plays for the
  // whole list.
  std::erase_if(items, [&p](const ConsumableInventoryItem& item) { return item.id == p.excludedConsumableId; });
  return inventory.DoInventoryItemEvent(p.eventName, items);
}

void AddActions(sequencer::EventSequencerActionMap& actions) {
  actions.AddInstant(kCreateTriggerConsumableButton, &CreateTriggerButton);
  actions.AddInstant("CreateBuyConsumableButton", &CreateBuyButton);
  actions.AddInstant("CreateHighlightConsumableButton", &CreateHighlightButton);
  actions.AddInstant("CreateUnhighlightConsumableButton", &CreateUnhighlightButton);
  actions.AddCoroutine("DoEventOnConsumableItems", &DoEventOnConsumableItems);
  actions.AddInstant("UnhighlightConsumables",
                     [](ConsumableInventoryController& inventory) { inventory.UnhighlightConsumables(); });
}

class ConsumableInventoryBindingModule final : public ContextBindingModule {
  void OnBind() override {
    // Both keys lead to the same class, so events raised through the interface carry the same
    // inventory data as those the controller plays.
    Rebind<sequencer::ICommonEventParamsFactory>()
        .Bind<ConsumableInventoryEventParamsFactory>()
        .To<ConsumableInventoryEventParamsFactory>();
    Bind<ConsumableInventoryModel>().ToSelf();
    Bind<ConsumableInventoryController>().ToSelf();
    Rebind<ActionButtons>().ToSelf();
  }

  void OnPostBind() override { AddActions(GetInstance<sequencer::EventSequencerActionMap>()); }

  void OnInit() override {
    subscriptions_ += GetInstance<ui::InitializedSignal>().AddListener([this](bool success) {
      if (success) Start();
    });
  }

  void OnRemove() override { subscriptions_.Clear(); }

  /// A reply alone changes nothing on the screen: the widget catches up when something has presented the change.
  void Start() {
    auto& inventory = GetInstance<ConsumableInventoryController>();
    auto& signals = GetInstance<QuessaSignals>();
    // Takes any arguments, so one listener fits signals of different types. A burst of calls is
    // cheap: while an update plays, the controller merges them into one more round.
    const auto update = [&inventory](const auto&...) { inventory.UpdateInventory(); };
    subscriptions_ += signals.boostConsumed.AddListener(update);
    subscriptions_ += signals.consumablesUpdateCounter.AddListener(update);
    subscriptions_ += signals.consumablePaused.AddListener(update);
    subscriptions_ += signals.consumableUnpaused.AddListener(update);
    subscriptions_ += GetInstance<ui::DialogSignals>().allDialogsClosed.AddListener(update);
    subscriptions_ += signals.countersUpdated.AddListener([update](QuessaSequenceEnums moment) {
      if (moment == QuessaSequenceEnums::SpinCountersUpdated) update();
    });
    subscriptions_ += GetInstance<ActiveTimersModel>().FinishedSignal().AddListener([update](const ActiveTimer& timer) {
      if (QuessaConsumablesModel::IsTriggeredConsumableTimerId(timer.config.timerId)) update();
    });

    // The signal comes after the removal sequences have played, so the buttons stay connected
    // until then.
    subscriptions_ += inventory.UpdatedSignal().AddListener([this](const ConsumableInventoryChanges& changes) {
      for (const ConsumableInventoryItem& item : changes.removed) GetInstance<ActionButtons>().Remove(item.id);
    });
    subscriptions_ += signals.paidSpinsChanged.AddListener([this](bool arePaid) { SetLocked(!arePaid); });
    // Its end brings the slot back to paid or free spins.
    subscriptions_ += GetInstance<BonusGameStartedSignal>().AddListener([this] { SetLocked(true); });
    if (auto* expander = GetContext().TryGet<ui::WidgetExpander>()) {
      subscriptions_ += expander->WidgetExpandedSignal().AddListener(
          [this] { GetInstance<ConsumableInventoryBILogger>().LogBoosterInventoryExpanded(); });
    }
    // Comes last so that the listener for removed items is in place. On a model that is still
    // empty, this reports the items to show as added.
    update();
  }

  // Runs its steps even when the state is unchanged, so a bonus game that starts during free spins
  // raises "Lock" again.
  void SetLocked(bool isLocked) {
    if (auto* expander = GetContext().TryGet<ui::WidgetExpander>()) {
      if (isLocked && !expander->CanExpand()) expander->Collapse();  // the player no longer could
      // ActionButtons knows only the buttons that were added to it, so the expander's own are set
      // here.
      for (const Ref<ui::BaseButton>& button : expander->GetButtons()) {
        if (button) button->SetButtonEnabled(!isLocked);
      }
    }
    GetInstance<ActionButtons>().SetLocked(isLocked);
    sequencer::RaiseEvent(GetContext(), isLocked ? "Lock" : "Unlock");
  }

  Subscriptions subscriptions_;
};

}  // namespace

void AddConsumableInventory(FeatureRegistry& features) {
  // The controller and SetLocked play events by these strings, so a renamed event has to change in
  // both places.
  features.Table<sequencer::EventNames>().Add(
      {"ConsumableInventoryUpdate", "ConsumableItemAdd", "ConsumableItemUntrigger", "ConsumableItemTrigger",
       "ConsumableItemUpdate", "ConsumableItemRecoverTrigger", "ConsumableItemRemove", "PauseConsumableItem",
       "ResumeConsumableItem", "ConsumableHighlight", "ConsumableUnhighlight", "Lock", "Unlock", "Enable", "Disable"});
  features.AddModule<ConsumableInventoryBindingModule>("consumableinventory");
  features.Table<config::KnownNames>().Add("feature", {"BoostInventory"});
  // The same function fills the context's own map in OnPostBind, so an action added there is known
  // to both.
  features.Table<sequencer::LocalActions>().Add(&AddActions, {"consumableinventory"});
}

}  // namespace velkor::meta
