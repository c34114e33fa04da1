#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "games/forward.h"

namespace velkor::slots {

class SpinTriggeredConsumablesModel;

/// One spin or tumble, from its request to the end of its celebration. Reels, features, jackpots and quests rely on the
/// order of these steps. What comes before and after is up to `SpinLoop`.
class SpinFlow {
 public:
  using Dependencies = Uses<AutomaticPlaysModel, games::BasicSlotsBetTierState, FreeSpinsController,
                            IProgressiveSlotsController, ReelEventsController, SharedSlotSignals, SpinTimer,
                            SpinTriggeredConsumablesModel, SymbolGroupCountEvents, WinningCombinationsController>;

  INJECT(SpinFlow(Dependencies services, BasicSlotsModel& model, BasicSlotsSignals& signals,
                  SlotsResponseRequester& requester, SpinCelebration& celebration, TumbleStateModel& tumbles,
                  ReelsView& reels, ISlamStopController& slamStop, SlotsGameFeaturesController& features,
                  SpinButtonController& spinButton, sequencer::IEventExecutor& events, BasicSlotsBILogger& analytics,
                  CoroutineRunner& runner));

  void Init();

  // False when there was no usable reply; the restart dialog is showing then.
  /// The spin has been paid for.
  Task<bool> CoSpin(bool skipWindUp);
  Task<bool> CoTumble();

  void SlamStop();
  /// The slot is left: gives back what an unfinished spin holds.
  void Cancel();

 private:
  Task<> CoStart();
  Task<> CoRequest();
  Task<> CoStartReels(bool skipWindUp);
  void OnSpinResult();
  Task<> CoStopReels();

  Dependencies services_;
  BasicSlotsModel& model_;
  BasicSlotsSignals& signals_;
  SlotsResponseRequester& requester_;
  SpinCelebration& celebration_;
  TumbleStateModel& tumbles_;
  ReelsView& reels_;
  ISlamStopController& slamStop_;
  SlotsGameFeaturesController& features_;
  SpinButtonController& spinButton_;
  sequencer::IEventExecutor& events_;
  BasicSlotsBILogger& analytics_;

  bool hasResult_ = false;
  TaskScope tasks_;
};

}  // namespace velkor::slots
