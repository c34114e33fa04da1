/*
 * Moves a column of symbols and refills it from the top, driven by a spin state. Starting resets
 * the speed and runs a task that raises it, while `Advance` turns speed and frame time into
 * movement. Each position that wraps takes its next symbol from the symbol model, to which
 * `SetResult` gives the landing symbols. Derived classes supply that model and react to symbols
 * that enter during deceleration.
 */
#include "games/slots/reels/scrolling_reel_view.h"

#include "games/slots/model/feature_models.h"
#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/model/playfield/tall_symbols_model.h"
#include "games/slots/model/symbols_insertion_model.h"
#include "games/slots/reels/reel_events_controller.h"
#include "games/slots/reels/strips/reel_view_symbol_model.h"

namespace velkor::slots {

namespace {

/// In symbol pitches. Below 1, so that a step wraps one position at most.
constexpr float kLongestStep = 0.9f;
/// Bounds the work of a frame, whatever speed is configured.
constexpr int kMaxStepsPerFrame = 100;
/// How much of the strip is compared for insertions above the result.
constexpr int kInsertionLookahead = 5;

}  // namespace

// The parameter is empty once the base has taken it, so the stop strategy is made from the member
// `symbols_`.
ScrollingReelView::ScrollingReelView(std::unique_ptr<SlotSymbolViews> symbols, Dependencies services,
                                     CoroutineRunner& runner)
    : ReelView(std::move(symbols)),
      runner_(runner),
      reelEvents_(services.Get<ReelEventsController>()),
      latestSpin_(services.Get<LatestSpinSource>()),
      nudges_(services.Get<NudgingReelsModel>()),
      tallSymbols_(services.Get<TallSymbolsModel>()),
      insertions_(services.Get<SymbolsInsertionModel>()),
      stopStrategy_(GetReelStopStrategy(*symbols_, runner)),
      tasks_(runner) {}

// The strip goes in first, because the frozen stop reads symbols from the model at once. The
// landing flags come last, because `SetResult` within that stop clears them.
void ScrollingReelView::Init(const std::vector<std::string>& reelStripSymbols) {
  SetLoopingSymbols(reelStripSymbols);
  FrozenSpinStop();
  for (SlotSymbolView* view : symbols_->GetAll()) view->isLandingSymbol = true;
}

void ScrollingReelView::SetLoopingSymbols(const std::vector<std::string>& reelStrip) {
  SymbolModel().SetLoopingSymbols(reelStrip);
}

void ScrollingReelView::SetResult() {
  const LatestSlotsSpin& spin = latestSpin_.Get();
  nudgeOffset_ = nudges_.GetAllNudgeStepsOnReel(Index());
  isNudged_ = false;
  std::vector<std::string> result;
  if (spin.landingPlayfield.IsValid()) result = spin.landingPlayfield.GetPaddedReel(Index());
  // The padding shrinks by the nudge steps, so the reel lands short of its final place: a padding
  // of 3 with 1 step gives 2.
  SymbolModel().SetResult(std::move(result), spin.finalPlayfield.GetPaddingLength(Index()) - nudgeOffset_);
  // From here only result symbols that enter get the flag again. A position that loses it here
  // leaves without a `landedSymbolCycled_` signal.
  for (SlotSymbolView* view : symbols_->GetAll()) view->isLandingSymbol = false;
}

void ScrollingReelView::FrozenSpinStop() {
  // Ends a running acceleration or nudge, which would otherwise go on moving the column or change
  // the state.
  tasks_.StopAll();
  state_ = SpinControl::Stop;
  SetResult();
  const int prePadding = Model().symbolPrePadding;
  const std::vector<std::string> ids = SymbolModel().GetImmediateResults(symbols_->Count(), prePadding);
  for (int i = 0; i < symbols_->Count(); ++i) {
    symbols_->CleanDirtySymbol(i);
    // Rows count from the top of the window, so padding above it is negative: with a pre-padding
    // of 2, positions 0 to 2 become rows -2 to 0.
    symbols_->Get(i).landedVisibleSymbolIndex = i - prePadding;
    symbols_->SetMappedSymbol(i, ids[i]);
  }
  PlaceAtRest();
}

TaskHandle ScrollingReelView::StartAcceleration(bool skipWindUp) {
  tasks_.StopAll();
  // With no speed `Advance` moves nothing, which leaves the column to the wind-up animation.
  currentSpinSpeed_ = 0;
  symbolsPassedThisSpin_ = 0;
  state_ = SpinControl::Accelerate;
  SetTargetSpinSpeed(Model().spinSpeed);
  return acceleration_ = tasks_.Start(CoAccelerate(skipWindUp));
}

Task<> ScrollingReelView::CoAccelerate(bool skipWindUp) {
  const ReelModel& model = Model();
  if (!skipWindUp) {
    // Runs against the spin: a pitch of (0, -200) and a distance of 50 move the column by (0, 50).
    co_await symbols_->CoAnimateToDelta(Normalized(model.symbolOffset) * -model.backSpinDistance,
                                        model.backSpinTime / 1000);
  }
  SetTargetSpinSpeed(model.spinSpeed);
  const float duration = model.accelerationTime / 1000;
  // A linear ramp: halfway through, a target of 2000 gives 1000. The target is read each frame, so
  // a change takes effect during the ramp. A duration of 0 skips the loop and spins at full speed.
  for (float elapsed = 0; elapsed < duration; elapsed += runner_.DeltaTime()) {
    currentSpinSpeed_ = elapsed / duration * TargetSpinSpeed();
    co_await NextFrame();
  }
  state_ = SpinControl::Spin;
}

void ScrollingReelView::WaitToStop() {
  // The task would otherwise set the state back to `Spin` when its ramp ends.
  acceleration_.Stop();
  state_ = SpinControl::WaitToStop;
}

void ScrollingReelView::StartDeceleration() {
  currentSpinSpeed_ = TargetSpinSpeed();
  state_ = SpinControl::Decelerate;
}

// Long frames count as 1/30 s. With a pitch of 200 and a speed of 6000, such a frame covers 200,
// split into steps of 180 and 20. The state is tested again before each step and wrap, since a
// symbol that enters may stop the reel; the remaining distance is then dropped.
void ScrollingReelView::Advance(float deltaTime) {
  if (state_ == SpinControl::Spin || state_ == SpinControl::WaitToStop) currentSpinSpeed_ = TargetSpinSpeed();
  float distance = std::min(deltaTime, kMinimumTimestep) * currentSpinSpeed_;
  const Vector3 direction = Normalized(Model().symbolOffset);
  const float longestStep = kLongestStep * Length(Model().symbolOffset);
  for (int steps = 0; distance > 0 && steps < kMaxStepsPerFrame && state_ != SpinControl::Stop; ++steps) {
    const float step = std::min(distance, longestStep);
    distance -= step;
    symbols_->MoveBy(direction * step);
    // Several only in the first step after a nudge against the spin direction.
    for (int i = 0; i < symbols_->Count() && state_ != SpinControl::Stop && symbols_->NeedsWrap(); ++i) {
      WrapLastSymbol();
    }
  }
}

void ScrollingReelView::WrapLastSymbol() {
  // Reported before the wrap, while the position still has its old symbol and row.
  if (SlotSymbolView& leaving = symbols_->Get(symbols_->Count() - 1); leaving.isLandingSymbol) {
    landedSymbolCycled_.Dispatch(Index(), leaving, leaving.landedVisibleSymbolIndex);
  }
  SlotSymbolView& view = symbols_->Wrap();
  const ResultSymbol next = SymbolModel().GetNext();
  view.isLandingSymbol = next.isLandingSymbol;
  view.landedVisibleSymbolIndex = next.landingSymbolIndex;
  symbols_->SetMappedSymbol(view, next.symbolName);
  // Sent after the symbol is set, so that listeners find the new one in the view.
  if (next.isLandingSymbol) landingSymbolCreated_.Dispatch(Index(), view, next.landingSymbolIndex);
  ++symbolsPassedThisSpin_;
  if (state_ == SpinControl::Decelerate) OnResultSymbolEntered();
}

bool ScrollingReelView::LacksSpeed() const {
  // A running acceleration doesn't count as lacking speed, even if its target is 0.
  return !acceleration_.IsRunning() && !(TargetSpinSpeed() > 0 && Length(Model().symbolOffset) > 0);
}

void ScrollingReelView::PrepareResultEdges() {
  // A copy taken before any change, so that insertions and tall symbols are both judged by the
  // same column.
  const std::vector<std::string> shown = symbols_->GetUnmappedSymbolIds();
  if (insertions_.HasSymbolsInsertionConfig()) {
    insertions_.DoSymbolsInsertion(Index(), SymbolModel().PeekNonResultList(kInsertionLookahead), true);
    insertions_.DoSymbolsInsertion(Index(), shown, false);
  }
  const std::vector<std::string> replacements = tallSymbols_.GetPartialSymbolReplacements(shown);
  for (size_t i = 0; i < std::min(replacements.size(), shown.size()); ++i) {
    symbols_->Get(static_cast<int>(i)).SetSymbol(replacements[i], shown[i], false);
  }
}

Task<> ScrollingReelView::CoBounceToStop() {
  // The first visible row rests at the local origin, so its negated position is the way left: from
  // (0, -15) the column moves by (0, 15).
  co_await stopStrategy_->CoStop(-symbols_->GetVisible(0).Object().LocalPosition());
  if (!nudge_.IsRunning()) PlaceAtRest();  // rounding errors would add up over many spins
}

TaskHandle ScrollingReelView::NudgeReel(int durationMs) {
  nudge_.Stop();
  isNudged_ = true;
  // Aims at a fixed place, not a fixed distance. If one step ends at (0, 200), a second call made
  // at (0, 80) covers the remaining (0, 120) instead of overshooting.
  const Vector3 delta = -symbols_->RestPosition(nudgeOffset_) - symbols_->GetVisible(0).Object().LocalPosition();
  nudge_ = tasks_.Start(symbols_->CoAnimateToDelta(delta, static_cast<float>(durationMs) / 1000));
  return nudge_;
}

void ScrollingReelView::ManualScroll(Vector3 offset) {
  if (state_ == SpinControl::Stop) ReelView::ManualScroll(offset);
}

}  // namespace velkor::slots
