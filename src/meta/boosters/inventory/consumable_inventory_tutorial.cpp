/*
 * Enables and disables an inventory widget as its feature unlocks, and starts the tutorials about
 * boosters. The controller does nothing about the unlock until the initialized signal reports
 * success. From then on it compares the unlock with its own flag, at once and on level-ups, and
 * acts when the two differ. On its own path, it turns the changes of an inventory update into an
 * expired or a trigger tutorial. It passes itself to the tutorial manager, which can get the
 * buttons to point at from it. A separate sequence action points at a given button, guarded by a
 * stored preference.
 */
#include "meta/boosters/inventory/consumable_inventory_tutorial.h"

#include "base/containers/collections.h"
#include "engine/scene/game_object.h"
#include "framework/event_manager.h"
#include "framework/feature_registry.h"
#include "framework/prefs/player_prefs.h"
#include "meta/boosters/action_buttons.h"
#include "meta/boosters/inventory/consumable_inventory_bindings.h"
#include "meta/boosters/inventory/consumable_inventory_controller.h"
#include "player/unlockables_manager.h"
#include "sequencer/params/action_records.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/local_actions.h"
#include "sequencer/playback/raise_event.h"
#include "sequencer/views/view_lookup.h"
#include "ui/client_config_loader.h"
#include "ui/dialogs/interruptions.h"
#include "ui/elements/initialized_signal.h"
#include "ui/hud/widget_expander.h"
#include "ui/i_slots_tutorial_manager.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::meta {

namespace {

class ConsumableInventoryTutorialController final : public ui::IBoosterTutorialTargets {
 public:
  using Dependencies = Uses<ActionButtons, ui::ClientConfigLoader, ConsumableInventoryModel, sequencer::EventServices,
                            ui::Interruptions, player::UnlockablesManager, ui::WidgetExpander>;

  INJECT(ConsumableInventoryTutorialController(CoroutineRunner& runner, Dependencies services, EventManager& events,
                                               ui::InitializedSignal& initialized,
                                               ConsumableInventoryController& inventory,
                                               ui::ISlotsTutorialManager& tutorials))
      : services_(services), inventory_(inventory), tutorials_(tutorials), tasks_(runner) {
    // After a failed initialization there is neither a first check nor a listener for level-ups,
    // so the widget keeps the state it was built with.
    subscriptions_ += initialized.AddListener([this, &events](bool success) {
      if (!success) return;
      FollowUnlock();
      subscriptions_ += events.levelUpSignal.AddListener([this](int, const network::Balances&) { FollowUnlock(); });
    });
    subscriptions_ += inventory.UpdatedSignal().AddListener([this](const ConsumableInventoryChanges& changes) {
      // An update that ended one booster and started another plays the expired tutorial alone,
      // because this return comes first.
      if (!changes.untriggered.empty()) return tutorials_.DoSlotsBoosterExpiredTutorial(*this);
      if (!changes.triggered.empty()) tutorials_.DoSlotsBoosterTriggerTutorial(*this);
    });
  }

  GameObject* GetBoosterHighlightTutorialGameObject() const override { return TriggerButtonOf(FirstOwnedItem()); }
  GameObject* GetBoosterTriggerTutorialGameObject() const override {
    return TriggerButtonOf(inventory_.GetHighlightedItem() ? &*inventory_.GetHighlightedItem() : nullptr);
  }

 private:
  // Acts only on a change, as the exchange stores the new state and hands back the old one. The
  // flag starts as true, so a feature that is locked at the first check raises "Disable", while
  // one that is unlocked by then does nothing and gets no tutorial. A later unlock turns false
  // into true and starts CoEnable once; further level-ups find both equal.
  void FollowUnlock() {
    const bool isUnlocked = services_.Get<player::UnlockablesManager>().IsGameOrMetaFeatureUnlock("BoostInventory");
    if (isUnlocked == std::exchange(isEnabled_, isUnlocked)) return;
    isUnlocked ? tasks_.Start(CoEnable()) : sequencer::RaiseEvent(services_, "Disable");
  }

