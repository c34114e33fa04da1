#pragma once

#include "games/slots/reels/dynamic/new_reel_view_symbol_model.h"
#include "games/slots/reels/scrolling_reel_view.h"

#include <memory>
#include <utility>

namespace velkor::slots {

class ReelEventsController;

/// A dynamic reel. `NewReelsView` moves it, and it keeps spinning with its result at hand until it is told to stop.
class NewSpinningReelView final : public ScrollingReelView {
 public:
  INJECT(NewSpinningReelView(std::unique_ptr<SlotSymbolViews> symbols, const LatestSpinSource& latestSpin,
                             const NudgingReelsModel& nudges, const TallSymbolsModel& tallSymbols,
                             SymbolsInsertionModel& insertions, const PreTransformSymbolModel& preTransforms,
                             ReelEventsController& reelEvents, CoroutineRunner& runner))
      : ScrollingReelView(std::move(symbols), latestSpin, nudges, tallSymbols, insertions, runner),
        reelEvents_(reelEvents),
        symbolModel_(tallSymbols, preTransforms) {}

  Task<> CoStartSpin(bool skipWindUp) override;
  void SyncReelBySymbol(float deltaTime) override;
  void SpinFull(float deltaTime) override { Advance(deltaTime); }
  bool ReadyToStop() const override { return HasReplacedColumn() || LacksSpeed(); }
  Task<> CoReceivedResult() override;
  Task<> CoStopSpin() override;

 private:
  ReelViewSymbolModel& SymbolModel() override { return symbolModel_; }
  void OnResultSymbolEntered() override;

  ReelEventsController& reelEvents_;
  NewReelViewSymbolModel symbolModel_;
};

}  // namespace velkor::slots
