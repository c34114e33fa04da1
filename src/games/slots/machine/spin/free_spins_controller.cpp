/*
 * Leads a slot into, through and out of free spins, including sets won within other sets and sets
 * left unfinished in an earlier session. The decisions compare the current state in FreeSpinsModel
 * with the previous one, so the model must be updated before CoTransitionIfNeeded is called. Each
 * change raises a celebration, then swaps the reel strips between a started and a finished event.
 * Signals tell the rest of the slot when paid spins end and begin again.
 */
#include "games/slots/machine/spin/free_spins_controller.h"

#include "games/core/i_bet_model.h"
#include "games/slots/machine/slot_bet_controller.h"
#include "games/slots/machine/spin_button_controller.h"
#include "games/slots/model/basic_slots_event.h"
#include "games/slots/model/basic_slots_model.h"
#include "games/slots/model/basic_slots_signals.h"
#include "games/slots/model/free_spins_model.h"
#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/model/latest_slots_spin_result_cache.h"
#include "games/slots/model/playfield_model.h"
#include "games/slots/model/slot_hooks.h"
#include "games/slots/model/tumbles/tumble_state_model.h"
#include "games/slots/reels/symbol_map_swap_controller.h"
#include "games/slots/wins/win_celebration_events.h"
#include "sequencer/params/event_params_factory.h"
#include "sequencer/playback/event_executor.h"

