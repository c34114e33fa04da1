/*
 * Moves all reels from a single endless task, which starts with the spin and ends once the base
 * view's stop has finished. The base view still runs the phases of the spin.
 */
#include "games/slots/reels/dynamic/new_reels_view.h"

#include "games/slots/reels/stopping/reel_stopper.h"

namespace velkor::slots {

NewReelsView::NewReelsView(const ReelsModel& reelsModel, Scene& scene, ui::ViewContainer& views,
                           SlotsSymbolFactory& symbolFactory, const SlotsReelFactory& reelFactory,
                           const ReelStripsModel& strips, const FreeSpinsModel& freeSpins,
                           SubSymbolController& subSymbols, ReelEventsController& reelEvents, ReelStopper& stopper,
                           Dependencies services, CoroutineRunner& runner)
    : ReelsView(reelsModel, scene, views, symbolFactory, reelFactory, strips, freeSpins, subSymbols, reelEvents,
                stopper, services, runner),
      runner_(runner),
      spinTasks_(runner) {
  stopper.LandTogether();
}

Task<> NewReelsView::CoStartSpin(bool skipWindUp) {
  // A loop left from an earlier spin would move the reels a second time in each frame.
  motion_.Stop();
  for (int i = 0; i < ReelCount(); ++i) GetReel(i).SyncReelBySymbol(runner_.DeltaTime());
  motion_ = spinTasks_.Start(CoMoveReels());
  co_await ReelsView::CoStartSpin(skipWindUp);
}

Task<> NewReelsView::CoMoveReels() {
  for (;;) {
    co_await NextFrame();
    for (int i = 0; i < ReelCount(); ++i) {
      try {
        GetReel(i).SpinFull(runner_.DeltaTime());
      } catch (const std::exception& error) {
        // Caught per reel, so that one failing reel neither ends the loop nor holds up the others.
        GetReel(i).Recover(error);
      }
    }
  }
}

Task<> NewReelsView::CoStopMotion(TaskHandle stopping) {
  // The reels still need the loop while they slow down, so it ends only after the stop.
  co_await stopping;
  motion_.Stop();
}

}  // namespace velkor::slots
