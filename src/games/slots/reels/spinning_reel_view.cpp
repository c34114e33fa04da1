#include "games/slots/reels/spinning_reel_view.h"

#include "games/slots/model/feature_models.h"
#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/model/playfield/symbols_insertion_model.h"
#include "games/slots/model/playfield/tall_symbols_model.h"
#include "games/slots/reels/reel_events_controller.h"

namespace velkor::slots {

namespace {

/// The longest frame that the motion takes into account.
constexpr float kMinimumTimestep = 1.0f / 30;
/// In symbol pitches. Below 1, so that a step wraps one position at most.
constexpr float kLongestStep = 0.9f;
/// Bounds the work of a frame, whatever speed is configured.
constexpr int kMaxStepsPerFrame = 100;
/// "ReelLandedEarly" is raised when this row of the result passes the top of the window.
constexpr int kEarlyLandingRow = 3;
/// How much of the strip is compared for insertions above the result.
constexpr int kInsertionLookahead = 5;

}  // namespace

SpinningReelView::SpinningReelView(std::unique_ptr<SlotSymbolViews> symbols, const LatestSpinSource& latestSpin,
                                   const NudgingReelsModel& nudges, const TallSymbolsModel& tallSymbols,
                                   SymbolsInsertionModel& insertions, const PreTransformSymbolModel& preTransforms,
                                   ReelEventsController& reelEvents, CoroutineRunner& runner)
    : ReelView(std::move(symbols)),
      latestSpin_(latestSpin),
      nudges_(nudges),
      tallSymbols_(tallSymbols),
      insertions_(insertions),
      reelEvents_(reelEvents),
      runner_(runner),
      symbolModel_(tallSymbols, preTransforms),
      stopStrategy_(GetReelStopStrategy(*symbols_, runner)),
      tasks_(runner) {}

void SpinningReelView::Init(const std::vector<std::string>& reelStripSymbols) {
  SetLoopingSymbols(reelStripSymbols);
  FrozenSpinStop();
  for (SlotSymbolView* view : symbols_->GetAll()) view->isLandingSymbol = true;
}

void SpinningReelView::SetLoopingSymbols(const std::vector<std::string>& reelStrip) {
  symbolModel_.SetLoopingSymbols(reelStrip);
}

void SpinningReelView::SetResult() {
  const LatestSlotsSpin& spin = latestSpin_.Get();
  nudgeOffset_ = nudges_.GetAllNudgeStepsOnReel(Index());
  isNudged_ = false;
  std::vector<std::string> result;
  if (spin.landingPlayfield.IsValid()) result = spin.landingPlayfield.GetPaddedReel(Index());
  symbolModel_.SetResult(std::move(result), spin.finalPlayfield.GetPaddingLength(Index()) - nudgeOffset_);
  for (SlotSymbolView* view : symbols_->GetAll()) view->isLandingSymbol = false;
}

void SpinningReelView::FrozenSpinStop() {
  tasks_.StopAll();
  state_ = SpinControl::Stop;
  SetResult();
  const int prePadding = Model().symbolPrePadding;
  const std::vector<std::string> ids = symbolModel_.GetImmediateResults(symbols_->Count(), prePadding);
  for (int i = 0; i < symbols_->Count(); ++i) {
    symbols_->CleanDirtySymbol(i);
    symbols_->Get(i).landedVisibleSymbolIndex = i - prePadding;
    symbols_->SetMappedSymbol(i, ids[i]);
  }
  PlaceAtRest();
}

Task<> SpinningReelView::CoStartSpin(bool skipWindUp) {
  tasks_.StopAll();
  currentSpinSpeed_ = 0;
  symbolsPassedThisSpin_ = 0;
  state_ = SpinControl::Accelerate;
  SetTargetSpinSpeed(Model().spinSpeed);
  motion_ = tasks_.Start(CoSpinController());
  acceleration_ = tasks_.Start(CoAccelerate(skipWindUp));
  co_await acceleration_;
}

Task<> SpinningReelView::CoAccelerate(bool skipWindUp) {
  const ReelModel& model = Model();
  if (!skipWindUp) {
    co_await symbols_->CoAnimateToDelta(Normalized(model.symbolOffset) * -model.backSpinDistance,
                                        model.backSpinTime / 1000);
  }
  SetTargetSpinSpeed(model.spinSpeed);
  const float duration = model.accelerationTime / 1000;
  for (float elapsed = 0; elapsed < duration; elapsed += runner_.DeltaTime()) {
    currentSpinSpeed_ = elapsed / duration * TargetSpinSpeed();
    co_await NextFrame();
  }
  state_ = SpinControl::Spin;
}

Task<> SpinningReelView::CoSpinController() {
  while (state_ != SpinControl::Stop) {
    co_await NextFrame();
    if (state_ == SpinControl::Spin || state_ == SpinControl::WaitToStop) currentSpinSpeed_ = TargetSpinSpeed();
    Scroll(std::min(runner_.DeltaTime(), kMinimumTimestep) * currentSpinSpeed_);
  }
}

void SpinningReelView::Scroll(float distance) {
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

void SpinningReelView::WrapLastSymbol() {
  if (SlotSymbolView& leaving = symbols_->Get(symbols_->Count() - 1); leaving.isLandingSymbol) {
    landedSymbolCycled_.Dispatch(Index(), leaving, leaving.landedVisibleSymbolIndex);
  }
  SlotSymbolView& view = symbols_->Wrap();
  const ResultSymbol next = symbolModel_.GetNext();
  view.isLandingSymbol = next.isLandingSymbol;
  view.landedVisibleSymbolIndex = next.landingSymbolIndex;
  symbols_->SetMappedSymbol(view, next.symbolName);
  if (next.isLandingSymbol) landingSymbolCreated_.Dispatch(Index(), view, next.landingSymbolIndex);
  ++symbolsPassedThisSpin_;

  if (state_ != SpinControl::Decelerate) return;
  const SlotSymbolView& top = symbols_->GetVisible(0);
  if (top.isLandingSymbol && top.landedVisibleSymbolIndex == kEarlyLandingRow) reelEvents_.OnReelLandedEarly(Index());
  if (--wrapsUntilStop_ == 0) state_ = SpinControl::Stop;
}

/// A reel without speed or pitch, or whose motion has failed, would never reach its result.
bool SpinningReelView::IsStuck() const {
  if (!motion_.IsRunning()) return true;
  return !acceleration_.IsRunning() && !(TargetSpinSpeed() > 0 && Length(Model().symbolOffset) > 0);
}

bool SpinningReelView::ReadyToStop() const {
  return (symbolsPassedThisSpin_ >= symbols_->Count() && !symbolModel_.HasResultSymbols()) || IsStuck();
}

Task<> SpinningReelView::CoStopSpin() {
  acceleration_.Stop();
  state_ = SpinControl::WaitToStop;
  co_await Until([this] { return ReadyToStop(); });
  if (IsStuck()) co_return FrozenSpinStop();

  PrepareResultEdges();
  SetResult();
  // The result enters from its last symbol up to row 0, which then has to pass the padding.
  if (!symbolModel_.HasResultSymbols() || symbolModel_.NextResultSymbolIndex() < 0) co_return FrozenSpinStop();
  wrapsUntilStop_ = symbolModel_.NextResultSymbolIndex() + 1 + Model().symbolPrePadding;
  currentSpinSpeed_ = TargetSpinSpeed();
  state_ = SpinControl::Decelerate;
  if (co_await motion_ == TaskOutcome::Failed) FrozenSpinStop();
}

void SpinningReelView::PrepareResultEdges() {
  const std::vector<std::string> shown = symbols_->GetUnmappedSymbolIds();
  if (insertions_.HasSymbolsInsertionConfig()) {
    insertions_.DoSymbolsInsertion(Index(), symbolModel_.PeekNonResultList(kInsertionLookahead), true);
    insertions_.DoSymbolsInsertion(Index(), shown, false);
  }
  const std::vector<std::string> replacements = tallSymbols_.GetPartialSymbolReplacements(shown);
  for (size_t i = 0; i < std::min(replacements.size(), shown.size()); ++i) {
    symbols_->Get(static_cast<int>(i)).SetSymbol(replacements[i], shown[i], false);
  }
}

Task<> SpinningReelView::CoBounceToStop() {
  co_await stopStrategy_->CoStop(-symbols_->GetVisible(0).Object().LocalPosition());
  if (!nudge_.IsRunning()) PlaceAtRest();  // rounding errors would add up over many spins
}

TaskHandle SpinningReelView::NudgeReel(int durationMs) {
  nudge_.Stop();
  isNudged_ = true;
  const Vector3 delta = -symbols_->RestPosition(nudgeOffset_) - symbols_->GetVisible(0).Object().LocalPosition();
  nudge_ = tasks_.Start(symbols_->CoAnimateToDelta(delta, static_cast<float>(durationMs) / 1000));
  return nudge_;
}

void SpinningReelView::ManualScroll(Vector3 offset) {
  if (state_ == SpinControl::Stop) ReelView::ManualScroll(offset);
}

}  // namespace velkor::slots
