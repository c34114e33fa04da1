/*
 * Counts a span down by the unscaled time of each frame and reports through two handlers, one at
 * the end and one at intervals. Creating or initializing a timer only stores its values; counting
 * begins with `StartTimer`.
 */
#include "ui/widgets/simple_timer.h"

#include "engine/scene/scene.h"

namespace velkor::ui {

namespace {

TimeSpan FromSeconds(float seconds) { return std::chrono::round<TimeSpan>(std::chrono::duration<double>(seconds)); }

}  // namespace

SimpleTimer& SimpleTimer::CreateSimpleTimer(Scene& scene, std::string name, TimeSpan span,
                                            std::function<void()> expired, float tickInterval) {
  GameObject* timers = scene.Find("Timers");
  auto& timer = scene.Create(std::move(name), timers ? timers : &scene.Create("Timers")).AddComponent<SimpleTimer>();
  timer.Initialize(span, std::move(expired), tickInterval);
  return timer;
}

void SimpleTimer::Initialize(TimeSpan span, std::function<void()> expired, float tickInterval) {
  remaining_ = span;
  expired_ = std::move(expired);
  tickInterval_ = FromSeconds(tickInterval);
}

void SimpleTimer::OnUpdate() {
  if (!isRunning_) return;
  const TimeSpan frame = FromSeconds(GetScene().Clock().UnscaledDeltaTime());
  // The handlers are copied, as they may replace themselves.
  if (remaining_ >= TimeSpan::zero()) {
    // Expiry takes a frame that begins below zero: with 10 ms left and frames of 16 ms, the first
    // leaves -6 ms and the second runs the handler.
    remaining_ -= frame;
  } else {
    isRunning_ = false;
    if (const auto expired = expired_) expired();
  }
  sinceTick_ += frame;
  // The expiry handler may have destroyed this object.
  if (sinceTick_ < tickInterval_ || !tick_ || !IsAlive()) return;
  sinceTick_ = {};
  const auto tick = tick_;
  tick(remaining_);
}

}  // namespace velkor::ui
