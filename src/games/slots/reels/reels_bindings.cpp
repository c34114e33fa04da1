/*
 * Registers the parts from which a slot's reels are built, spun and stopped, then connects them to
 * the running context. The bindings pick the variants: reels of the spinning kind and a slam stop
 * for all reels at once. Instances are fetched only in the step after binding, when the reel
 * actions join the sequencer's map and the symbol model starts to listen for responses.
 */
#include "games/slots/reels/reels_bindings.h"

#include "games/slots/model/basic_slots_signals.h"
#include "games/slots/reels/reel_actions.h"
#include "games/slots/reels/reel_events_controller.h"
#include "games/slots/reels/reel_tumbler.h"
#include "games/slots/reels/reels_view.h"
#include "games/slots/reels/slot_symbol_lookup.h"
#include "games/slots/reels/slots_reel_factory.h"
#include "games/slots/reels/spinning_reel_view.h"
#include "games/slots/reels/stopping/reel_stopper.h"
#include "games/slots/reels/stopping/slam_stop_controller.h"
#include "games/slots/reels/stopping/spin_timer.h"
#include "games/slots/reels/strips/pre_transform_symbol_model.h"
#include "games/slots/reels/strips/reel_strips_model.h"
#include "games/slots/reels/sub_symbol_controller.h"
#include "games/slots/reels/symbol_map_swap_controller.h"
#include "games/slots/reels/symbols/slots_symbol_factory.h"
#include "games/slots/reels/symbols/symbol_mapper.h"

namespace velkor::slots {

void ReelsBindings::OnBind() {
  Bind<ReelsView>().ToSelf();
  // `SlotsReelFactory` makes its reels through this signature, so another kind of reel needs a
  // change only here.
  BindFactory<ReelView(std::unique_ptr<SlotSymbolViews>)>().To<SpinningReelView>();
  Bind<IReelTumbler>().To<ReelTumbler>();
  Bind<SlotsReelFactory>().ToSelf();
  Bind<ReelEventsController>().ToSelf();
  Bind<SlotSymbolLookup>().Bind<ISlotSymbolLookup>().ToSelf();

  Bind<SlotsSymbolFactory>().ToSelf();
  Bind<SlotSymbolViewFactory>().ToSelf();
  Bind<SubSymbolController>().ToSelf();

  Bind<ReelStripsModel>().ToSelf();
  Bind<ReelStripSwapper>().ToSelf();
  Bind<SymbolMapper>().ToSelf();
  Bind<PreTransformSymbolModel>().ToSelf();
  Bind<SymbolMapSwapController>().ToSelf();

  Bind<ReelStopper>().ToSelf();
  Bind<SpinTimer>().ToSelf();
  Bind<ISlamStopController>().To<AllAtOnceSlamStopController>();
}

void ReelsBindings::OnPostBind() {
  AddReelActions(GetInstance<sequencer::EventSequencerActionMap>());
  // The listener holds a plain pointer to the model, so the subscription must not outlive it.
  responseReceived_ = GetInstance<BasicSlotsSignals>().slotsResponseReceivedSignal.AddListener(
      std::bind_front(&PreTransformSymbolModel::UpdateReelStripTransform, &GetInstance<PreTransformSymbolModel>()));
}

}  // namespace velkor::slots
