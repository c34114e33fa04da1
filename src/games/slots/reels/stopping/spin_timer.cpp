/*
 * Runs the spin's clocks in one endless task that advances once per frame. `Init` must come before
 * any use of the reels' times, because the list has no entries until then.
 */
#include "games/slots/reels/stopping/spin_timer.h"

#include "games/slots/model/basic_slots_signals.h"
#include "games/slots/model/config/basic_slots_config.h"

namespace velkor::slots {

void SpinTimer::Init() {
  // A second `Init` would otherwise leave two countdowns running, and time would pass twice as
  // fast.
  tasks_.StopAll();
  Reset(0);
  spinStarted_ = signals_.spinStartedSignal.AddListener([this] { Reset(config_.Get().minimumSpinTime / 1000); });
  tasks_.Start(CoCountDown());
}

void SpinTimer::Reset(float minimumSpinTime) {
  timeRemaining_ = minimumSpinTime;
  reelTimesRemaining_.assign(config_.Get().reels.size(), 0);
}

Task<> SpinTimer::CoCountDown() {
  while (true) {
    co_await NextFrame();
    // A frame counts for one clock only. With 0.01 s left, a frame of 0.016 s ends the minimum,
    // and the reels start with the next frame.
    if (timeRemaining_ > 0) {
      timeRemaining_ -= runner_.DeltaTime();
    } else {
      for (float& time : reelTimesRemaining_) time = std::max(0.0f, time - runner_.DeltaTime());
    }
  }
}

Task<> SpinTimer::CoWaitForMinimumSpinTime() const {
  co_await Until([this] { return timeRemaining_ <= 0; });
}

Task<> SpinTimer::CoWaitForReelTime(int reelIndex) const {
  co_await Until([&] { return GetReelStopTimeLeft(reelIndex) <= 0; });
}

}  // namespace velkor::slots
