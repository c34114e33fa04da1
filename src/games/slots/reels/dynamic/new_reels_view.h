#pragma once

#include "games/slots/reels/reels_view.h"

namespace velkor::slots {

/// Dynamic reels: one task moves all of them by the same time step, so they stay level, and they land together.
class NewReelsView final : public ReelsView {
 public:
  INJECT(NewReelsView(const ReelsModel& reelsModel, Scene& scene, ui::ViewContainer& views,
                      SlotsSymbolFactory& symbolFactory, const SlotsReelFactory& reelFactory,
                      const ReelStripsModel& strips, const FreeSpinsModel& freeSpins, SubSymbolController& subSymbols,
                      ReelEventsController& reelEvents, ReelStopper& stopper, Dependencies services,
                      CoroutineRunner& runner));

  Task<> CoStartSpin(bool skipWindUp) override;
  TaskHandle StopSpin() override { return spinTasks_.Start(CoStopMotion(ReelsView::StopSpin())); }

 private:
  Task<> CoMoveReels();
  Task<> CoStopMotion(TaskHandle stopping);

  CoroutineRunner& runner_;
  TaskHandle motion_;
  TaskScope spinTasks_;
};

}  // namespace velkor::slots
