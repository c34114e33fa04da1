#pragma once

#include "base/reflect/inject.h"
#include "games/forward.h"

namespace velkor::slots {

/// Makes a result the latest spin: updates the model, then tells the rest of the slot.
class LatestSpinPublisher {
 public:
  INJECT(LatestSpinPublisher(LatestSpinSource& latestSpin, FreeSpinsModel& freeSpins,
                             SymbolGroupCountCache& groupCounts, LatestSlotsSpinResultCache& results,
                             BasicSlotsSignals& signals))
      : latestSpin_(latestSpin),
        freeSpins_(freeSpins),
        groupCounts_(groupCounts),
        results_(results),
        signals_(signals) {}

  void Publish(LatestSlotsSpin spin);

 private:
  LatestSpinSource& latestSpin_;
  FreeSpinsModel& freeSpins_;
  SymbolGroupCountCache& groupCounts_;
  LatestSlotsSpinResultCache& results_;
  BasicSlotsSignals& signals_;
};

}  // namespace velkor::slots
