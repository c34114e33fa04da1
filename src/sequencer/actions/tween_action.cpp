#include "sequencer/actions/tween_action.h"

#include "base/async/task_loop.h"
#include "engine/scene/scene.h"

#include <cmath>

namespace velkor::sequencer {

namespace {

/// The running tweens of a scene that end where they began.
class ReturningTweens {
 public:
  void Add(GameObject& target, TweenedValue value, const Tween& tween) { entries_.push_back({target, value, tween}); }
  void Complete(const GameObject& target, TweenedValue value) {
    for (Entry& entry : entries_) {
      if (entry.target.Get() == &target && entry.value == value) entry.tween.Complete();
    }
    std::erase_if(entries_, [](const Entry& entry) { return !entry.tween.IsRunning(); });
  }

 private:
  struct Entry {
    Ref<GameObject> target;
    TweenedValue value;
    Tween tween;
  };
  std::vector<Entry> entries_;
};

}  // namespace

TweenAction::~TweenAction() {
  for (Tween& tween : tweens_) tween.Stop();
}

Tween& TweenAction::AddTween(GameObject& target, TweenedValue value, EaseCurve ease) {
  target.GetScene().System<ReturningTweens>().Complete(target, value);
  return tweens_.emplace_back(target, seconds_, std::move(ease));
}

Tween& TweenAction::AddReturningTween(GameObject& target, TweenedValue value, EaseCurve ease) {
  Tween& tween = AddTween(target, value, std::move(ease));
  target.GetScene().System<ReturningTweens>().Add(target, value, tween);
  return tween;
}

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
