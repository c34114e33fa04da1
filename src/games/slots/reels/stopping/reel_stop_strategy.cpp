/*
 * Brings a reel's symbols to their rest position with one of two motions, a bounce or a damped
 * swing. The factory picks the motion from the reel's config, or from a default when the reel has
 * none. Both strategies move the same symbol views in relative steps, so they must keep account of
 * what they have already moved for the steps to add up to the requested delta. They hold
 * references to the views and the runner, which must outlive them.
 */
#include "games/slots/reels/stopping/reel_stop_strategy.h"

#include "base/exceptions.h"
#include "games/slots/reels/symbols/slot_symbol_views.h"

#include <fmt/format.h>

namespace velkor::slots {

namespace {

constexpr ReelStopConfig kDefaultStop{
    .minimumOverSpin = 30, .bounceBack = 15, .bounceBackTime = 0.15f, .settleTime = 0.1f};

// A tiny delta gives the zero vector, because normalizing it would divide by a length of almost
// zero. Both strategies then have no direction to overshoot in.
Vector3 DirectionOf(Vector3 delta) { return Length(delta) > 0.00001f ? Normalized(delta) : Vector3(); }

/// Runs on past the rest position at full speed, bounces back a little too far, and settles.
class ManualBounceReelStopStrategy final : public IReelStopStrategy {
 public:
  ManualBounceReelStopStrategy(SlotSymbolViews& symbols, const CoroutineRunner& runner, const ReelStopConfig& config)
      : symbols_(symbols), runner_(runner), config_(config) {}

  Task<> CoStop(Vector3 targetDelta) override {
    const Vector3 direction = DirectionOf(targetDelta);
    const float speed = symbols_.Model().spinSpeed;
    float distance = Length(targetDelta);
    // `targetDelta` points back to the rest position, so running on means moving against it while
    // `distance` grows. With a distance of 10, a speed of 1200 and a frame of 1/60 s, the step of
    // 20 moves the symbols by -20 and leaves 30 to go back. A speed of 0 has to skip the loop,
    // which could otherwise never end.
    while (distance < config_.minimumOverSpin && speed > 0 && direction != Vector3()) {
      // Limited, so that the bounce doesn't grow on a slow device.
      const float next = std::min(distance + speed * runner_.DeltaTime(), config_.minimumOverSpin);
      symbols_.MoveBy(direction * (distance - next));
      distance = next;
      co_await NextFrame();
    }
    // With a distance of 30 and a bounce of 15, this goes back 45 and the next line returns 15,
    // which leaves the 30 that were needed.
    co_await symbols_.CoAnimateToDelta(direction * (distance + config_.bounceBack), config_.bounceBackTime);
    co_await symbols_.CoAnimateToDelta(direction * -config_.bounceBack, config_.settleTime);
  }

 private:
  SlotSymbolViews& symbols_;
  const CoroutineRunner& runner_;
  const ReelStopConfig config_;
};

/// Swings about the rest position, first in the spin direction.
class DampenedSineReelStopStrategy final : public IReelStopStrategy {
 public:
  DampenedSineReelStopStrategy(SlotSymbolViews& symbols, const CoroutineRunner& runner)
      : symbols_(symbols), runner_(runner) {}

  Task<> CoStop(Vector3 targetDelta) override {
    constexpr float kAmplitude = 100, kPeriod = 0.3f, kTotalTime = 0.35f;
    const Vector3 direction = DirectionOf(targetDelta);
    Vector3 moved;
    for (float elapsed = runner_.DeltaTime(); elapsed < kTotalTime; elapsed += runner_.DeltaTime()) {
      const float damping = 1 - elapsed / kTotalTime;
      // The squared damping falls from 1 to 0 over the total time. At 0.075 s, a quarter period,
      // the sine is 1 and the damping about 0.79, so the swing is about 62 past the rest position.
      const float swing = kAmplitude * damping * damping * std::sin(2 * std::numbers::pi_v<float> * elapsed / kPeriod);
      const Vector3 next = targetDelta - direction * swing;
      // `next` is measured from the starting point but `MoveBy` takes a step, so the part already
      // moved is subtracted. The first step therefore contains the whole `targetDelta`, less the
      // swing.
      symbols_.MoveBy(next - std::exchange(moved, next));
      co_await NextFrame();
    }
    // The loop ends before the swing has reached exactly 0, and doesn't run at all if the first
    // frame takes 0.35 s or more. This remainder makes the total `targetDelta` in either case.
    symbols_.MoveBy(targetDelta - moved);
  }

 private:
  SlotSymbolViews& symbols_;
  const CoroutineRunner& runner_;
};

}  // namespace

std::unique_ptr<IReelStopStrategy> GetReelStopStrategy(SlotSymbolViews& symbols, const CoroutineRunner& runner) {
  const ReelStopConfig config = symbols.Model().reelStop.value_or(kDefaultStop);
  switch (config.stopStrategy) {
    case StopStrategyType::ManualBounce:
      return std::make_unique<ManualBounceReelStopStrategy>(symbols, runner, config);
    case StopStrategyType::DampenedSine:
      return std::make_unique<DampenedSineReelStopStrategy>(symbols, runner);
  }
  throw ConfigException(fmt::format("No reel stop strategy found for '{}'.", static_cast<int>(config.stopStrategy)));
}

}  // namespace velkor::slots
