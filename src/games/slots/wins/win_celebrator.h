#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "games/forward.h"
#include "games/slots/model/playfield/winning_combination.h"
#include "games/slots/wins/win_event_params.h"

namespace velkor::slots {

class IPostWinFeatures;
class ISpinButtonController;

/// Celebrates the result of every spin and tumble, also one without a win: shows all combinations at once, plays the
/// celebration of the win's tier, and clears them again.
class WinCelebrator {
 public:
  INJECT(WinCelebrator(CoroutineRunner& runner, BasicSlotsModel& model, WinningCombinationsController& combinations,
                       WinCelebrationEvents& events, const games::WinCelebrationResolver& tiers,
                       const FreeSpinsModel& freeSpins, const AutomaticPlaysModel& automaticPlays,
                       SharedSlotSignals& signals, ISlotConsumables& consumables,
                       Lazy<ISpinButtonController> spinButton, Lazy<IPostWinFeatures> features));

  TaskHandle CelebrateWin(const SlotsWin& win);
  /// The first call jumps to the final sum, the next one ends that, too. False when nothing is left to skip.
  bool Skip();

 private:
  Task<> CoCelebrateWin(SlotsWin win);
  void SetSpinState(SpinState state);

  BasicSlotsModel& model_;
  WinningCombinationsController& combinations_;
  WinCelebrationEvents& events_;
  const games::WinCelebrationResolver& tiers_;
  const FreeSpinsModel& freeSpins_;
  const AutomaticPlaysModel& automaticPlays_;
  SharedSlotSignals& signals_;
  ISlotConsumables& consumables_;
  Lazy<ISpinButtonController> spinButton_;
  Lazy<IPostWinFeatures> features_;
  WinEventParams celebrated_;
  TaskHandle total_;  // what is shown after a skip
  TaskScope tasks_;
};

}  // namespace velkor::slots
