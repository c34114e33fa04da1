/*
 * Translates cells into the objects shown there, and puts final symbols in place of those the
 * reels landed on. Lookups for a covering symbol first go from the cell to that symbol's main
 * cell, using the final playfield of the latest spin, and then ask the reel for the view. Nothing
 * is cached, so each answer follows the current spin and reels.
 */
#include "games/slots/reels/slot_symbol_lookup.h"

#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/model/playfield/symbol_factory.h"
#include "games/slots/reels/reels_view.h"
#include "games/slots/reels/sub_symbol_controller.h"
#include "sequencer/views/view_lookup.h"

namespace velkor::slots {

namespace {

/// The position has logged a symbol that it lacks. Its container stands in, so that landings and wins still play.
GameObject& ShownObject(const SlotSymbolView& view) {
  GameObject* symbol = view.FindSymbol(view.CurrentSymbolId());
  return symbol ? *symbol : view.Object();
}

}  // namespace

SlotSymbolLookup::SlotSymbolLookup(Lazy<ReelsView> reels, const SubSymbolController& subSymbols,
                                   const IStickySubSymbolsModel& stickySymbols, const SymbolFactory& symbolFactory,
                                   const LatestSpinSource& latestSpin, const sequencer::ViewLookup& views)
    : reels_(reels),
      subSymbols_(subSymbols),
      stickySymbols_(stickySymbols),
      symbolFactory_(symbolFactory),
      latestSpin_(latestSpin),
      views_(views) {}

// The first position of a combined symbol stands for all its cells: if it covers {1, 0} to {1, 2}
// in that order, {1, 2} gives {1, 0}. A cell outside the playfield is returned as it is, which
// leaves it to the reels to reject it.
SymbolCoordinate SlotSymbolLookup::GetMainCell(SymbolCoordinate cell) const {
  const SlotsPlayfield& playfield = latestSpin_.Get().finalPlayfield;
  return playfield.Contains(cell) ? symbolFactory_.GetSymbol(playfield, cell).positions.front() : cell;
}

SlotSymbolView& SlotSymbolLookup::GetSymbol(SymbolCoordinate cell) const {
  return reels_->GetReel(cell.reelIndex).GetVisibleSymbol(cell.symbolIndex);
}

GameObject& SlotSymbolLookup::GetCurrentSymbol(SymbolCoordinate cell) const {
  return ShownObject(GetSymbol(GetMainCell(cell)));
}

GameObject& SlotSymbolLookup::GetActiveSymbol(SymbolCoordinate cell) const {
  const SymbolCoordinate main = GetMainCell(cell);
  if (stickySymbols_.HasStickySubSymbol(main)) {
    // The model may report a sticky symbol that has no view here; the symbol beneath is then
    // returned.
    const SlotSubSymbolState* sticky = subSymbols_.GetSubSymbol(main, SubSymbolAttachmentStrategy::Sticky);
    if (sticky && sticky->subSymbol) return sticky->subSymbol->Object();
  }
  return ShownObject(GetSymbol(main));
}

// Names the position at this very cell, even when a combined symbol covers it, unlike the next
// two.
std::string SlotSymbolLookup::GetSymbolFullName(SymbolCoordinate cell) const {
  return views_.GetFullNameOfObject(GetSymbol(cell).Object());
}

std::string SlotSymbolLookup::GetCurrentSymbolFullName(SymbolCoordinate cell) const {
  return views_.GetFullNameOfObject(GetCurrentSymbol(cell));
}

std::string SlotSymbolLookup::GetActiveSymbolFullName(SymbolCoordinate cell) const {
  return views_.GetFullNameOfObject(GetActiveSymbol(cell));
}

Vector3 SlotSymbolLookup::GetLocalVisibleSymbolPosition(SymbolCoordinate cell) const {
  return reels_->GetReel(cell.reelIndex).GetLocalVisibleSymbolPosition(cell.symbolIndex);
}

void SlotSymbolLookup::SetReels(const SlotsPlayfield& playfield) { reels_->SetReels(playfield); }

void SlotSymbolLookup::RemoveSymbolOverlay(SymbolCoordinate cell) {
  const SlotsPlayfield& playfield = latestSpin_.Get().finalPlayfield;
  // Without a valid final playfield there is nothing to replace the symbol with, so the reel keeps
  // what it shows.
  if (!playfield.IsValid()) return;
  reels_->GetReel(cell.reelIndex).SetMappedSymbol(cell.symbolIndex, playfield.GetVisibleSymbol(cell), true);
}

void SlotSymbolLookup::RemoveSymbolOverlays() {
  for (int reel = 0; reel < reels_->ReelCount(); ++reel) {
    // Rows are read per reel, since reels may differ in height.
    for (int row = 0; row < reels_->GetReel(reel).Model().rows; ++row) RemoveSymbolOverlay({reel, row});
  }
}

}  // namespace velkor::slots
