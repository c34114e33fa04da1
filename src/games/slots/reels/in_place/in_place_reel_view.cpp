/*
 * Keeps a column whose symbols are swapped in place. At a stop, a derived reel calls `ReplaceRow`
 * for its rows, which collects the old views in `replaced_`, and hands them back later with
 * `ReturnReplacedToPool`. A frozen stop returns them too, then writes the landing playfield
 * straight onto the positions in the column.
 */
#include "games/slots/reels/in_place/in_place_reel_view.h"

#include "base/async/task_loop.h"
#include "base/log/static_logger.h"
#include "games/slots/model/latest_slots_spin.h"

#include <numeric>

namespace velkor::slots {

InPlaceReelView::InPlaceReelView(std::unique_ptr<SlotSymbolViews> symbols, const LatestSpinSource& latestSpin)
    : ReelView(std::move(symbols)), latestSpin_(latestSpin) {}

std::vector<int> InPlaceReelView::Rows() const {
  std::vector<int> rows(symbols_->Count());
  // Row 0 is the first one after the pre-padding: 5 positions with a pre-padding of 1 give -1, 0,
  // 1, 2, 3.
  std::iota(rows.begin(), rows.end(), -Model().symbolPrePadding);
  return rows;
}

void InPlaceReelView::Init(const std::vector<std::string>& reelStripSymbols) {
  // A short strip repeats: with 3 symbols, position 4 takes symbol 1. An empty strip skips the
  // loop and so the modulo by zero.
  for (int i = 0; i < symbols_->Count() && !reelStripSymbols.empty(); ++i)
    symbols_->SetMappedSymbol(i, reelStripSymbols[i % reelStripSymbols.size()]);
  ShowLandingPlayfield();
}

void InPlaceReelView::ShowLandingPlayfield() {
  for (const int row : Rows()) GetVisibleSymbol(row).landedVisibleSymbolIndex = row;
  const SlotsPlayfield& playfield = latestSpin_.Get().landingPlayfield;
  if (playfield.IsValid()) SwitchReel(playfield.GetPaddedReel(Index()), playfield.GetPaddingLength(Index()));
}

Task<> InPlaceReelView::CoBounceToStop() { co_await NextFrame(); }

void InPlaceReelView::FrozenSpinStop() {
  for (SlotSymbolView* view : symbols_->GetAll()) view->Move({});
  ReturnReplacedToPool();
  ShowLandingPlayfield();
}

TaskHandle InPlaceReelView::NudgeReel(int) {
  QvLog::LogError("Can't nudge reel {}, which has no scrolling strip.", Index());
  return {};
}

void InPlaceReelView::RecycleRemovedSymbols() {
  for (const Ref<SlotSymbolView>& view : symbols_->SymbolsToBeRemoved()) {
    // Signalled before the base recycles the views, while they still carry their landed row.
    if (view) landedSymbolCycled_.Dispatch(Index(), *view, view->landedVisibleSymbolIndex);
  }
  ReelView::RecycleRemovedSymbols();
}

void InPlaceReelView::CleanDirtySymbols() {
  for (int i = 0; i < symbols_->Count(); ++i) symbols_->CleanDirtySymbol(i);
}

SlotSymbolView& InPlaceReelView::ReplaceRow(int row) {
  SlotSymbolView& old = GetVisibleSymbol(row);
  const SlotsPlayfield& playfield = latestSpin_.Get().landingPlayfield;
  const SymbolCoordinate cell{Index(), row};
  SlotSymbolView& view = symbols_->GetPositionedPooledSymbol(row);
  symbols_->SetNewSlotSymbolView(row + Model().symbolPrePadding, view);
  replaced_.emplace_back(old);

  // A cell outside the playfield has no result, so it keeps the id of the symbol it replaces.
  symbols_->SetMappedSymbol(view, playfield.Contains(cell) ? playfield.GetVisibleSymbol(cell) : old.UnmappedSymbolId());
  view.landedVisibleSymbolIndex = row;
  landingSymbolCreated_.Dispatch(Index(), view, row);
  return view;
}

void InPlaceReelView::ReturnReplacedToPool() {
  for (const Ref<SlotSymbolView>& view : std::exchange(replaced_, {})) {
    if (view) symbols_->ReturnToPool(*view);
  }
}

}  // namespace velkor::slots
