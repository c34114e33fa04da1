#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "games/casual/timed/casual_game_model.h"
#include "games/forward.h"

namespace velkor::casual {

class CasualGameView;
class IGameSpecificCasualGameView;

/// The rules of one game, in the order of the calls.
class IGameSpecificCasualGameController {
 public:
  virtual ~IGameSpecificCasualGameController() = default;
  /// May add play time.
  virtual Task<> CoIntro() = 0;
  virtual void PlayCasualGame() = 0;
  /// True ends the game with time left.
  virtual bool IsGameOver() const = 0;
  /// Every frame of the countdown, and once after it.
  virtual void UpdateCasualGame() = 0;
  virtual void StopCasualGame() = 0;
  /// Ends with `CasualGamePrizes::CoShowFinalResults`.
  virtual Task<> CoShowFinalResults() = 0;
};

/// Runs a game against the clock in the first stage of a picker, which then awards the prize. The clock stops while a
/// dialog is open.
class CasualGameController final : public games::IGameEngineController {
 public:
  using Dependencies =
      Uses<bonus::BasicPickerView, bonus::BonusGameFlow, bonus::BonusGameProgress, CasualGameView,
           games::GameInitializer, ui::IDialogQueueManager, sequencer::IEventExecutor, IGameSpecificCasualGameView>;

  INJECT(CasualGameController(Dependencies services, bonus::BasicPickerController& picker, CasualGameModel& model,
                              IGameSpecificCasualGameController& game, CoroutineRunner& runner))
      : services_(services), picker_(picker), model_(model), game_(game), runner_(runner), tasks_(runner) {}

  Task<> CoInit() override;
  Task<> CoIntro() override;
  Task<> CoOutro() override;
  void Destroy() override;

 private:
  Task<> CoPlayCasualGame();
  /// Raises "UpdateTimeRemaining" once for each whole second.
  TaskHandle AnnounceTime();

  Dependencies services_;
  bonus::BasicPickerController& picker_;
  CasualGameModel& model_;
  IGameSpecificCasualGameController& game_;
  CoroutineRunner& runner_;
  int announcedSeconds_ = -1;
  TaskScope tasks_;
};

}  // namespace velkor::casual
