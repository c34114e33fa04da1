#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/decimal.h"
#include "base/reflect/inject.h"

namespace velkor::games {
struct BasicSlotsBetTierState;
}
namespace velkor::sequencer {
class IEventExecutor;
}
namespace velkor::ui {
class ICurrencyClaimer;
class IDialogQueueManager;
}  // namespace velkor::ui

namespace velkor::slots {

class AutomaticPlaysModel;
class BasicSlotsBILogger;
class BasicSlotsModel;
class FreeSpinsController;
class IProgressiveSlotsController;
class IQuestSlotsController;
class ISlamStopController;
class LatestSpinSource;
class NewPopsicle;
class ReelEventsController;
class ReelsView;
class SlotBonusGames;
class SlotsGameFeaturesController;
class SlotsResponseRequester;
class SpinButtonController;
class SpinTimer;
class SpinTriggeredConsumablesModel;
class SymbolGroupCountEvents;
class TumbleStateModel;
class WinCelebrator;
class WinningCombinationsController;
struct BasicSlotsSignals;
struct SharedSlotSignals;

/// One spin or tumble, from its request to the end of its celebration. Reels, features, jackpots and quests rely on the
/// order of these steps. What comes before and after is up to `SpinLoop`.
class SpinFlow {
 public:
  using Dependencies =
      Uses<AutomaticPlaysModel, games::BasicSlotsBetTierState, FreeSpinsController, ui::ICurrencyClaimer,
           ui::IDialogQueueManager, IProgressiveSlotsController, IQuestSlotsController, NewPopsicle,
           ReelEventsController, SharedSlotSignals, SlotBonusGames, SpinTimer, SpinTriggeredConsumablesModel,
           SymbolGroupCountEvents, WinCelebrator, WinningCombinationsController>;

  INJECT(SpinFlow(Dependencies services, BasicSlotsModel& model, BasicSlotsSignals& signals,
                  SlotsResponseRequester& requester, const LatestSpinSource& latestSpin, TumbleStateModel& tumbles,
                  ReelsView& reels, ISlamStopController& slamStop, SlotsGameFeaturesController& features,
                  SpinButtonController& spinButton, sequencer::IEventExecutor& events, BasicSlotsBILogger& analytics,
                  CoroutineRunner& runner));

  void Init();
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

  Dependencies services_;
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
