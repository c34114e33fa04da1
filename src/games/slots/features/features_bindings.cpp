/*
 * Wires the choreography into a slot's context: first the shared models and controllers, then the
 * `ISlotsFeature` classes by type, and once binding is over the sequencer actions. The
 * `SlotsFeatureType` given as a name joins a definition's `feature` to the class that presents it.
 * Every type that the default definitions use has its binding here, and a new one needs the same.
 */
#include "games/slots/features/features_bindings.h"

#include "games/slots/features/accumulation/accumulation_features.h"
#include "games/slots/features/accumulation/accumulation_model.h"
#include "games/slots/features/counters/counter_features.h"
#include "games/slots/features/reel_changes/expanding_symbols_feature.h"
#include "games/slots/features/reel_changes/nudging_reels_feature.h"
#include "games/slots/features/reel_changes/reel_strip_swapper_feature.h"
#include "games/slots/features/slots_choreographer.h"
#include "games/slots/features/slots_game_features_controller.h"
#include "games/slots/features/sticky/sticky_symbol_actions.h"
#include "games/slots/features/sticky/sticky_symbol_features.h"
#include "games/slots/features/sticky/sticky_symbols_controller.h"
#include "games/slots/features/symbol_events/symbol_features.h"
#include "games/slots/features/symbol_events/symbol_interactions.h"
#include "games/slots/features/tumbling_reel_features.h"
#include "games/slots/features/win_line_multiplier_feature.h"
#include "games/slots/sidebar/game_sidebar_controller.h"
#include "games/slots/sidebar/slot_sidebar.h"

namespace velkor::slots {

void FeaturesBindings::OnBind() {
  Bind<SymbolInteractionEventParamsFactory>().ToSelf();
  Bind<GameSidebarController>().ToSelf();
  Bind<SlotSidebar>().ToSelf();
  Bind<AccumulationModel>().ToSelf();
  Bind<SlotsChoreographer>().ToSelf();
  // One binding answers for two types, so code that asks for `IPostWinFeatures` needn't know the
  // controller's class.
  Bind<SlotsGameFeaturesController>().Bind<IPostWinFeatures>().ToSelf();

  // The only `Rebind` here: the interface is taken over rather than bound a second time, and the
  // same binding also answers for the concrete class.
  Rebind<IStickySubSymbolsModel>().Bind<StickySubSymbolsModel>().To<StickySubSymbolsModel>();
  Bind<StickySymbolsController>().ToSelf();

  // All features are bound to the same interface, so the name is the only thing that tells them
  // apart. Two bindings with one name would be ambiguous.
  Bind<ISlotsFeature>().To<StickySymbolFeature>().ToName(SlotsFeatureType::StickySymbol);
  Bind<ISlotsFeature>().To<StickySymbolUpdateFeature>().ToName(SlotsFeatureType::StickySymbolUpdate);
  Bind<ISlotsFeature>().To<StickySymbolRemoveFeature>().ToName(SlotsFeatureType::StickySymbolRemove);
  Bind<ISlotsFeature>().To<StickySymbolRecoverFeature>().ToName(SlotsFeatureType::StickySymbolRecover);
  Bind<ISlotsFeature>().To<EarlySymbolTransformFeature>().ToName(SlotsFeatureType::EarlySymbolTransform);
  Bind<ISlotsFeature>().To<VelkorCounterFeature>().ToName(SlotsFeatureType::VelkorCounter);
  Bind<ISlotsFeature>().To<BatchedVelkorCounterFeature>().ToName(SlotsFeatureType::BatchedVelkorCounter);
  Bind<ISlotsFeature>().To<VelkorCounterRecoverFeature>().ToName(SlotsFeatureType::VelkorCounterRecover);
  Bind<ISlotsFeature>().To<ReelStripSwapperFeature>().ToName(SlotsFeatureType::ReelStripSwapper);
  Bind<ISlotsFeature>().To<NudgingReelsFeature>().ToName(SlotsFeatureType::NudgingReel);
  Bind<ISlotsFeature>().To<ExpandingSymbolsFeature>().ToName(SlotsFeatureType::ExpandingSymbol);
  Bind<ISlotsFeature>().To<AccumulatorFeature>().ToName(SlotsFeatureType::Accumulator);
  Bind<ISlotsFeature>().To<AccumulateMaxFeature>().ToName(SlotsFeatureType::AccumulateMax);
  // The overlay has no class named after it here. Its type is served by the general interaction
  // feature, which is not the `AllSymbolsFeature` bound next.
  Bind<ISlotsFeature>().To<AllSymbolsInteractionFeature>().ToName(SlotsFeatureType::OverlayingReel);
  Bind<ISlotsFeature>().To<AllSymbolsFeature>().ToName(SlotsFeatureType::AllSymbols);
  Bind<ISlotsFeature>().To<ConnectSymbolsFeature>().ToName(SlotsFeatureType::ConnectSymbol);
  Bind<ISlotsFeature>().To<RandomSymbolFeature>().ToName(SlotsFeatureType::RandomSymbol);
  Bind<ISlotsFeature>().To<TransformSymbolFeature>().ToName(SlotsFeatureType::TransformSymbol);
  Bind<ISlotsFeature>().To<ScatterWinMultiplierFeature>().ToName(SlotsFeatureType::ScatterWinMultiplier);
  Bind<ISlotsFeature>().To<TumblingReelFeature>().ToName(SlotsFeatureType::TumblingReel);
  // Separate from `TumblingReel` because the default steps run the two at different moments, the
  // tumble before the win celebration and this one after it.
  Bind<ISlotsFeature>().To<TumblingReelFinalCelebrationFeature>().ToName(
      SlotsFeatureType::TumblingReelFinalCelebration);
  Bind<ISlotsFeature>().To<WinLineMultiplierFeature>().ToName(SlotsFeatureType::WinLineMultiplier);
}

// Resolving the action map needs the bindings in place, so this waits until `OnBind` is over. Both
// calls extend the same kind of map.
void FeaturesBindings::OnPostBind() {
  AddAccumulationActions(GetInstance<sequencer::EventSequencerActionMap>());
  AddStickySymbolActions(GetInstance<sequencer::EventSequencerActionMap>());
}

}  // namespace velkor::slots
