#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "games/forward.h"

#include <memory>
#include <span>

namespace velkor::slots {

/// Stops the reels from left to right: each waits for its stop time and its anticipation, then lands and bounces while
/// the next one waits. A step that fails is logged, and its reel shows the result at once.
class ReelStopper {
 public:
  INJECT(ReelStopper(const FreeSpinsModel& freeSpins, SpinTimer& timer, ISlamStopController& slamStop,
                     SubSymbolController& subSymbols, ReelEventsController& reelEvents,
                     Lazy<IProgressiveSlotsController> jackpots, CoroutineRunner& runner));

  /// Ends when all have landed. The reels must outlive the task.
  Task<> CoStopReels(std::span<const std::unique_ptr<ReelView>> reels);
  /// From now on the reels wait one after another, but all land when the last has waited.
  void LandTogether() { landsTogether_ = true; }

 private:
  Task<> CoStopInTurn(std::span<const std::unique_ptr<ReelView>> reels);
  Task<> CoStopTogether(std::span<const std::unique_ptr<ReelView>> reels);
  Task<> CoWaitForStopTime(const ReelView& reel);
  Task<> CoLand(ReelView& reel);

  const FreeSpinsModel& freeSpins_;
  SpinTimer& timer_;
  ISlamStopController& slamStop_;
  SubSymbolController& subSymbols_;
  ReelEventsController& reelEvents_;
  Lazy<IProgressiveSlotsController> jackpots_;
  CoroutineRunner& runner_;
  bool landsTogether_ = false;
};

}  // namespace velkor::slots