namespace velkor::slots {

using enum BasicSlotsEvent;

FreeSpinsController::FreeSpinsController(BasicSlotsModel& model, FreeSpinsModel& freeSpins,
                                         const games::IBetModel& bets, const SlotBetController& betController,
                                         const TumbleStateModel& tumbles, LatestSlotsSpinResultCache& resultCache,
                                         SpinButtonController& spinButton, SymbolMapSwapController& strips,
                                         PlayfieldSwitcher& playfields, IProgressiveSlotsController& jackpots,
                                         SlotHooks& hooks, SharedSlotSignals& signals,
                                         sequencer::IEventExecutor& events,
                                         sequencer::ICommonEventParamsFactory& params,
                                         const LatestSpinSource& latestSpin, const WinCelebrationEvents& wins)
    : model_(model),
      freeSpins_(freeSpins),
      bets_(bets),
      betController_(betController),
      tumbles_(tumbles),
      resultCache_(resultCache),
      spinButton_(spinButton),
      strips_(strips),
      playfields_(playfields),
      jackpots_(jackpots),
      hooks_(hooks),
      signals_(signals),
      events_(events),
      params_(params),
      latestSpin_(latestSpin),
      wins_(wins) {}

const FreeSpinState& FreeSpinsController::Current() const { return freeSpins_.CurrentState(); }

// Finished sets are moved away until an unfinished one is current or none is left, so play never
// resumes in a set without spins.
void FreeSpinsController::TakeOverUnfinishedSets() {
  freeSpins_.UpdateState();
  while (Current().isFreeSpinMode && Current().IsFinished()) freeSpins_.MoveFinishedStateToPrevious();
}

void FreeSpinsController::HandleRecoveryState() {
  TakeOverUnfinishedSets();
  if (Current().isFreeSpinMode) freeSpins_.isFreeSpinRecovery = true;
}

Task<> FreeSpinsController::CoRecover() {
  if (Current().isFreeSpinMode) signals_.paidSpinsEndedSignal.Dispatch();
  if (!Current().isFreeSpinMode || Current().hasViewStarted) co_return signals_.paidSpinsStartedSignal.Dispatch();
  resultCache_.UpdateLastVelkorCounterStates();
  // During a tumble one spin fewer is announced: 5 remaining are shown as 4.
  co_await Raise(RecoverFreeSpinCelebration, Current().freeSpinsRemaining - (tumbles_.IsTumbling() ? 1 : 0));
  co_await CoTransitionToFreeSpins();
  spinButton_.FreeSpinStarted();
}

Task<> FreeSpinsController::CoResume() {
  // Read before TakeOverUnfinishedSets, which can change what counts as the previous state.
  const bool wasFree = freeSpins_.PreviousState().NextSpinIsFree();
  if (wasFree && !Current().NextSpinIsFree()) co_return co_await CoTransitionIfNeeded();  // shows their total
  TakeOverUnfinishedSets();
  if (!Current().isFreeSpinMode) co_return signals_.paidSpinsStartedSignal.Dispatch();
  co_await CoStartFreeSpinMode();
}

// The strips are swapped for paid spins too; the counters move for free ones only. Just the
// displayed number goes down here: from 10 to 9, while freeSpinsRemaining stays as it was.
void FreeSpinsController::SpinStarted() {
  strips_.ReelStripSwap();
  if (!Current().isFreeSpinMode) return;
  FreeSpinState& set = freeSpins_.EditCurrentState();
  --set.freeSpinsRemainingView;
  ++set.freeSpinRound;
  ++freeSpins_.totalFreeSpinsCount;
}

// The win goes to the set that is current at the time, so this must run before that set is moved
// to the previous ones. A total of 200 and a win of 50 give 250, which the final celebration
// shows.
void FreeSpinsController::SpinFinished() {
  freeSpins_.EditCurrentState().freeSpinsTotalWin += latestSpin_.Get().totalWinnings;
}

TaskHandle FreeSpinsController::EarlyFreeSpinCelebration() {
  // The new state isn't current yet, so it can be compared with the current one to announce free
  // spins early. If it brings neither a first award nor a retrigger, the handle is empty.
  const FreeSpinState& staged = freeSpins_.NewState();
  if (staged.NextSpinIsFree() && !Current().NextSpinIsFree()) {
    return Raise(EarlyInitialFreeSpinCelebration, staged.freeSpinsRemaining);
  }
  return staged.retriggeredFreeSpins >= 1 ? RaiseRetrigger(EarlyExtraFreeSpinCelebration, staged) : TaskHandle();
}

// The order of the checks matters, as the first match decides. A finished set is ended before its
// id or retriggers are looked at, and a set with a new id counts as a switch even if it also
// reports retriggered spins.
Task<> FreeSpinsController::CoTransitionIfNeeded() {
  const FreeSpinState& previous = freeSpins_.PreviousState();
  if (!Current().isFreeSpinMode) {
    if (previous.NextSpinIsFree()) co_await CoEndFreeSpinMode();
  } else if (Current().IsFinished()) {
    // More than one set means that an older one is waiting beneath the finished one, so the slot
    // stays in free spins if that one has spins left.
    co_await (freeSpins_.CurrentStates().size() > 1 ? CoSwitchBackToOldFreeSpinMode() : CoEndFreeSpinMode());
  } else if (!previous.NextSpinIsFree()) {
    co_await CoStartFreeSpinMode();
  } else if (Current().freeSpinId != previous.freeSpinId) {
    co_await Raise(InitialFreeSpinCelebration, Current().freeSpinsRemaining);
    co_await CoSwitchTransition();
  } else if (Current().retriggeredFreeSpins >= 1) {
    spinButton_.FreeSpinStarted();
    co_await RaiseRetrigger(ExtraFreeSpinCelebration, Current());
  }
}

Task<> FreeSpinsController::CoStartFreeSpinMode() {
  signals_.paidSpinsEndedSignal.Dispatch();
  freeSpins_.totalFreeSpinsCount = 0;
  // Marks the set as shown, which CoRecover checks before it announces a recovery.
  freeSpins_.EditCurrentState().hasViewStarted = true;
  spinButton_.FreeSpinStarted();
  co_await Raise(InitialFreeSpinCelebration, Current().freeSpinsRemaining);
  co_await CoTransitionToFreeSpins();
}

Task<> FreeSpinsController::CoEndFreeSpinMode() {
  co_await RaiseFinalCelebration();
  co_await CoTransitionFromFreeSpins();
  freeSpins_.isFreeSpinRecovery = false;
}

// Closes finished sets one by one. With a finished set above one that has 3 spins left, it
// celebrates the first, moves it away, switches the strips and stops at the second. If the last
// set is finished as well, the slot leaves free spins instead.
Task<> FreeSpinsController::CoSwitchBackToOldFreeSpinMode() {
  while (Current().isFreeSpinMode && Current().IsFinished()) {
    co_await RaiseFinalCelebration();
    if (freeSpins_.CurrentStates().size() == 1) co_return co_await CoTransitionFromFreeSpins();
    freeSpins_.MoveFinishedStateToPrevious();
    co_await CoSwitchTransition();
  }
}

Task<> FreeSpinsController::CoTransitionToFreeSpins() {
  co_await jackpots_.FreeSpinTransition(true);
  co_await Raise(TransitionToFreeSpinStarted, Current().freeSpinsRemaining);
  co_await strips_.CoFreeSpinReelStripSwap(FreeSpinsTransitionType::ToFreeSpin);
  playfields_.SwitchToFreeSpinInitial();
  // Set only after the strips and playfield have been switched, so that whoever reacts to the
  // state finds the free spin reels in place.
  model_.SetCurrentSpinState(SpinState::WaitingForFreeSpin);
  hooks_.updateAccumulatedFreeSpin.Dispatch();
  co_await Raise(TransitionToFreeSpinFinished, Current().freeSpinsRemaining);
}

Task<> FreeSpinsController::CoTransitionFromFreeSpins() {
  spinButton_.FreeSpinEnded();
  co_await events_.DoEvent(TransitionFromFreeSpinStarted);
  co_await strips_.CoSetRandomDefaultReelStrip();
  playfields_.SwitchToTumbleRecovery();
  co_await events_.DoEvent(TransitionFromFreeSpinFinished);
  co_await jackpots_.FreeSpinTransition(false);
  // Comes last, so that listeners hear of paid spins once the normal strips, playfield and
  // jackpots are back.
  signals_.paidSpinsStartedSignal.Dispatch();
}

Task<> FreeSpinsController::CoSwitchTransition() {
  co_await events_.DoEvent(TransitionSwitchFreeSpinStarted);
  co_await strips_.CoFreeSpinReelStripSwap(FreeSpinsTransitionType::SwitchFreeSpin);
  co_await events_.DoEvent(TransitionSwitchFreeSpinFinished);
}

TaskHandle FreeSpinsController::Raise(BasicSlotsEvent event, int amount) {
  const auto params = params_.CreateEventParams();
  // The param stays unset when both bets are equal. With a total bet of 150 and a paid bet of 100
  // it becomes 150.
  params->amount = amount;
  // The average of the bets that won the free spins. It is the one that they are played at.
  if (bets_.TotalBet() != betController_.BetOfPaidSpins()) params->averageBetActual = bets_.TotalBet();
  return events_.DoEvent(event, params);
}

// With 12 spins remaining, 5 of them just won, amount is 5, lastAmount 12 and originalAmount 7, so
// a counter can run from 7 to 12.
TaskHandle FreeSpinsController::RaiseRetrigger(BasicSlotsEvent event, const FreeSpinState& set) {
  const auto params = params_.CreateEventParams();
  params->amount = set.retriggeredFreeSpins;
  params->lastAmount = set.freeSpinsRemaining;
  params->originalAmount = set.freeSpinsRemaining - set.retriggeredFreeSpins;
  return events_.DoEvent(event, params);
}

TaskHandle FreeSpinsController::RaiseFinalCelebration() {
  const auto params = params_.CreateEventParams();
  // A server may leave the set out of the reply to its last spin.
  params->totalWinnings = (Current().isFreeSpinMode ? Current() : freeSpins_.PreviousState()).freeSpinsTotalWin;
  // The tier is taken from the total of the whole set and not from its last spin.
  params->winCelebrationTier = wins_.GetWinCelebrationTier(params->totalWinnings);
  return events_.DoEvent(FinalFreeSpinCelebration, params);
}

}  // namespace velkor::slots
