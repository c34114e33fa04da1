#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "framework/source.h"
#include "games/forward.h"

#include <vector>

namespace velkor::slots {

/// The minimum time that a spin lasts, and the time until each reel may stop. The reels' times count down only after
/// the minimum has run out. All times are seconds; an unknown reel throws `std::out_of_range`.
class SpinTimer {
 public:
  INJECT(SpinTimer(const Source<BasicSlotsConfig>& config, SharedSlotSignals& signals, CoroutineRunner& runner))
      : config_(config), signals_(signals), runner_(runner), tasks_(runner) {}

  /// From now on every spin restarts it.
  void Init();

  Task<> CoWaitForMinimumSpinTime() const;
  void SetMinimumSpinTime(float spinTime) { timeRemaining_ = spinTime; }

  void AddToReelStopTime(int reelIndex, float seconds) { reelTimesRemaining_.at(reelIndex) += seconds; }
  float GetReelStopTimeLeft(int reelIndex) const { return reelTimesRemaining_.at(reelIndex); }
  Task<> CoWaitForReelTime(int reelIndex) const;

 private:
  void Reset(float minimumSpinTime);
  Task<> CoCountDown();

  const Source<BasicSlotsConfig>& config_;
  SharedSlotSignals& signals_;
  CoroutineRunner& runner_;
  float timeRemaining_ = 0;
  std::vector<float> reelTimesRemaining_;
  Subscription spinStarted_;
  TaskScope tasks_;
};

}  // namespace velkor::slots
