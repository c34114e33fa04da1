#pragma once

#include "base/async/subscription.h"
#include "base/async/task.h"
#include "base/decimal.h"
#include "base/reflect/inject.h"
#include "games/forward.h"
#include "ui/dialogs/i_dialog_queue_manager.h"

namespace velkor::slots {

class WinCelebrator;

/// Books and celebrates the win of a spin and its tumbles, and shows the quests and dialogs that the spin has caused.
class SpinCelebration {
 public:
  using Dependencies = Uses<CoroutineRunner, ui::ICurrencyClaimer, ui::IDialogQueueManager, ui::Interruptions,
                            IQuestSlotsController, ISlotConsumables, NewPopsicle, SlotBonusGames, WinCelebrator>;

  INJECT(SpinCelebration(Dependencies services, const LatestSpinSource& latestSpin,
                         SlotsGameFeaturesController& features, SpinButtonController& spinButton))
      : services_(services), latestSpin_(latestSpin), features_(features), spinButton_(spinButton) {}

  void SpinStarted();
  /// From now until `Finish`, which ends it for either.
  void HoldDialogsBack(ui::DialogsHeldBackBy who);
  /// Before the slot goes on by itself: all, or those that the player has asked for.
  Task<> CoLetDialogsOpen(bool letsAllOpen);
  /// The win, with what boosters add to it, stays off the balance meter until it has been celebrated.
  void BookWin();
  Task<> CoCelebrate();
  void Skip();
  /// Those of the last spin, which wait while a bonus game runs within the slot.
  TaskHandle ShowQuests();
  /// Nothing more follows from the spin.
  void Finish();
  /// Gives back what an unfinished spin holds.
  void Cancel();

 private:
  Dependencies services_;
  const LatestSpinSource& latestSpin_;
  SlotsGameFeaturesController& features_;
  SpinButtonController& spinButton_;
  Decimal winSoFar_;  // of the spin and its tumbles
  Subscription dialogsHeldBack_, claim_;
};

}  // namespace velkor::slots
