#pragma once

#include "games/slots/reels/reel_view.h"
#include "games/slots/reels/stopping/reel_stop_strategy.h"
#include "games/slots/reels/strips/reel_view_symbol_model.h"

#include <memory>
#include <string>
#include <vector>

namespace velkor::slots {

class LatestSpinSource;
class NudgingReelsModel;
class ReelEventsController;
class SymbolsInsertionModel;

/// The classic reel. Its column scrolls, and each position that leaves at the bottom enters at the top with the next
/// symbol: of the strip while it spins, then of the result until that lies in the window.
class SpinningReelView final : public ReelView {
 public:
  INJECT(SpinningReelView(std::unique_ptr<SlotSymbolViews> symbols, const LatestSpinSource& latestSpin,
                          const NudgingReelsModel& nudges, const TallSymbolsModel& tallSymbols,
                          SymbolsInsertionModel& insertions, const PreTransformSymbolModel& preTransforms,
                          ReelEventsController& reelEvents, CoroutineRunner& runner));

  void Init(const std::vector<std::string>& reelStripSymbols) override;
  Task<> CoStartSpin(bool skipWindUp) override;
  bool IsSpinning() const override { return state_ == SpinControl::Accelerate || state_ == SpinControl::Spin; }
  /// When the previous result has scrolled out completely.
  bool ReadyToStop() const override;
  Task<> CoStopSpin() override;
  Task<> CoBounceToStop() override;
  void FrozenSpinStop() override;
  TaskHandle NudgeReel(int durationMs) override;
  void ManualScroll(Vector3 offset) override;

 private:
  enum class SpinControl { Stop, Accelerate, Spin, WaitToStop, Decelerate };

  void SetLoopingSymbols(const std::vector<std::string>& reelStrip) override;
  void SetResult();
  /// Fits the seams between strip and result: inserted symbols, and tall symbols that are cut off.
  void PrepareResultEdges();
  bool IsStuck() const;

  Task<> CoAccelerate(bool skipWindUp);
  Task<> CoSpinController();
  void Scroll(float distance);
  void WrapLastSymbol();

  const LatestSpinSource& latestSpin_;
  const NudgingReelsModel& nudges_;
  const TallSymbolsModel& tallSymbols_;
  SymbolsInsertionModel& insertions_;
  ReelEventsController& reelEvents_;
  CoroutineRunner& runner_;
  ReelViewSymbolModel symbolModel_;
  const std::unique_ptr<IReelStopStrategy> stopStrategy_;

  SpinControl state_ = SpinControl::Stop;
  float currentSpinSpeed_ = 0;
  int symbolsPassedThisSpin_ = 0;
  int wrapsUntilStop_ = 0;  // while decelerating
  TaskHandle acceleration_, motion_, nudge_;
  TaskScope tasks_;
};

}  // namespace velkor::slots
