#pragma once

#include "games/forward.h"
#include "games/slots/reels/scrolling_reel_view.h"
#include "games/slots/reels/strips/reel_view_symbol_model.h"

#include <memory>
#include <utility>

namespace velkor::slots {

/// The classic reel, which moves itself and runs onto its result as soon as it is told to stop.
class SpinningReelView final : public ScrollingReelView {
 public:
  using Dependencies = Uses<ScrollingReelView::Dependencies, PreTransformSymbolModel, TallSymbolsModel>;

  INJECT(SpinningReelView(std::unique_ptr<SlotSymbolViews> symbols, Dependencies services, CoroutineRunner& runner))
      : ScrollingReelView(std::move(symbols), services, runner),
        symbolModel_(services.Get<TallSymbolsModel>(), services.Get<PreTransformSymbolModel>()) {}

  Task<> CoStartSpin(bool skipWindUp) override;
  /// When the previous result has scrolled out completely.
  bool ReadyToStop() const override;
  Task<> CoStopSpin() override;

 private:
  ReelViewSymbolModel& SymbolModel() override { return symbolModel_; }
  void OnResultSymbolEntered() override;
  bool IsStuck() const { return !motion_.IsRunning() || LacksSpeed(); }
  Task<> CoSpinController();

  ReelViewSymbolModel symbolModel_;
  int wrapsUntilStop_ = 0;  // while decelerating
  TaskHandle motion_;
};

}  // namespace velkor::slots
