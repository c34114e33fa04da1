/*
 * Provides two sequence actions: a pause whose length is fixed or random, and an instant action
 * that starts countdowns to local midnight on text objects. The length of the pause is settled
 * once, in the constructor, so the wait, the planned duration and the remaining time all rest on
 * the same value.
 */
#include "base/async/task_loop.h"
#include "base/random.h"
#include "base/time/device_clock.h"
#include "engine/text/text.h"
#include "sequencer/actions/action_groups.h"
#include "sequencer/actions/actions.h"
#include "sequencer/actions/count_down_util.h"
#include "sequencer/params/param_values.h"
#include "sequencer/playback/action_map.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

namespace velkor::sequencer {

namespace {

struct WaitParams {
  // All in milliseconds. With a range, it is random.
  float durationRangeMin = 0, durationRangeMax = 0, duration = 0;
};
void Describe(Fields& f, WaitParams& p) {
  f("DurationRangeMin", p.durationRangeMin)("DurationRangeMax", p.durationRangeMax)("Duration", p.duration);
}

class WaitAction final : public SequenceAction {
 public:
  // Only a maximum above 0 selects the range; a minimum alone is ignored and Duration applies.
  // With 500 and 1500, a draw of 1200 gives 1.2 seconds.
  INJECT(WaitAction(const WaitParams& params, CoroutineRunner& runner, Random& random))
      : seconds_((params.durationRangeMax > 0 ? random.Between(params.durationRangeMin, params.durationRangeMax)
                                              : params.duration) /
                 1000),
        runner_(runner) {}

  Task<> CoExecute() override {
    ends_ = runner_.Time() + seconds_;
    // A length of 0 or less finishes without suspending.
    if (seconds_ > 0) co_await Seconds(seconds_);
  }
  std::optional<double> GetPlannedDurationMS() const override { return seconds_ * 1000; }
  // Meaningful only after CoExecute has set ends_; negative once that time has passed.
  int GetDurationRemainingMS() const override { return static_cast<int>(std::lrint((ends_ - runner_.Time()) * 1000)); }
  Task<> CoInterrupt(TaskHandle) override { co_return; }
  bool CanFastForwardInstant() const override { return true; }
  void FastForwardInstant() override {}

 private:
  const double seconds_;
  double ends_ = 0;
  CoroutineRunner& runner_;
};

/// Until the next day begins, in the player's time.
void CountDown(const TargetsParams& p, CountDownUtil& countDowns, const DeviceClock& clock) {
  for (const TargetGameObject& target : p.targets) {
    auto* text = target.Get().GetComponent<Text>();
    // The throw ends the loop, so targets earlier in the list already have their countdown.
    if (!text) throw InvalidMethodParamsException(fmt::format("'{}' has no text.", target.Path()));
    // At 21:30 local time this leaves 2 hours 30 minutes.
    countDowns.CountDownToZero(*text, std::chrono::days(1) - clock.UtcNow().ToLocal().TimeOfDay());
  }
}

}  // namespace

void AddCountDownAction(EventSequencerActionMap& actions) { actions.AddInstant("CountDown", &CountDown); }

void AddWaitActions(EventSequencerActionMap& actions) { actions.Add<WaitAction>("Wait"); }

}  // namespace velkor::sequencer
