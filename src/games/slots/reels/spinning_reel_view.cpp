#include "games/slots/reels/spinning_reel_view.h"

#include "games/slots/reels/reel_events_controller.h"

namespace velkor::slots {

namespace {

/// "ReelLandedEarly" is raised when this row of the result passes the top of the window.
constexpr int kEarlyLandingRow = 3;

}  // namespace

Task<> SpinningReelView::CoStartSpin(bool skipWindUp) {
  const TaskHandle acceleration = StartAcceleration(skipWindUp);
  motion_ = tasks_.Start(CoSpinController());
  co_await acceleration;
}

Task<> SpinningReelView::CoSpinController() {
  while (state_ != SpinControl::Stop) {
    co_await NextFrame();
    Advance(runner_.DeltaTime());
  }
}

void SpinningReelView::OnResultSymbolEntered() {
  const SlotSymbolView& top = symbols_->GetVisible(0);
  if (top.isLandingSymbol && top.landedVisibleSymbolIndex == kEarlyLandingRow) reelEvents_.OnReelLandedEarly(Index());
  if (--wrapsUntilStop_ == 0) state_ = SpinControl::Stop;
}

bool SpinningReelView::ReadyToStop() const {
  return (HasReplacedColumn() && !symbolModel_.HasResultSymbols()) || IsStuck();
}

Task<> SpinningReelView::CoStopSpin() {
  WaitToStop();
  co_await Until([this] { return ReadyToStop(); });
  if (IsStuck()) co_return FrozenSpinStop();

  PrepareResultEdges();
  SetResult();
  // The result enters from its last symbol up to row 0, which then has to pass the padding.
  if (!symbolModel_.HasResultSymbols() || symbolModel_.NextResultSymbolIndex() < 0) co_return FrozenSpinStop();
  wrapsUntilStop_ = symbolModel_.NextResultSymbolIndex() + 1 + Model().symbolPrePadding;
  StartDeceleration();
  if (co_await motion_ == TaskOutcome::Failed) FrozenSpinStop();
}

}  // namespace velkor::slots
