/*
 * Binds the slot model in two layers: what all slots share goes to the root context, and what
 * belongs to one visit goes to the slot's own context. `AddSlotModel` registers the first layer
 * together with an event parameter and a document type. The second layer wires the path from a
 * request through the tested state to the latest spin, and adds bets, playfields, features and
 * event parameters around it.
 */
#include "games/slots/model/slot_model_bindings.h"

#include "config/document_types.h"
#include "framework/feature_registry.h"
#include "games/core/basic_slots_bet_tier_state.h"
#include "games/slots/model/automatic_plays_model.h"
#include "games/slots/model/basic_slots_model.h"
#include "games/slots/model/bets/bet_model.h"
#include "games/slots/model/bets/initial_bet_calculator.h"
#include "games/slots/model/bets/last_bet.h"
#include "games/slots/model/bets/slots_chip_spender.h"
#include "games/slots/model/bets/valid_betting_tiers_factory.h"
#include "games/slots/model/config/reels_model.h"
#include "games/slots/model/free_spins_model.h"
#include "games/slots/model/latest_slots_spin_result_cache.h"
#include "games/slots/model/latest_spin_publisher.h"
#include "games/slots/model/params/slot_state_params.h"
#include "games/slots/model/params/symbol_group_count.h"
#include "games/slots/model/params/symbol_group_count_events.h"
#include "games/slots/model/params/tumble_event_params_factory.h"
#include "games/slots/model/playfield/cached_paylines_model.h"
#include "games/slots/model/playfield_model.h"
#include "games/slots/model/server/basic_slots_network_delegate.h"
#include "games/slots/model/server/slots_state_source.h"
#include "games/slots/model/slot_consumables.h"
#include "games/slots/model/slots_intro_model.h"
#include "games/slots/model/slots_locking_model.h"
#include "games/slots/model/slots_response_requester.h"
#include "games/slots/model/symbols_insertion_model.h"
#include "games/slots/model/tumbles/tumble_factory.h"
#include "games/slots/model/tumbles/tumble_state_model.h"
#include "games/slots/model/view_interfaces.h"
#include "ui/elements/params/root_event_params_factory.h"

namespace velkor::slots {

void AddSlotModel(FeatureRegistry& features) {
  // `SlotModelBindings` is not added here, since it belongs to a slot's context and not to the
  // root.
  features.AddRootModule<SharedSlotModelBindings>();
  features.Table<config::DocumentTypes>().Add<DefaultBetConfig>("InitialBet");
  features.Table<ui::EventParamProviders>().AddToAllEvents(
      "IsAutoPlay", [](Uses<AutomaticPlaysModel> services, sequencer::EventParams& params) {
        // Asked each time the function runs, so the parameter tells the present mode and not that
        // at registration.
        params.isAutoPlay = services.Get<AutomaticPlaysModel>().PlaysAutomatically();
      });
}

void SharedSlotModelBindings::OnBind() {
  Bind<games::BasicSlotsBetTierState>().ToSelf().CrossContext();
  Bind<AutomaticPlaysModel>().ToSelf().CrossContext();
  Bind<SharedSlotSignals>().ToSelf().CrossContext();
  // Has to outlive a slot's context; `SlotsIntroModel` could otherwise not tell the first visit of
  // a session from a later one.
  Bind<SessionGamesEntered>().ToSelf().CrossContext();
  // One object counts the locks of all contexts. With one for each slot, a lock taken elsewhere
  // would not stop this slot.
  Bind<SlotsLockingModel>().ToSelf().CrossContext();
  // The exception in this list: a context has its own, so that its end releases its own lock and
  // leaves those of others.
  Bind<SlotsLock>().ToSelf().PerContext();
  // Binds the interface with its default bodies, which stand for a player without consumables.
  // This works because none of its methods is pure.
  Bind<ISlotConsumables>().ToSelf().CrossContext();
  Bind<SpinTriggeredConsumablesModel>().ToSelf().CrossContext();
}

void SlotModelBindings::OnBind() {
  // A value and not a class: the rule by which wins are read, as `GetSlotsWin` takes it.
  Bind<WinRule>().To(std::make_unique<WinRule>(WinRule::Paylines));
  Bind<BasicSlotsModel>().Bind<games::IGameEngineModel>().ToSelf();
  Bind<BasicSlotsSignals>().ToSelf();
  // Not shared, because it keeps its first answer: a new visit needs a new object to decide
  // afresh.
  Bind<SlotsIntroModel>().ToSelf();
  Bind<ReelsModel>().ToSelf();

  // From a request to the latest spin.
  Bind<IBasicSlotsApiController>().To<BasicSlotsApiController>();
  // Depends on the interface bound above and not on the server class, so a different binding there
  // needs no change here.
  Bind<BasicSlotsNetworkDelegate>().ToSelf();
  // Fills the source bound next, after testing the reply.
  Bind<games::IGameStateSource>().To<SlotsStateSource>();
  // Holds the accepted state. `SlotsStateSource` needs the writable type, so both types are bound
  // together.
  Bind<Source<BasicSlotsState>>().Bind<ISource<BasicSlotsState>>().ToSelf();
  Bind<SlotsResponseRequester>().ToSelf();
  // Also run as a trial on a new state, before that state is accepted.
  Bind<LatestSpinConverter>().ToSelf();
  Bind<LatestSpinPublisher>().ToSelf();
  Bind<LatestSpinSource>().ToSelf();
  Bind<LatestSlotsSpinResultCache>().ToSelf();

  // Bets.
  Bind<games::IBetModel>().Bind<BetModel>().To<BetModel>();
  // `SlotsStateSource` runs it on a new state too, so an exception from it keeps that state from
  // being set.
  Bind<ValidBettingTiersFactory>().ToSelf();
  Bind<InitialBetCalculator>().ToSelf();
  Bind<LastBet>().ToSelf();
  Bind<ISlotsChipSpender>().To<BasicSlotsChipSpender>();

  // Playfields and symbols.
  Bind<SlotsPlayfieldFactory>().ToSelf();
  Bind<PlayfieldModel>().ToSelf();
  Bind<PlayfieldSwitcher>().ToSelf();
  Bind<SymbolFactory>().ToSelf();
  Bind<TallSymbolsModel>().ToSelf();
  Bind<SymbolsInsertionModel>().ToSelf();
  Bind<CachedPaylinesModel>().ToSelf();

  // Features.
  Bind<FreeSpinsModel>().ToSelf();
  Bind<TumbleStateModel>().ToSelf();
  Bind<TumbleFactory>().ToSelf();
  Bind<WinLineMultiplierModel>().ToSelf();
  Bind<ScatterWinMultiplierModel>().ToSelf();
  Bind<NudgingReelsModel>().ToSelf();
  // The type itself is bound despite its interface name, so it must stay a class that can be
  // created, without pure methods.
  Bind<IStickySubSymbolsModel>().ToSelf();

  // Event parameters.
  Rebind<sequencer::ICommonEventParamsFactory>()
      .Bind<SlotsCommonEventParamsFactory>()
      .To<SlotsCommonEventParamsFactory>();
  Bind<SlotStateParams>().ToSelf();
  Bind<SymbolGroupCountCache>().ToSelf();
  Bind<SymbolGroupCountEvents>().ToSelf();
  Bind<TumbleEventParamsFactory>().ToSelf();
}

}  // namespace velkor::slots
