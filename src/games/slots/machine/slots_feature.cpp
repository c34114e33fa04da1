/*
 * Registers slot machines with the application: which modules make up a slot's context, which
 * names documents can use for modules and events, and which actions sequences can call. AddSlots
 * is the entry point and creates two kinds of slot, one that uses the normal bindings and one that
 * replaces some of them to play locally. Both share the same chain of modules, built by
 * AddSlotKind. Within a context, binding comes first, then the bet actions are added, and then
 * OnInit applies options and starts listening for reroutes.
 */
#include "games/slots/machine/slots_feature.h"

#include "analytics/events/bi_event_details.h"
#include "config/document_types.h"
#include "framework/feature_registry.h"
#include "games/core/context/game_kinds.h"
#include "games/core/context/game_signals.h"
#include "games/core/game_cheat_resolver.h"
#include "games/slots/features/accumulation/accumulation_features.h"
#include "games/slots/features/default_feature_definitions.h"
#include "games/slots/features/features_bindings.h"
#include "games/slots/features/sticky/sticky_symbol_actions.h"
#include "games/slots/machine/basic_slots_bi_logger.h"
#include "games/slots/machine/basic_slots_controller.h"
#include "games/slots/machine/basic_slots_sub_view_hooks.h"
#include "games/slots/machine/basic_slots_view.h"
#include "games/slots/machine/bet_bar/bet_buttons.h"
#include "games/slots/machine/bet_bar/mode_and_help_buttons.h"
#include "games/slots/machine/bet_bar/new_popsicle.h"
#include "games/slots/machine/bet_bar/new_popsicle_message.h"
#include "games/slots/machine/bonus_game_transitions.h"
#include "games/slots/machine/pay_table.h"
#include "games/slots/machine/reels_interaction_controller.h"
#include "games/slots/machine/slot_actions.h"
#include "games/slots/machine/slot_bet_controller.h"
#include "games/slots/machine/slot_bonus_games.h"
#include "games/slots/machine/slot_events_controller.h"
#include "games/slots/machine/slot_level_ups.h"
#include "games/slots/machine/slots_signal_listener.h"
#include "games/slots/machine/spin/auto_play_controller.h"
#include "games/slots/machine/spin/free_spins_controller.h"
#include "games/slots/machine/spin/spin_celebration.h"
#include "games/slots/machine/spin/spin_flow.h"
#include "games/slots/machine/spin/spin_loop.h"
#include "games/slots/machine/spin/spin_payment.h"
#include "games/slots/machine/spin_button_controller.h"
#include "games/slots/model/basic_slots_event.h"
#include "games/slots/model/basic_slots_model.h"
#include "games/slots/model/bets/slots_chip_spender.h"
#include "games/slots/model/config/basic_slots_config.h"
#include "games/slots/model/free_spins_model.h"
#include "games/slots/model/server/local_slots_api_controller.h"
#include "games/slots/model/slot_hooks.h"
#include "games/slots/model/slot_model_bindings.h"
#include "games/slots/model/slot_options.h"
#include "games/slots/reels/dynamic/dynamic_reels_binding_module.h"
#include "games/slots/reels/in_place/in_place_reels_bindings.h"
#include "games/slots/reels/reel_actions.h"
#include "games/slots/reels/reels_bindings.h"
#include "games/slots/sidebar/slot_sidebar.h"
#include "games/slots/wins/wins_bindings.h"
#include "platform/sharing/screen_describers.h"
#include "sequencer/playback/common_actions.h"
#include "sequencer/playback/event_names.h"
#include "sequencer/playback/local_actions.h"
#include "sequencer/routing/game_manifest_model.h"
#include "ui/dialogs/lunet_dialog_config.h"
#include "ui/elements/configured_contexts.h"
#include "ui/hud/currency_claimer.h"
#include "ui/navigation/i_view_controller.h"

namespace velkor::slots {

namespace {

/// Comes first, so that features can rebind the hooks.
class SlotHookBindings final : public ContextBindingModule {
  void OnBind() override {
    Bind<SlotHooks>().ToSelf();
    Bind<IProgressiveSlotsController>().ToSelf();
    Bind<IQuestSlotsController>().ToSelf();
  }
};

// Reads the config on each call instead of keeping the id, so the answer follows whatever the
// source holds at that time.
class DefaultInitSettingId final : public games::IInitSettingId {
 public:
  INJECT(DefaultInitSettingId(const ISource<BasicSlotsConfig>& config)) : config_(config) {}

