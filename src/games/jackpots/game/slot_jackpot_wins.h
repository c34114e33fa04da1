#pragma once

#include "games/forward.h"
#include "games/jackpots/game/progressive_reel_symbols.h"

#include <deque>
#include <string>

namespace velkor::jackpots {

/// The jackpots that a slot's spin has won, from its reply to the end of their celebrations.
class SlotJackpotWins {
 public:
  using Dependencies = Uses<slots::IBasicSlotsController, ui::ICurrencyClaimer, slots::LatestSpinSource>;

  INJECT(SlotJackpotWins(Dependencies services, ProgressiveController& controller, ProgressiveReelSymbols& symbols,
                         ProgressivesMetaModel& meta, CoroutineRunner& runner))
      : services_(services), controller_(controller), symbols_(symbols), meta_(meta), tasks_(runner) {}

  void SpinStarted();
  void HandleLatestSpin();
  TaskHandle Celebrate();
  void CleanUp();

 private:
  struct Win {
    std::string poolId;
    Decimal amount;
    Subscription claim;
  };

  void ApplyLatestPools();
  Task<> CoCelebrate();
  Task<> CoBlinkCounter(std::string poolId, Decimal amount);

  Dependencies services_;
  ProgressiveController& controller_;
  ProgressiveReelSymbols& symbols_;
  ProgressivesMetaModel& meta_;
  std::deque<Win> wins_;      // not celebrated yet
  Subscription refreshHold_;  // from the start of a spin until its pools are applied
  TaskScope tasks_;
};

}  // namespace velkor::jackpots
