/*
 * Takes a dynamic reel from its start to its landing. The result is set when it arrives, but
 * enters only once `CoStopSpin` releases it.
 */
#include "games/slots/reels/dynamic/new_spinning_reel_view.h"

#include "games/slots/reels/reel_events_controller.h"

namespace velkor::slots {

Task<> NewSpinningReelView::CoStartSpin(bool skipWindUp) {
  symbolModel_.ClearResults();
  co_await StartAcceleration(skipWindUp);
}

void NewSpinningReelView::SyncReelBySymbol(float deltaTime) {
  PlaceAtRest();
  Advance(deltaTime);
}

Task<> NewSpinningReelView::CoReceivedResult() {
  WaitToStop();
  co_await NextFrame();
  SetResult();
}

Task<> NewSpinningReelView::CoStopSpin() {
  PrepareResultEdges();
  SetResult();  // again, with the inserted symbols
  // Without a row to stop on, or without speed, the landing could not be reached by scrolling, so
  // the reel stops at once.
  if (!symbolModel_.HasTopRow() || LacksSpeed()) co_return FrozenSpinStop();
  symbolModel_.ShowResults();
  StartDeceleration();
  // `OnResultSymbolEntered` ends this wait when the result's row 0 is the first visible symbol.
  co_await Until([this] { return state_ != SpinControl::Decelerate; });
}

void NewSpinningReelView::OnResultSymbolEntered() {
  const auto landsOn = [](const SlotSymbolView& view, int row) {
    return view.isLandingSymbol && view.landedVisibleSymbolIndex == row;
  };
  if (landsOn(symbols_->Get(0), -Model().symbolPrePadding)) reelEvents_.OnReelLandedEarly(Index());
  if (landsOn(symbols_->GetVisible(0), 0)) state_ = SpinControl::Stop;
}

}  // namespace velkor::slots