  Task<> CoEnable() {
    auto& interruptions = services_.Get<ui::Interruptions>();
    const Subscription announced = interruptions.Announce();
    // The entries are brought up to date before "Enable" plays, and the tutorial waits for both.
    co_await inventory_.UpdateInventory();
    co_await sequencer::RaiseEvent(services_, "Enable");
    if (!services_.Get<ui::ClientConfigLoader>().ClientMetaConfig().boosterUnlockTutorialEnabled) co_return;
    auto& expander = services_.Get<ui::WidgetExpander>();
    // In free spins the player couldn't close it.
    co_await Until([&] {
      // A null button counts as enabled, so it can't hold up the wait.
      return interruptions.IsPause() && std::ranges::all_of(expander.GetButtons(), [](const auto& button) {
               return !button || button->IsButtonEnabled();
             });
    });
    // Looked up after the waits, since the entries may have changed in the meantime, and the
    // player may own nothing by now.
    const ConsumableInventoryItem* item = FirstOwnedItem();
    if (!item) co_return;
    // The pointer leads into the model's list, which an update may replace during the next wait,
    // so the id is copied first.
    const std::string id = item->id;
    expander.Expand();
    co_await inventory_.HighlightConsumable(id);
    tutorials_.DoSlotsBoosterTutorial(*this);
  }

  // Goes by the count on show: an entry with a count of 2 and a displayedCount of 0 is passed
  // over.
  const ConsumableInventoryItem* FirstOwnedItem() const {
    return FindIf(services_.Get<ConsumableInventoryModel>().GetAllItems(),
                  [](const auto& item) { return item.displayedCount > 0; });
  }

  // Null for the item and null for its button both end as null, so callers can pass on a failed
  // lookup unchecked.
  GameObject* TriggerButtonOf(const ConsumableInventoryItem* item) const {
    const ui::BaseButton* button =
        item ? services_.Get<ActionButtons>().Find(kCreateTriggerConsumableButton, item->id) : nullptr;
    return button ? &button->Object() : nullptr;
  }

  Dependencies services_;
  ConsumableInventoryController& inventory_;
  ui::ISlotsTutorialManager& tutorials_;
  bool isEnabled_ = true;  // as the widget is built
  TaskScope tasks_;
  // Declared last and so destroyed first: the listeners are gone before the task scope in which
  // they start coroutines.
  Subscriptions subscriptions_;
};

/// Once, after the player's first completed collection.
void DoBoosterInventoryButtonShroud(const sequencer::ArgsParams& p, const sequencer::ViewLookup& views,
                                    PlayerPrefs& prefs, ui::ISlotsTutorialManager& tutorials) {
  constexpr auto kIsDue = PlayerPrefsKey::ftue_flag_show_firstTimeCompleteCollection;
  GameObject* button = p.args.empty() ? nullptr : views.GetView(p.args[0]);
  // A missing argument or view leaves the preference at 1, so a later run of the action can still
  // show the shroud.
  if (!button || prefs.GetInt(kIsDue) != 1) return;
  prefs.SetInt(kIsDue, 0);
  tutorials.DoBoosterInventoryButtonShroud(*button);
}

void AddTutorialActions(sequencer::EventSequencerActionMap& actions) {
  actions.AddInstant("DoBoosterInventoryButtonShroud", &DoBoosterInventoryButtonShroud);
}

class ConsumableInventoryTutorialBindingModule final : public ContextBindingModule {
  void OnBind() override { Bind<ConsumableInventoryTutorialController>().ToSelf(); }
  void OnPostBind() override { AddTutorialActions(GetInstance<sequencer::EventSequencerActionMap>()); }
  // Getting the instance is what constructs the controller, and its constructor does the
  // subscribing.
  void OnInit() override { GetInstance<ConsumableInventoryTutorialController>(); }
};

}  // namespace

void AddConsumableInventoryTutorial(FeatureRegistry& features) {
  features.AddModule<ConsumableInventoryTutorialBindingModule>("consumableinventorytutorial");
  features.Table<sequencer::LocalActions>().Add(&AddTutorialActions, {"consumableinventorytutorial"});
}

}  // namespace velkor::meta
