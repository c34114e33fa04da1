/*
 * Declares the controller that the game engine and sub-games use to drive a slot. The engine calls
 * CoInit, then CoIntro, and at the end CoOutro and Destroy; pausing and resuming lie in between.
 * Spin routines run in the shared spin loop, while the controller's own scope holds the pause
 * task.
 */
#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "games/core/context/sub_game_loader.h"
#include "games/core/game_engine.h"
#include "games/forward.h"
#include "games/slots/machine/spin/spin_loop.h"
#include "games/slots/model/machine_interfaces.h"

#include <functional>

namespace velkor::slots {

// Forward declarations are enough here, as these types are only named in Dependencies; the source
// file includes their definitions.
class BasicSlotsView;
class PayTableDialog;
class SlotEventsController;

/// The life cycle of a slot: opens, pauses, resumes and closes it. `SpinLoop` plays the spins.
class BasicSlotsController final : public games::IGameEngineController,
                                   public games::ISubGameHost,
                                   public IBasicSlotsController {
 public:
  using Dependencies =
      Uses<BasicSlotsBILogger, BasicSlotsSignals, BasicSlotsView, FreeSpinsController, IQuestSlotsController,
           LatestSpinSource, PayTableDialog, games::ResumeSignal, SlotEventsController, SlotHooks, SharedSlotSignals,
           SlotOptions, SlotsGameFeaturesController, SpinFlow, WinningCombinationsController>;

  INJECT(BasicSlotsController(Dependencies services, BasicSlotsModel& model, TumbleStateModel& tumbles,
                              AutoPlayController& autoPlay, SpinButtonController& spinButton, SlotBetController& bets,
                              SlotLevelUps& levelUps, BonusGameTransitions& bonusGames, SpinLoop& spins,
                              IProgressiveSlotsController& jackpots, sequencer::IEventExecutor& events,
                              CoroutineRunner& runner));

  // Has to finish before CoIntro, which starts a routine on the spin loop that is set up here.
  Task<> CoInit() override;
  Task<> CoIntro() override;
  /// The screen is about to be left.
  void SaveSession();
  Task<> CoOutro() override;
  void Destroy() override;

  void SetManualPlayMode() override;
  TaskHandle Pause() override;
  /// Continues with the state that has been loaded, as soon as the running routine has ended.
  TaskHandle Resume() override;
  void ResumeAfterSubGame() override;

 private:
  // Calls entered once the intro is over and returns what the spin loop should do next.
  Task<SpinLoop::Next> CoEnter(std::function<void()> entered);
  // The flag is true after a sub-game and false for a plain Resume.
  Task<SpinLoop::Next> CoResume(bool reloadsState);
  void ShowWhatTheBetKeeps();

  Dependencies services_;
  BasicSlotsModel& model_;
  TumbleStateModel& tumbles_;
  AutoPlayController& autoPlay_;
  SpinButtonController& spinButton_;
  SlotBetController& bets_;
  SlotLevelUps& levelUps_;
  BonusGameTransitions& bonusGames_;
  SpinLoop& spins_;
  IProgressiveSlotsController& jackpots_;
  sequencer::IEventExecutor& events_;

  // The listeners capture this, so Destroy has to clear them before the controller goes away.
  Subscriptions subscriptions_;
  TaskScope tasks_;
};

}  // namespace velkor::slots
