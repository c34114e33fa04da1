#pragma once

#include "base/async/task_loop.h"
#include "games/bonus/engine/bonus_game_choices.h"
#include "games/forward.h"

namespace velkor::bonus {

class BasicBonusGameBILogger;

/// The controller of a picker, wheel or reel.
class IBonusGameController {
 public:
  virtual ~IBonusGameController() = default;

  /// The sequence action "AutoPlayRounds": plays the rest of the current stage without the player.
  virtual void AutoPlayAllRounds() = 0;
};

/// The steps that the controllers of all kinds of bonus game share. One round goes like this:
///
///   if (!flow.IsTurn()) co_return;
///   if (!co_await flow.CoAdvance(index)) co_return;
///   progress.AdvanceRound();
///   const BonusGameChoice choice = choices.GetCumulative().back();  // a jackpot may have grown before the advance
///   co_await CoShow(choice);
///   co_await flow.CoCelebrate(choice);
///   if (wasTheLast) co_await flow.CoEndGame();
///
/// Events that are raised without parameters get the bonus game's common ones.
class BonusGameFlow {
 public:
  using Dependencies =
      Uses<BasicBonusGameBILogger, BonusGameAwardCalculator, BonusGameChoices, ContextView, games::GameInitializer,
           GameManager, sequencer::ICommonEventParamsFactory, ui::ICurrencyClaimer, ui::IDialogQueueManager,
           ui::Interruptions, Named<Logger, "OMBRANT">, games::WinCelebrationResolver>;

  INJECT(BonusGameFlow(Dependencies services, IBonusGameHost& host, const BonusGameModel& model,
                       IBonusGameJackpots& jackpots, sequencer::IEventExecutor& events))
      : services_(services), host_(host), model_(model), jackpots_(jackpots), events_(events) {}

  /// Starts the jackpot counters and plays the init sequence.
  Task<> CoInit();
  /// The analytics event of a game that is ready for the player.
  void LogLoadComplete();

  /// Whether the game may take the player's input: false while another part of a combined game plays.
  bool IsTurn() const;
  Task<> CoWaitForTurn();
  /// Commits what the player touched. After false the game must stop; it is resumed when the player returns.
  Task<bool> CoAdvance(int stageStateIndex);
  /// Celebrates the choice if it is a jackpot.
  Task<> CoCelebrate(BonusGameChoice choice);
  /// Plays "WinCelebration" on a free screen, gives the running total of the rounds played to the chip meter, and ends
  /// the game.
  Task<> CoEndGame();

  /// Runs a task of the game. If it throws, the player gets the restart dialog of the game that fills the screen.
  Task<> CoGuard(Task<> task);

  /// The jackpots' outro, then "Outro".
  Task<> CoOutro();
  void Destroy();

 private:
  Dependencies services_;
  IBonusGameHost& host_;
  const BonusGameModel& model_;
  IBonusGameJackpots& jackpots_;
  sequencer::IEventExecutor& events_;
};

}  // namespace velkor::bonus
