/*
 * Takes the slot from a finished spin into a bonus game and back again. Two routes lead in:
 * CoStartWon starts the game that the latest spin's events name, and CoStartPending the one that
 * the loaded state names; both go through CoPause before the game starts. CoResume lifts that
 * pause once the player is back. CoStartWon stores the trigger and the bonus id, and Raise puts
 * the stored values on the sequence events.
 */
#include "games/slots/machine/bonus_game_transitions.h"

#include "base/exceptions.h"
#include "framework/game_manager.h"
#include "games/core/context/game_state_loader.h"
#include "games/core/context/sub_game_loader.h"
#include "games/core/game_engine.h"
#include "games/core/game_transfer_resolver.h"
#include "games/core/spins/spin_event_data.h"
#include "games/slots/machine/bet_bar/new_popsicle.h"
#include "games/slots/machine/slot_bonus_games.h"
#include "games/slots/machine/spin/spin_celebration.h"
#include "games/slots/machine/spin_button_controller.h"
#include "games/slots/model/basic_slots_event.h"
#include "games/slots/model/basic_slots_model.h"
#include "games/slots/model/free_spins_model.h"
#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/model/playfield_model.h"
#include "games/slots/model/slot_hooks.h"
#include "games/slots/wins/paylines_events_controller.h"
#include "games/slots/wins/winning_combinations_controller.h"
#include "sequencer/params/event_params_factory.h"
#include "sequencer/playback/event_executor.h"
#include "sequencer/routing/i_action_router.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/dialogs/interruptions.h"

namespace velkor::slots {

using games::GameEvent;

Task<> BonusGameTransitions::CoStartWon() {
  const games::ReelSpinEvents& events = services_.Get<LatestSpinSource>().Events();
  const auto* bonus = events.Find<games::BonusGameSpinEventData>();
  if (!bonus) co_return;
  // Stored before the first Raise, which copies both into its parameters; FindBonusSymbols and the
  // transfer lookup read them too.
  trigger_ = bonus->trigger;
  bonusId_ = bonus->bonusId;
  // A change of screen would drop those that wait.
  const bool changesScreen = !services_.Get<SlotBonusGames>().HasWonSubGame(events);
  co_await services_.Get<SpinCelebration>().CoLetDialogsOpen(changesScreen);
  co_await services_.Get<ui::Interruptions>().CoWaitForFreeScreen();
  // Only a slot that announces its bonus games ends the symbols' celebration.
  if (events_.HasEvent(BasicSlotsEvent::TransitionToBonusGameStarted))
    services_.Get<PaylinesEventsController>().OnSymbols(BasicSlotsEvent::SymbolWinCelebration, FindBonusSymbols());
  co_await Raise(EnumName(BasicSlotsEvent::TransitionToBonusGameStarted));
  // Comes after the awaited transition event, so that the winning combinations stay until its
  // sequence has ended.
  services_.Get<WinningCombinationsController>().Clear();
  const sequencer::EventAction action =
      services_.Get<games::GameTransferResolver>().GetGameTransfer(trigger_, bonusId_);
  co_await CoPause();
  services_.Get<sequencer::IActionRouter>().StartAction(action);
}

/// Those that have won the bonus game: a group that has the name of its trigger.
std::vector<Symbol> BonusGameTransitions::FindBonusSymbols() const {
  std::vector<Symbol> symbols;
  // One entry for each cell, even where several show the same symbol: three cells give three
  // entries with one coordinate each.
  for (const SymbolCoordinate cell : model_.FindSymbolsByGroup(trigger_))
    symbols.push_back({services_.Get<PlayfieldModel>().GetFinalVisibleSymbolName(cell), {cell}});
  return symbols;
}

Task<bool> BonusGameTransitions::CoStartPending() {
  const std::optional<sequencer::EventAction> action = services_.Get<SlotBonusGames>().GetPendingSubGame();
  if (!action) co_return false;
  // Comes after the check, so a false result, or an exception from the lookup, leaves the slot
  // unpaused.
  co_await CoPause();
  co_await services_.Get<games::SubGameLoader>().LoadSubGame(*action);
  co_return true;
}

Task<> BonusGameTransitions::CoPause() {
  jackpots_.Pause();
  co_await Raise(EnumName(GameEvent::Pause));
  // Follows the awaited event, so a sequence for Pause still finds the earlier spin state.
  // ReelsInteractionController takes touches only in WaitingForInput, so from here on the reels
  // can't be grabbed.
  model_.SetCurrentSpinState(SpinState::Pause);
  services_.Get<SpinButtonController>().Pause();
  services_.Get<SpinCelebration>().HoldDialogsBack(ui::DialogsHeldBackBy::Player);
}

Task<> BonusGameTransitions::CoResume(bool reloadsState) {
  // Without reloadsState nothing is loaded and the state at hand is used. A failed load throws
  // before the first step of resuming, so the jackpots stay paused.
  if (reloadsState && !co_await services_.Get<games::GameStateLoader>().CoLoad()) {
    throw UnexpectedResponseException("Could not reload the state after a bonus game.");
  }
  services_.Get<SpinCelebration>().HoldDialogsBack(ui::DialogsHeldBackBy::Spin);
  ShowWin();
  model_.Init();
  // A free spin isn't over until its last bonus game is.
  if (!services_.Get<SlotBonusGames>().GetPendingSubGame()) services_.Get<FreeSpinsModel>().UpdateState();
  jackpots_.Resume();
  co_await Raise(EnumName(GameEvent::Resume));
}

void BonusGameTransitions::ShowWin() {
  // The exchange reads the winnings and sets them to 0, so they count once: after a bonus game
  // that won 500, the first call passes 500 and a second one 0.
  services_.Get<NewPopsicle>().ShowLastWin(std::exchange(services_.Get<GameManager>().lastBonusGameWinnings, 0));
}

TaskHandle BonusGameTransitions::Raise(std::string_view event) {
  const auto params = services_.Get<sequencer::ICommonEventParamsFactory>().CreateEventParams();
  params->trigger = trigger_;
  params->bonusId = bonusId_;
  return events_.DoEvent(event, params);
}

}  // namespace velkor::slots
