#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "games/forward.h"
#include "games/slots/model/playfield/symbol.h"

#include <string>
#include <string_view>
#include <vector>

namespace velkor::slots {

/// Pauses the slot for a bonus game, starts that, and resumes the slot afterwards.
class BonusGameTransitions {
 public:
  using Dependencies = Uses<FreeSpinsModel, GameManager, games::GameStateLoader, games::GameTransferResolver,
                            sequencer::IActionRouter, sequencer::ICommonEventParamsFactory, ui::Interruptions,
                            LatestSpinSource, NewPopsicle, PaylinesEventsController, PlayfieldModel, SlotBonusGames,
                            SpinButtonController, SpinCelebration, games::SubGameLoader, WinningCombinationsController>;

  INJECT(BonusGameTransitions(Dependencies services, BasicSlotsModel& model, IProgressiveSlotsController& jackpots,
                              sequencer::IEventExecutor& events))
      : services_(services), model_(model), jackpots_(jackpots), events_(events) {}

  /// The one that the latest spin has won, if it has.
  Task<> CoStartWon();
  /// The one that the loaded state names. False when there is none.
  Task<bool> CoStartPending();
  Task<> CoPause();
  /// With the state that has been loaded, or with a new one.
  Task<> CoResume(bool reloadsState);
  /// As the last win, when the player comes from a bonus game.
  void ShowWin();

 private:
  std::vector<Symbol> FindBonusSymbols() const;
  TaskHandle Raise(std::string_view event);

  Dependencies services_;
  BasicSlotsModel& model_;
  IProgressiveSlotsController& jackpots_;
  sequencer::IEventExecutor& events_;
  std::string trigger_, bonusId_;  // of the last bonus game
};

}  // namespace velkor::slots
