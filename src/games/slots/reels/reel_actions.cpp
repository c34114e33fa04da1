/*
 * Defines the sequencer actions that work on reels and registers them by name. Most are plain
 * functions that take the reels view and their parameters and forward to the view. `SetReelSpeed`
 * is a class instead, because it changes speeds over several frames and has to end on the
 * requested speed when it is interrupted or made instant as well. Parameters that can't be used
 * raise `InvalidMethodParamsException`.
 */
#include "games/slots/reels/reel_actions.h"

#include "engine/animation/tween.h"
#include "games/slots/model/feature_models.h"
#include "games/slots/reels/reels_view.h"
#include "games/slots/reels/slot_symbol_lookup.h"
#include "sequencer/params/param_values.h"
#include "sequencer/playback/action_map.h"

namespace velkor::slots {

namespace {

using sequencer::InvalidMethodParamsException;
using sequencer::TargetsParams;

struct NudgeReelParams {
  int reel = 0;
  int duration = 0;               // milliseconds
  std::optional<float> speed;     // units a millisecond; replaces the duration
  std::optional<int> nudgeSteps;  // accepted, but a reel always moves by the steps of the result
};
void Describe(Fields& f, NudgeReelParams& p) {
  f("Reel", p.reel)("Duration", p.duration)("Speed", p.speed)("NudgeSteps", p.nudgeSteps);
}

TaskHandle NudgeReel(ReelsView& reels, NudgingReelsModel& nudges, NudgeReelParams p) {
  const int steps = nudges.GetAllNudgeStepsOnReel(p.reel);
  // Without nudge steps in the result there is nothing to play, and the other parameters go
  // unchecked.
  if (steps == 0) return {};
  if (!p.speed) return reels.NudgeReel(p.reel, p.duration);
  // Written as a negation so that NaN is rejected too; `<= 0` would let it through.
  if (!(*p.speed > 0)) throw InvalidMethodParamsException("The Speed of a nudge must be above 0.");
  constexpr float kLongestMs = 60'000;
  // The distance is the length of the rest position of row `steps`, so the sign of the steps
  // doesn't matter. If that row rests 300 units away, a speed of 0.5 gives 600 ms. The cap below
  // is applied before rounding, because a tiny speed could give a duration that doesn't fit an
  // int.
  const float duration = Length(reels.GetReel(p.reel).GetLocalVisibleSymbolPosition(steps)) / *p.speed;
  return reels.NudgeReel(p.reel, static_cast<int>(std::lrint(std::min(duration, kLongestMs))));
}

struct SetReelSpeedParams {
  std::vector<int> reelIndices;
  float speed = 0;     // units a second
  float duration = 0;  // milliseconds
  Ease easeType = Ease::Linear;
};
void Describe(Fields& f, SetReelSpeedParams& p) {
  f("ReelIndices", p.reelIndices)("Speed", p.speed)("Duration", p.duration)("EaseType", p.easeType);
}

/// Ramps each reel from its own speed. The next spin starts at the configured speed again.
class SetReelSpeedSequenceAction final : public sequencer::SequenceAction {
 public:
  INJECT(SetReelSpeedSequenceAction(SetReelSpeedParams params, ReelsView& reels, CoroutineRunner& runner))
      : params_(std::move(params)), reels_(reels), runner_(runner) {}

  bool IsInstant() const override { return params_.duration <= 0; }
  bool CanFastForwardInstant() const override { return true; }
  int GetDurationRemainingMS() const override { return static_cast<int>(std::lrint(params_.duration - elapsedMs_)); }

  // Jumps to the final speed. The ramp and its interruption both end here too, so every way of
  // finishing leaves the reels at the same speed.
  void ExecuteInstant() override {
    for (const int reel : params_.reelIndices) reels_.GetReel(reel).SetTargetSpinSpeed(params_.speed);
  }

  Task<> CoExecute() override {
    // The starting speeds are read once, before the first change. Reading them in each frame would
    // interpolate from values that the ramp itself had already moved.
    std::vector<std::pair<ReelView*, float>> starts;
    starts.reserve(params_.reelIndices.size());
    for (const int reel : params_.reelIndices) {
      starts.emplace_back(&reels_.GetReel(reel), reels_.GetReel(reel).TargetSpinSpeed());
    }
    // `DeltaTime` is in seconds, hence the factor. It is added after the wait for the next frame,
    // so the first pass has a progress of 0. A linear ramp from 1000 to 2000 over 500 ms sets 1500
    // at 250 ms.
    for (; elapsedMs_ < params_.duration; elapsedMs_ += 1000 * runner_.DeltaTime()) {
      const float progress = Apply(params_.easeType, elapsedMs_ / params_.duration);
      for (const auto& [reel, start] : starts) reel->SetTargetSpinSpeed(std::lerp(start, params_.speed, progress));
      co_await NextFrame();
    }
    // The loop ends without a pass at full progress, so the exact speed is set here. With a
    // duration of 0 the loop, and its division by the duration, is skipped and this is all that
    // happens.
    ExecuteInstant();
  }

  Task<> CoInterrupt(TaskHandle execution) override {
    // Stopped first, so that the ramp can't write an in-between speed over the final one.
    execution.Stop();
    ExecuteInstant();
    co_return;
  }

 private:
  const SetReelSpeedParams params_;
  ReelsView& reels_;
  CoroutineRunner& runner_;
  float elapsedMs_ = 0;
};

Task<> CoDropIn(ReelsView& reels) { co_await reels.CoIntroReelsDropIn(); }

Task<> CoRiseOut(ReelsView& reels) { co_await reels.CoOutroReelsRiseOut(); }

void SwapAllSymbols(ReelsView& reels) {
  for (int i = 0; i < reels.ReelCount(); ++i) reels.UpdateReelStrip(i);
}

GameObject& FirstTarget(const TargetsParams& p) {
  // Guards `front()`, which is undefined on an empty list. Further targets are ignored.
  if (p.targets.empty()) throw InvalidMethodParamsException("The action needs a Target.");
  return p.targets.front().Get();
}

void FlagSymbolDirty(const TargetsParams& p) {
  for (const sequencer::TargetGameObject& target : p.targets) {
    // The search goes up through the parents, so a target may be an object inside a symbol view.
    auto* view = target.Get().GetComponentInParent<SlotSymbolView>();
    if (!view) throw InvalidMethodParamsException("Cannot flag non-slot symbol as dirty.");
    view->isDirty = true;
  }
}

void RemoveSymbolOverlay(ReelsView& reels, SlotSymbolLookup& symbols, const TargetsParams& p) {
  const GameObject& symbol = FirstTarget(p);
  // The coordinate is looked up for the target's parent; a target without a parent is looked up
  // itself.
  symbols.RemoveSymbolOverlay(reels.GetSymbolCoordinate(symbol.Parent() ? *symbol.Parent() : symbol));
}

}  // namespace

void AddReelActions(sequencer::EventSequencerActionMap& actions) {
  actions.AddInstant("HideReels", [](ReelsView& reels) { reels.HideReels(); });
  actions.AddCoroutine("ReelsDropIn", &CoDropIn);
  actions.AddCoroutine("ReelsRiseOut", &CoRiseOut);
  actions.AddCoroutine("NudgeReel", &NudgeReel);
  actions.Add<SetReelSpeedSequenceAction>("SetReelSpeed");
  actions.AddInstant("SwapAllSymbols", &SwapAllSymbols);
  actions.AddInstant("FlagSymbolDirty", &FlagSymbolDirty);
  actions.AddInstant("RemoveSymbolOverlay", &RemoveSymbolOverlay);
}

}  // namespace velkor::slots
