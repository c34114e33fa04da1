#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "games/forward.h"

namespace velkor::slots {

class AutoPlayController;
class BonusGameTransitions;
class SlotLevelUps;
class SpinFlow;
class SpinPayment;

/// Starts spins, and decides after each whether another one or a tumble follows by itself.
///
/// At most one routine runs at a time: the intro, a run of spins and tumbles, or the return from a bonus game. Only
/// when none does can input start a spin. A routine that throws ends in the restart dialog.
class SpinLoop {
 public:
  enum class Next { Nothing, Spin, Tumble };

  using Dependencies = Uses<BasicSlotsSignals, BonusGameTransitions, ui::DialogSignals, EventManager,
                            games::GameReloader, games::IBetModel, ui::Interruptions, LatestSlotsSpinResultCache,
                            Named<Logger, "OMBRANT">, PlayfieldSwitcher, PreTransformSymbolModel, SlotHooks,
                            SpinCelebration, SpinPayment, ui::ViewLockerManager, WinningCombinationsController>;

  INJECT(SpinLoop(Dependencies services, BasicSlotsModel& model, FreeSpinsModel& freeSpinsModel,
                  TumbleStateModel& tumbles, SpinFlow& flow, FreeSpinsController& freeSpins,
                  AutoPlayController& autoPlay, SpinButtonController& spinButton, SlotLevelUps& levelUps,
                  ui::ISlotsTutorialManager& tutorial, CoroutineRunner& runner));

  /// From now on it reacts to the player.
  void Init();
  /// Begins with `first`, as soon as the running routine has ended.
  TaskHandle StartRoutine(Task<Next> first);
  // The ends of such a first task.
  Task<Next> CoContinueAfterIntro();
  Task<Next> CoContinueAfterBonusGame();
  void Stop();
  void CleanUp();

  /// In the slot's name; the spin button stays usable.
  void SetUiLocked(bool isLocked);

 private:
  void OnSpinButtonPressed();
  void OnSpinStateChanged(SpinState state);

  void TrySpin();
  void FailSpin();
  Task<> CoRoutine(TaskHandle previous, Task<Next> first);
  /// A spin that begins by itself waits until the player has closed what they have opened. After an automatic one they
  /// may also leave, for a moment longer. False when they have stopped automatic play there.
  Task<bool> CoWaitForPlayer();

  Task<Next> CoSpinFinished();
  Task<> CoBetweenSpins(bool hasTutorial);
  Task<> CoShowWhatHasWaited();
  Next ContinueAfterResult();
  Next Continue();
  /// Sets the state for what comes next.
  Next ChooseNext();
  bool NextSpinIsFree() const;

  Dependencies services_;
  BasicSlotsModel& model_;
  FreeSpinsModel& freeSpinsModel_;
  TumbleStateModel& tumbles_;
  SpinFlow& flow_;
  FreeSpinsController& freeSpins_;
  AutoPlayController& autoPlay_;
  SpinButtonController& spinButton_;
  SlotLevelUps& levelUps_;
  ui::ISlotsTutorialManager& tutorial_;
  const CoroutineRunner& runner_;

  bool wasCovered_ = false;  // by a dialog, since the last spin began
  static constexpr double kAtOnce = 0;
  double goesOnAt_ = kAtOnce;  // automatic play: at once when the player has tapped "Continue"

  TaskHandle routine_;
  Subscription uiLock_;
  Subscriptions subscriptions_;
  TaskScope tasks_;
};

}  // namespace velkor::slots
