/*
 * Selects by rebinding which kind of reel view the factory makes, and for the configurable
 * animation reels also which symbol views and tumbler go with them.
 */
#include "games/slots/reels/in_place/in_place_reels_bindings.h"

#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/model/params/slots_common_event_params_factory.h"
#include "games/slots/reels/in_place/configurable_animation_reel_view.h"
#include "games/slots/reels/in_place/falling_reel_view.h"
#include "games/slots/reels/reel_tumbler.h"
#include "games/slots/reels/symbols/slots_symbol_factory.h"

namespace velkor::slots {

namespace {

// Adds a bare `NakedSlotSymbolView` component to the container it is given.
class NakedSlotSymbolViewFactory final : public SlotSymbolViewFactory {
  SlotSymbolView& AddSlotSymbolView(GameObject& container) const override {
    return container.AddComponent<NakedSlotSymbolView>();
  }
};

}  // namespace

void FallingReelsBindingModule::OnBind() {
  RebindFactory<ReelView(std::unique_ptr<SlotSymbolViews>)>().To<FallingReelView>();
}

void ConfigurableAnimationReelsBindingModule::OnBind() {
  RebindFactory<ReelView(std::unique_ptr<SlotSymbolViews>)>().To<ConfigurableAnimationReelView>();
  Rebind<SlotSymbolViewFactory>().To<NakedSlotSymbolViewFactory>();
  // Binds the interface's own class, whose `TumbleSymbol` returns an empty tween, so cascades
  // don't move symbols from code here.
  Rebind<IReelTumbler>().ToSelf();
}

}  // namespace velkor::slots
