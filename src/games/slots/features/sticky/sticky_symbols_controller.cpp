/*
 * Keeps the sub-symbols on the reels in step with the sticky symbols of the model. Init builds
 * those of the opening state and then listens for results; Update does the same building for a
 * chosen bet. Both Update and OnSpinReady first clear what the model no longer has, then walk its
 * list and fill in what is absent. The spin count stored with each sub-symbol is what the next
 * result is compared with.
 */
#include "games/slots/features/sticky/sticky_symbols_controller.h"

#include "base/containers/collections.h"
#include "games/slots/features/sticky/sticky_sub_symbols_model.h"
#include "games/slots/model/basic_slots_signals.h"
#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/reels/reels_view.h"
#include "games/slots/reels/slot_symbol_lookup.h"
#include "games/slots/reels/sub_symbol_controller.h"
#include "games/slots/reels/symbols/slots_symbol_factory.h"
#include "games/slots/reels/symbols/symbol_mapper.h"

namespace velkor::slots {

namespace {

SubSymbolInfo InfoOf(const StickySubSymbol& sticky) {
  return {sticky.coordinate, SubSymbolAttachmentStrategy::Sticky, sticky.remainingSpins,
          sticky.nextSpinTransformTo.has_value()};
}

}  // namespace

void StickySymbolsController::Init() {
  Update();
  resultReady_ = services_.Get<BasicSlotsSignals>().latestResultReadySignal.AddListener([this] { OnSpinReady(); });
}

void StickySymbolsController::Update() {
  ClearDropped();
  for (const StickySubSymbol& sticky : model_.GetStickySymbols()) {
    const std::string id = StickySubSymbol::SubSymbolId(sticky.coordinate);
    // One that is already there is left alone, so its object and state survive a repeated Update.
    if (subSymbols_.GetSubSymbol(id)) continue;
    const Shared<Template> prefab = GetPrefab(sticky.coordinate);
    if (!prefab) continue;
    subSymbols_.RecoverSubSymbol(id, *prefab, InfoOf(sticky),
                                 services_.Get<SlotSymbolLookup>().GetSymbol(sticky.coordinate));
  }
}

void StickySymbolsController::OnSpinReady() {
  ClearDropped();
  const StickySubSymbolsModel::List updated = model_.GetUpdated();
  for (const StickySubSymbol& sticky : model_.GetStickySymbols()) {
    const std::string id = StickySubSymbol::SubSymbolId(sticky.coordinate);
    const bool isNew = std::ranges::count(updated, sticky.coordinate, &StickySubSymbol::coordinate) > 0 &&
                       !model_.HasExistingStickySubSymbol(sticky.coordinate);
    const SlotSubSymbolState* shown = subSymbols_.GetSubSymbol(id);
    // Must be read before the count is overwritten below. A sub-symbol shown with 0 spins gets a
    // successor if the reply holds its cell again; one shown with 2 is kept and merely counts down
    // to 1.
    const bool isLeaving = shown && shown->remainingSpins < 1;  // it goes with this spin
    if (isNew || !shown || isLeaving) subSymbols_.AddSubSymbol(id, GetPrefab(sticky.coordinate), InfoOf(sticky));
    subSymbols_.SetSubSymbolSpinsRemaining(id, sticky.remainingSpins);
  }
}

void StickySymbolsController::ClearDropped() {
  for (int reel = 0; reel < services_.Get<ReelsView>().ReelCount(); ++reel) {
    for (const std::string& id : subSymbols_.GetSubSymbolsOnReel(reel)) {
      const SlotSubSymbolState& state = *subSymbols_.GetSubSymbol(id);
      // Other features' sub-symbols may be on the reel too, hence the id check. Those with 0 spins
      // left are spared, as they leave through their own events. After a change of bet the model
      // hides symbols with spins left, so they are cleared here, and Update recreates them when
      // their bet returns.
      if (id == StickySubSymbol::SubSymbolId(state.location) && state.remainingSpins > 0 &&
          !model_.HasStickySubSymbol(state.location)) {
        subSymbols_.ClearSubSymbol(id);
      }
    }
  }
}

Shared<Template> StickySymbolsController::GetPrefab(SymbolCoordinate cell) const {
  // The symbol comes from the final playfield of the reply, not from what the reels show at the
  // moment, and is mapped before the prefab is looked up.
  const std::string& symbol = services_.Get<LatestSpinSource>().Get().finalPlayfield.GetVisibleSymbol(cell);
  return services_.Get<SlotsSymbolFactory>().GetPrefab(services_.Get<SymbolMapper>().GetMappedSymbol(symbol));
}

}  // namespace velkor::slots
