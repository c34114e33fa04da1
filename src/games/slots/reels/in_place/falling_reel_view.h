#pragma once

#include "games/slots/reels/in_place/in_place_reel_view.h"

#include <memory>
#include <utility>
#include <vector>

namespace velkor::slots {

/// The symbols fall out of the window, and the result falls in from above. The stop ends 0.25 seconds before the
/// symbols touch down and 0.4 before they rest, so the sequences of the landing events delay themselves.
class FallingReelView final : public InPlaceReelView {
 public:
  INJECT(FallingReelView(std::unique_ptr<SlotSymbolViews> symbols, const LatestSpinSource& latestSpin))
      : InPlaceReelView(std::move(symbols), latestSpin) {}

  Task<> CoStartSpin(bool skipWindUp) override;
  bool IsSpinning() const override { return isSpinning_; }
  bool ReadyToStop() const override { return isSpinning_; }
  Task<> CoStopSpin() override;
  void FrozenSpinStop() override;

 private:
  void FinishFallingOut();

  bool isSpinning_ = false;
  std::vector<Tween> fallingOut_;
};

}  // namespace velkor::slots
