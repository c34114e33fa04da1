#pragma once

#include "games/forward.h"
#include "games/slots/reels/reel_view.h"
#include "games/slots/reels/stopping/reel_stop_strategy.h"

#include <memory>
#include <string>
#include <vector>

namespace velkor::slots {

class NudgingReelsModel;
class ReelViewSymbolModel;
class SymbolsInsertionModel;

/// Base of the reels whose column scrolls: each position that leaves at the bottom enters at the top with the next
/// symbol, of the strip while it spins, then of the result until that lies in the window.
class ScrollingReelView : public ReelView {
 public:
  using Dependencies =
      Uses<LatestSpinSource, NudgingReelsModel, ReelEventsController, SymbolsInsertionModel, TallSymbolsModel>;

  /// The longest frame that the motion takes into account.
  static constexpr float kMinimumTimestep = 1.0f / 30;

  void Init(const std::vector<std::string>& reelStripSymbols) override;
  bool IsSpinning() const override { return state_ == SpinControl::Accelerate || state_ == SpinControl::Spin; }
  Task<> CoBounceToStop() override;
  void FrozenSpinStop() override;
  TaskHandle NudgeReel(int durationMs) override;
  void ManualScroll(Vector3 offset) override;

 protected:
  enum class SpinControl { Stop, Accelerate, Spin, WaitToStop, Decelerate };

  ScrollingReelView(std::unique_ptr<SlotSymbolViews> symbols, Dependencies services, CoroutineRunner& runner);

  virtual ReelViewSymbolModel& SymbolModel() = 0;
  /// A position has entered while the reel runs onto its result.
  virtual void OnResultSymbolEntered() = 0;

  /// Winds up and accelerates. The column moves only with `Advance`.
  TaskHandle StartAcceleration(bool skipWindUp);
  void WaitToStop();
  void Advance(float deltaTime);
  bool HasReplacedColumn() const { return symbolsPassedThisSpin_ >= symbols_->Count(); }
  /// A reel without speed or pitch would never reach its result.
  bool LacksSpeed() const;
  void SetResult();
  /// Fits the seams between strip and result: inserted symbols, and tall symbols that are cut off.
  void PrepareResultEdges();
  void StartDeceleration();

  CoroutineRunner& runner_;
  ReelEventsController& reelEvents_;
  SpinControl state_ = SpinControl::Stop;

 private:
  void SetLoopingSymbols(const std::vector<std::string>& reelStrip) override;
  Task<> CoAccelerate(bool skipWindUp);
  void WrapLastSymbol();

  const LatestSpinSource& latestSpin_;
  const NudgingReelsModel& nudges_;
  const TallSymbolsModel& tallSymbols_;
  SymbolsInsertionModel& insertions_;
  const std::unique_ptr<IReelStopStrategy> stopStrategy_;

  float currentSpinSpeed_ = 0;
  int symbolsPassedThisSpin_ = 0;
  TaskHandle acceleration_, nudge_;

 protected:
  TaskScope tasks_;  // stopped by each spin start and frozen stop
};

}  // namespace velkor::slots
