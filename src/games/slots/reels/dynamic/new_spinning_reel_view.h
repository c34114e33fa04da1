/*
 * Declares a scrolling reel that gets its time steps from outside and its symbols from a model
 * that can hold a result back.
 */
#pragma once

#include "games/forward.h"
#include "games/slots/reels/dynamic/new_reel_view_symbol_model.h"
#include "games/slots/reels/scrolling_reel_view.h"

#include <memory>
#include <utility>

namespace velkor::slots {

/// A dynamic reel. `NewReelsView` moves it, and it keeps spinning with its result at hand until it is told to stop.
class NewSpinningReelView final : public ScrollingReelView {
 public:
  using Dependencies = Uses<ScrollingReelView::Dependencies, PreTransformSymbolModel, TallSymbolsModel>;

  INJECT(NewSpinningReelView(std::unique_ptr<SlotSymbolViews> symbols, Dependencies services, CoroutineRunner& runner))
      : ScrollingReelView(std::move(symbols), services, runner),
        symbolModel_(services.Get<TallSymbolsModel>(), services.Get<PreTransformSymbolModel>()) {}

  Task<> CoStartSpin(bool skipWindUp) override;
  void SyncReelBySymbol(float deltaTime) override;
  // Called once per frame by the loop in `NewReelsView`, with the same time step for every reel.
  void SpinFull(float deltaTime) override { Advance(deltaTime); }
  // A reel without speed counts as ready too, since `CoStopSpin` then stops it without scrolling.
  bool ReadyToStop() const override { return HasReplacedColumn() || LacksSpeed(); }
  Task<> CoReceivedResult() override;
  Task<> CoStopSpin() override;

 private:
  // The base class reads its symbols through this. It must not do so in its constructor, when
  // `symbolModel_` does not exist yet.
  ReelViewSymbolModel& SymbolModel() override { return symbolModel_; }
  void OnResultSymbolEntered() override;

  NewReelViewSymbolModel symbolModel_;
};

}  // namespace velkor::slots
