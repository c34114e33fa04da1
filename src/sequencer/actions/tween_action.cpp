#include "sequencer/actions/tween_action.h"

#include "base/async/task_loop.h"

#include <cmath>

namespace velkor::sequencer {

void TweenAction::ExecuteInstant() {
  AddTweens();
  Complete();
}

Task<> TweenAction::CoExecute() {
  constexpr double kTolerance = 1e-6;  // sums of frame times miss the end by less than this
  AddTweens();
  Advance(0);
  do {
    co_await NextFrame();
    Advance(runner_.DeltaTime());
  } while (elapsed_ + kTolerance < seconds_);
  Complete();
}

/// The scene would advance them after the tasks, and the next item would start a frame late.
void TweenAction::Advance(double seconds) {
  elapsed_ += seconds;
  for (Tween& tween : tweens_) tween.Advance(seconds);
}

void TweenAction::Complete() {
  for (Tween& tween : tweens_) tween.Complete();
}

int TweenAction::GetDurationRemainingMS() const { return static_cast<int>(std::lrint((seconds_ - elapsed_) * 1000)); }

Task<> TweenAction::CoInterrupt(TaskHandle) {
  Complete();
  co_return;
}

void TweenAction::FastForwardInstant() {
  if (IsInstant()) return ExecuteInstant();
  AddTweens();
  Complete();
}

}  // namespace velkor::sequencer
