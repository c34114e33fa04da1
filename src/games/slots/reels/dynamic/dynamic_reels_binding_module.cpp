/*
 * Replaces the reels view and the reel factory together: `NewReelsView` drives its reels through
 * `SpinFull`, and `NewSpinningReelView` answers that by advancing by the given time step.
 */
#include "games/slots/reels/dynamic/dynamic_reels_binding_module.h"

#include "games/slots/model/feature_models.h"
#include "games/slots/model/free_spins_model.h"
#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/model/playfield/tall_symbols_model.h"
#include "games/slots/model/symbols_insertion_model.h"
#include "games/slots/reels/dynamic/new_reels_view.h"
#include "games/slots/reels/dynamic/new_spinning_reel_view.h"

namespace velkor::slots {

void DynamicReelsBindingModule::OnBind() {
  Rebind<ReelsView>().To<NewReelsView>();
  RebindFactory<ReelView(std::unique_ptr<SlotSymbolViews>)>().To<NewSpinningReelView>();
}

}  // namespace velkor::slots