  std::string Get() const override { return config_.Get().DefaultInitSettingId(); }

 private:
  const ISource<BasicSlotsConfig>& config_;
};

// Binds the controllers and views of one slot. Where a line chains several types before its
// target, they all lead to the same class, so callers can ask for the narrow interface or for the
// class itself.
class BasicSlotsBindingModule final : public ContextBindingModule {
  void OnBind() override {
    Bind<SlotOptions>().ToSelf();
    Bind<games::IInitSettingId>().To<DefaultInitSettingId>();
    Rebind<games::GameSubViewHooks>().To<BasicSlotsSubViewHooks>();
    // Both names are needed: the interface serves the rerouting code, while OnInit below asks for
    // the class.
    Rebind<sequencer::IRerouteTransferFactory>().Bind<SlotBonusGames>().To<SlotBonusGames>();
    Bind<games::IBILogger>().Bind<BasicSlotsBILogger>().To<BasicSlotsBILogger>();

    Rebind<games::IGameEngineView>().Bind<BasicSlotsView>().To<BasicSlotsView>();
    Bind<NewPopsicle>().ToSelf();
    Bind<BetButtons>().ToSelf();
    Bind<ModeAndHelpButtons>().ToSelf();
    Bind<NewPopsicleMessage>().Bind<IPopsicleMessage>().ToSelf();

    // The interfaces in this chain share one binding to the controller. Splitting it into separate
    // bindings could give callers different controllers with different state.
    Rebind<games::IGameEntryExitController>()
        .Bind<games::IGameEngineController>()
        .Bind<games::ISubGameHost>()
        .Bind<IBasicSlotsController>()
        .Bind<BasicSlotsController>()
        .To<BasicSlotsController>();
    Bind<SpinLoop>().ToSelf();
    Bind<SpinPayment>().ToSelf();
    Bind<SpinFlow>().ToSelf();
    Bind<SpinCelebration>().ToSelf();
    Bind<SlotBetController>().ToSelf();
    Bind<SlotLevelUps>().ToSelf();
    Bind<BonusGameTransitions>().ToSelf();
    Bind<PayTableDialog>().ToSelf();
    Bind<ReelsInteractionController>().ToSelf();
    Bind<AutoPlayController>().ToSelf();
    Bind<SlotEventsController>().ToSelf();
    Bind<SpinButtonController>().Bind<ISpinButtonController>().ToSelf();
    Bind<FreeSpinsController>().Bind<IFreeSpinsController>().ToSelf();
  }

  // Needs the action map, which can be fetched only once the binding phase is over.
  void OnPostBind() override { AddBetActions(GetInstance<sequencer::EventSequencerActionMap>()); }

  void OnInit() override {
    // NoSlotControls serves as a mark: its presence in the context is enough, and its content
    // isn't read.
    if (GetContext().TryGet<NoSlotControls>()) GetInstance<BasicSlotsModel>().hasControls = false;
    // The transfer is asked for here just to log the action that it leads to. The empty handle
    // gives the sender of the signal nothing to wait for.
    rerouting_ = GetInstance<games::GameSignals>().bonusGameRerouteHandleSignal.AddListener([this] {
      GetInstance<BasicSlotsBILogger>().LogRecovery(GetInstance<SlotBonusGames>().GetRerouteTransfer().eventAction);
      return TaskHandle();
    });
  }

