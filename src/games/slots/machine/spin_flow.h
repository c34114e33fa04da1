#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/decimal.h"
#include "base/reflect/inject.h"

namespace velkor::sequencer {
class IEventExecutor;
}

namespace velkor::slots {

class BasicSlotsBILogger;
class BasicSlotsModel;
class ISlamStopController;
class LatestSpinSource;
class ReelsView;
class SlotsGameFeaturesController;
class SlotsResponseRequester;
class SpinButtonController;
class TumbleStateModel;
struct BasicSlotsSignals;

/// One spin or tumble, from its request to the end of its celebration. Reels, features, jackpots and quests rely on the
/// order of these steps. What comes before and after is up to `BasicSlotsController`.
class SpinFlow {
 public:
  INJECT(SpinFlow(Services& services, BasicSlotsModel& model, BasicSlotsSignals& signals,
                  SlotsResponseRequester& requester, const LatestSpinSource& latestSpin, TumbleStateModel& tumbles,
                  ReelsView& reels, ISlamStopController& slamStop, SlotsGameFeaturesController& features,
                  SpinButtonController& spinButton, sequencer::IEventExecutor& events, BasicSlotsBILogger& analytics,
                  CoroutineRunner& runner));

  // False when there was no usable reply; the restart dialog is showing then.
  /// The spin has been paid for.
  Task<bool> CoSpin(bool skipWindUp);
  Task<bool> CoTumble();
  /// Quests and dialogs of the last spin. They wait while a bonus game runs within the slot.
  Task<> CoShowConsequences();

  void SlamStop();
  void SkipWinCelebration();
  /// The slot is left: gives back what an unfinished spin holds.
  void Cancel();

 private:
  Task<> CoStart();
  Task<> CoRequest();
  Task<> CoStartReels(bool skipWindUp);
  void OnSpinResult();
  Task<> CoStopReels();
  Task<> CoCelebrate();
  Task<> CoShowDialogs();
  void BookWin();

  Services& services_;
  BasicSlotsModel& model_;
  BasicSlotsSignals& signals_;
  SlotsResponseRequester& requester_;
  const LatestSpinSource& latestSpin_;
  TumbleStateModel& tumbles_;
  ReelsView& reels_;
  ISlamStopController& slamStop_;
  SlotsGameFeaturesController& features_;
  SpinButtonController& spinButton_;
  sequencer::IEventExecutor& events_;
  BasicSlotsBILogger& analytics_;

  bool hasResult_ = false;
  Decimal winSoFar_;  // of the spin and its tumbles
  Subscription dialogsHeldBack_;
  Subscription claim_;  // keeps the win off the balance meter
  TaskScope tasks_;
};

}  // namespace velkor::slots
