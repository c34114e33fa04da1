/*
 * Spins a reel without scrolling it: the start tweens the shown symbols down by the fall height,
 * and the stop sets replacements above their rows and drops them in. Both coroutines wait 0.5
 * seconds while a fall lasts 0.75, so motion outlives the coroutine that began it. The outgoing
 * tweens stay in `fallingOut_` until a stop completes them.
 */
#include "games/slots/reels/in_place/falling_reel_view.h"

#include "base/async/task_loop.h"
#include "games/slots/reels/reel_tumbler.h"

namespace velkor::slots {

namespace {
constexpr Vector3 kFallHeight{0, 1500, 0};
constexpr double kFallSeconds = 0.75, kWaitSeconds = 0.5;
}  // namespace

Task<> FallingReelView::CoStartSpin(bool) {
  isSpinning_ = true;
  for (const int row : Rows()) {
    SlotSymbolView& view = GetVisibleSymbol(row);
    Tween fall(view.Object(), kFallSeconds, Ease::QuadIn);
    fall.MoveBy(-kFallHeight).WhenDone([this, &view, row] { landedSymbolCycled_.Dispatch(Index(), view, row); });
    fallingOut_.push_back(view.Move(fall));
  }
  co_await Seconds(kWaitSeconds);
}

Task<> FallingReelView::CoStopSpin() {
  CleanDirtySymbols();
  for (const int row : Rows()) {
    SlotSymbolView& view = ReplaceRow(row);
    const Vector3 rest = symbols_->RestPosition(row);
    view.Object().SetLocalPosition(rest + kFallHeight);
    view.Move(FallAndBounce(view.Object(), rest, kFallSeconds));
  }
  co_await Seconds(kWaitSeconds);
  // The old falls end before their symbols go to the pool.
  FinishFallingOut();
  ReturnReplacedToPool();
  isSpinning_ = false;
}

void FallingReelView::FrozenSpinStop() {
  FinishFallingOut();
  InPlaceReelView::FrozenSpinStop();
  isSpinning_ = false;
}

/// After an early stop the old symbols are still on their way.
void FallingReelView::FinishFallingOut() {
  // The exchange empties the member first, so a repeated call completes nothing twice.
  for (Tween& fall : std::exchange(fallingOut_, {})) fall.Complete();
}

}  // namespace velkor::slots
