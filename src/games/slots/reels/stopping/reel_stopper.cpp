/*
 * Takes the reels from spinning to landed, either one after another or all together. It first
 * waits until no reel holds up the stop, then gives each reel a wait that the timer, a slam stop
 * or a jackpot anticipation can end, and finally runs the landings as parallel tasks. Once
 * stopping has begun, exceptions are caught per reel and handed to that reel's `Recover`, so that
 * one failure doesn't keep the others from landing.
 */
#include "games/slots/reels/stopping/reel_stopper.h"

#include "games/slots/model/free_spins_model.h"
#include "games/slots/model/slot_hooks.h"
#include "games/slots/reels/reel_events_controller.h"
#include "games/slots/reels/reel_view.h"
#include "games/slots/reels/stopping/slam_stop_controller.h"
#include "games/slots/reels/stopping/spin_timer.h"
#include "games/slots/reels/sub_symbol_controller.h"

namespace velkor::slots {

ReelStopper::ReelStopper(const FreeSpinsModel& freeSpins, SpinTimer& timer, ISlamStopController& slamStop,
                         SubSymbolController& subSymbols, ReelEventsController& reelEvents,
                         Lazy<IProgressiveSlotsController> jackpots, CoroutineRunner& runner)
    : freeSpins_(freeSpins),
      timer_(timer),
      slamStop_(slamStop),
      subSymbols_(subSymbols),
      reelEvents_(reelEvents),
      jackpots_(jackpots),
      runner_(runner) {}

Task<> ReelStopper::CoStopReels(std::span<const std::unique_ptr<ReelView>> reels) {
  for (const auto& reel : reels) {
    // Reels that are frozen or not spinning are passed over, so only a spinning one can delay the
    // stop here.
    co_await Until(
        [&] { return !reel->IsSpinning() || freeSpins_.IsReelFrozen(reel->Index()) || reel->ReadyToStop(); });
  }
  // The mode is read only after the wait, so a call to `LandTogether` during it still takes
  // effect.
  co_await (landsTogether_ ? CoStopTogether(reels) : CoStopInTurn(reels));
}

Task<> ReelStopper::CoStopInTurn(std::span<const std::unique_ptr<ReelView>> reels) {
  TaskScope tasks(runner_);
  std::vector<TaskHandle> landings;
  for (const auto& reel : reels) {
    try {
      if (freeSpins_.IsReelFrozen(reel->Index())) {
        reel->FrozenSpinStop();
      } else if (reel->IsSpinning()) {
        // Awaited inside the loop, so the next reel's stop delay is added only when this reel's
        // wait is over.
        co_await CoWaitForStopTime(*reel);
        subSymbols_.CreatePreReelSubSymbols(*reel);
        subSymbols_.CreateLandingSubSymbols(*reel);
        co_await reelEvents_.CoPreReelLanded(*reel);
        // Started but not awaited: the reel lands while the loop goes on to the next one. The
        // handles are awaited together at the end.
        landings.push_back(tasks.Start(CoLand(*reel)));
      }
    } catch (const std::exception& error) {
      reel->Recover(error);
    }
  }
  co_await CoAll(std::move(landings));
}

Task<> ReelStopper::CoStopTogether(std::span<const std::unique_ptr<ReelView>> reels) {
  std::vector<ReelView*> spinning;
  for (const auto& reel : reels) {
    try {
      if (freeSpins_.IsReelFrozen(reel->Index()) || !reel->IsSpinning()) {
        reel->FrozenSpinStop();
        continue;
      }
      subSymbols_.CreatePreReelSubSymbols(*reel);
      subSymbols_.CreateLandingSubSymbols(*reel);
      co_await reel->CoReceivedResult();
      // Only reels that got through all the steps above are landed later; a recovered one stays
      // out of the list.
      spinning.push_back(reel.get());
    } catch (const std::exception& error) {
      reel->Recover(error);
    }
  }

  // This pass covers all reels, not just the spinning ones, so the delay of a frozen reel also
  // adds to the time before the common landing.
  for (const auto& reel : reels) {
    try {
      co_await CoWaitForStopTime(*reel);
      co_await reelEvents_.CoPreReelLanded(*reel);
    } catch (const std::exception& error) {
      reel->Recover(error);
      // The reel has already been recovered and must not be landed as well. Nothing happens if it
      // wasn't in the list.
      std::erase(spinning, reel.get());
    }
  }

  TaskScope tasks(runner_);
  std::vector<TaskHandle> landings;
  landings.reserve(spinning.size());
  for (ReelView* reel : spinning) landings.push_back(tasks.Start(CoLand(*reel)));
  co_await CoAll(std::move(landings));
}

Task<> ReelStopper::CoWaitForStopTime(const ReelView& reel) {
  const int index = reel.Index();
  // The delay is in milliseconds and the timer in seconds: 250 adds 0.25 s. It is added to what
  // the reel has left, so extra time given earlier is kept.
  if (!slamStop_.IsSlamStopTriggered(index)) timer_.AddToReelStopTime(index, reel.Model().spinStopDelay / 1000);
  // Has to come before the wait, since the controller may add more time for this reel and directs
  // the next press to it.
  slamStop_.SetReelReadyToStop(index);
  // The time left is read anew at each check, so time added during the wait prolongs it.
  co_await Until([&] {
    return slamStop_.IsSlamStopTriggered(index) || jackpots_->ShouldAnticipate(index) ||
           timer_.GetReelStopTimeLeft(index) <= 0;
  });
}

// The order matters to listeners: the landed event comes before the bounce, the bounced event
// after it, and the jackpot hears of the reel last. The method catches its own exceptions because
// it runs as a separate task, outside the `try` blocks of the loops that start it.
Task<> ReelStopper::CoLand(ReelView& reel) {
  try {
    co_await reel.CoStopSpin();
    reelEvents_.OnReelLanded(reel);
    co_await reel.CoBounceToStop();
    reelEvents_.OnReelBounced(reel);
    co_await subSymbols_.CoReelLanded(reel.Index());
    co_await jackpots_->OnReelLanded(reel.Index());
  } catch (const std::exception& error) {
    reel.Recover(error);
  }
}

}  // namespace velkor::slots