  Subscription rerouting_;
};

/// Plays prepared spins without the server, for the chips on the device.
class LocalSlotsBindingModule final : public ContextBindingModule {
  // Must be bound after the modules that it overrides, which is why AddSlotKind puts it last. The
  // cheat resolver is removed and gets no replacement.
  void OnBind() override {
    // Binds a finished object instead of a type, because isLocal has to differ from the default
    // options.
    Rebind<SlotOptions>().To(std::make_unique<SlotOptions>(SlotOptions{.isLocal = true}));
    Rebind<ISlotsChipSpender>().To<LocalSlotsChipSpender>();
    Rebind<IBasicSlotsApiController>().To<LocalSlotsApiController>();
    Rebind<ui::ICurrencyClaimer>().To<ui::LocalCurrencyClaimer>();
    Unbind<games::GameCheatResolver>();
  }
};

// Adds the slot's name and any running free spins to the analytics details of a screen. Fields
// that can't be determined keep the value they had.
void DescribeSlot(const ui::ISubViewController& screen, analytics::AWSBIEventDetails& details) {
  Context* context = screen.GetContext();
  // The free spins model tells a slot from other screens: without a context, or without this model
  // in it, the screen is left undescribed.
  const auto* freeSpins = context ? context->TryGet<FreeSpinsModel>() : nullptr;
  if (!freeSpins) return;
  const std::string& configId = context->Get<ISource<sequencer::EventAction>>().Get().actionId;
  // The action id is a config id, which the manifest translates into the game's id. If the
  // manifest has no match, the name isn't set, but the free spin check still runs.
  if (const auto game = context->Get<sequencer::GameManifestModel>().GetFromConfigId(configId))
    details.gameName = game->id;
  if (freeSpins->CurrentState().isFreeSpinMode) details.bonusGameName = "FreeSpin";
}

// The order of the modules matters. The hooks come first so that later modules can rebind them,
// and the variants come last so that they can replace any binding before them. The enum name of
// the kind is also registered as a type of "Game" document, so LocalSlots reads its documents as
// BasicSlotsConfig too.
template <class... Variants>
void AddSlotKind(FeatureRegistry& features, games::GameLoaderType type) {
  features.Table<games::GameKinds>()
      .Add<BasicSlotsConfig, SlotHookBindings, SlotModelBindings, ReelsBindings, WinsBindings, FeaturesBindings,
           BasicSlotsBindingModule, Variants...>(type);
  features.Table<config::DocumentTypes>().AddAction<BasicSlotsConfig>("Game", std::string(EnumName(type)));
}

}  // namespace

void AddSlots(FeatureRegistry& features) {
  AddSlotKind(features, games::GameLoaderType::BasicSlots);
  AddSlotKind<LocalSlotsBindingModule>(features, games::GameLoaderType::LocalSlots);
  AddSidebarComponents(features);
  // Modules added by name are separate from the kinds above. The same class can be reached both
  // ways, as these first two are.
  features.AddModule<BasicSlotsBindingModule>("basicslots");
  features.AddModule<LocalSlotsBindingModule>("localslots");
  features.AddModule<DynamicReelsBindingModule>("dynamicreels");
  features.AddModule<FallingReelsBindingModule>("fallingreels");
  features.AddModule<ConfigurableAnimationReelsBindingModule>("configurableanimationreels");
  features.AddModule<WaysBindingModule>("ways");
  features.AddModule<AdjacentBindingModule>("adjacent");

  features.AddModule<SlotsSignalListenerBindingModule>("elementsslotssignallistener");
  features.AddModule<PaytableBindingModule>("paytable");
  // The pay table module is registered twice: by name above, and here for elements.
  features.Table<ui::ContextModules>().AddToElements<PaytableBindingModule>();

  auto& documents = features.Table<config::DocumentTypes>();
  documents.AddReference<ui::LunetDialogConfig>("PaytableId");
  documents.AddCodeView("Popsicle");
  documents.AddCodeView("reels");
  documents.AddCodeView("LoyaltyAccumulator");
  documents.AddCodeView("FreeSpinAccumulator");
  features.Table<platform::ScreenDescribers>().games.push_back(&DescribeSlot);
  auto& events = features.Table<sequencer::EventNames>();
  events.Add<BasicSlotsEvent>();
  // These events are raised by plain strings, so the spelling must match the place that raises
  // them. The first three come from SlotsSignalListenerBindingModule.
  events.Add({"SpinStarted", "PreWinCelebration", "BetChanged", "OnMoveToNextPage", "OnMoveToPreviousPage",
              "SlotsBigWinDisplayed", "SlotsHugeWinDisplayed", "SlotsEpicWinDisplayed"});
  AddDefaultFeatureEvents(events);
  features.Table<sequencer::LocalActions>().Add(&AddAccumulationActions);
  features.Table<sequencer::LocalActions>().Add(&AddPayTableActions);
  features.Table<sequencer::LocalActions>().Add(&AddReelActions);
  features.Table<sequencer::LocalActions>().Add(&AddStickySymbolActions);
  // The same function also fills the action map of each slot's context in OnPostBind, so a change
  // to the bet actions shows in both places.
  features.Table<sequencer::LocalActions>().Add(&AddBetActions);
  // The lock actions go into the common table, unlike the ones above, which are local.
  features.Table<sequencer::CommonActions>().Add(&AddSlotLockActions);
}

}  // namespace velkor::slots
