/*
 * Decides which bet the slot shows, from three sources: the player's choice in lastBet_, the
 * document's in chosenForSlot_, and the wager that free spins require. Free spins come first, then
 * chosenForSlot_ unless it is 0, then lastBet_. CoChooseFirstBet applies this on opening, and the
 * signals connected in Init apply it again when paid spins end or start and when the bet must be
 * reduced.
 */
#include "games/slots/machine/slot_bet_controller.h"

#include "framework/event_manager.h"
#include "games/core/basic_slots_bet_tier_state.h"
#include "games/core/i_bet_model.h"
#include "games/slots/machine/spin_button_controller.h"
#include "games/slots/model/basic_slots_signals.h"
#include "games/slots/model/bets/initial_bet_calculator.h"
#include "games/slots/model/bets/last_bet.h"
#include "games/slots/model/free_spins_model.h"
#include "games/slots/model/slot_options.h"

#include <algorithm>

namespace velkor::slots {

void SlotBetController::Init() {
  subscriptions_ += signals_.betChangedSignal.AddListener([this](int, int) { spinButton_.OnBetTierChanged(); });
  subscriptions_ +=
      tierState_.updateBetTierSignal.AddListener([this](Decimal wager) { bets_.SetClosestBetTier(wager); });
  subscriptions_ += signals_.paidSpinsEndedSignal.AddListener([this] { ShowBetOfFreeSpins(); });
  subscriptions_ += signals_.paidSpinsStartedSignal.AddListener([this] { ReturnToLastBet(); });
  subscriptions_ += events_.reduceBetSignal.AddListener([this] {
    // The order matters. With a last bet of 500 and chips for 200, the bet drops to 200 and
    // LimitLastBet lowers the last bet to match; otherwise ReturnToLastBet would raise it to 500
    // again.
    bets_.SetBetToChipMax();
    LimitLastBet();
    ReturnToLastBet();
  });
}

Task<> SlotBetController::CoChooseFirstBet() {
  if (ShowBetOfFreeSpins()) co_return;
  if (!lastBet_.Get()) tierState_.lastBetTier.reset();  // that is another account's
  bets_.SetBetlineIndex(co_await initialBet_.CoGetInitialBetIndex());
  if (options_.isLocal) chosenForSlot_ = bets_.TotalBet();  // it bets other chips
  ReturnToLastBet();
}

void SlotBetController::Choose(int betIndex) {
  if (options_.isLocal) return ChooseForSlot(betIndex);
  bets_.SetBetlineIndex(betIndex);
  // Gives up the document's choice, which BetOfPaidSpins would otherwise still prefer.
  chosenForSlot_ = 0;
  lastBet_.Set(bets_.TotalBet());
}

void SlotBetController::ChooseForSlot(int betIndex) {
  bets_.SetBetlineIndex(betIndex);
  chosenForSlot_ = bets_.TotalBet();
}

Decimal SlotBetController::BetOfPaidSpins() const {
  // In a slot with bets of 100, 250 and 500, a last bet of 300 gives 250.
  return bets_.GetClosestBet(chosenForSlot_ > 0 ? chosenForSlot_ : lastBet_.Get().value_or(bets_.TotalBet()));
}

bool SlotBetController::ShowBetOfFreeSpins() {
  const FreeSpinState& state = freeSpins_.CurrentState();
  if (!state.NextSpinIsFree()) return false;
  return state.requiredWagers == bets_.BetMultiplier() || bets_.SetClosestBetTier(state.requiredWagers);
}

void SlotBetController::ReturnToLastBet() {
  if (freeSpins_.CurrentState().NextSpinIsFree()) return;  // it has the bet that won it
  if (bets_.TotalBet() != BetOfPaidSpins()) bets_.SetBetToChipAmount(BetOfPaidSpins());
  if (chosenForSlot_ == 0 && !lastBet_.Get()) lastBet_.Set(bets_.TotalBet());
}

void SlotBetController::LimitLastBet() {
  // A value of 0 stays 0, so this doesn't make up a choice for the slot.
  chosenForSlot_ = std::min(chosenForSlot_, bets_.TotalBet());
  // The comparison is false when there is no last bet, so none is stored here.
  if (!options_.isLocal && bets_.TotalBet() < lastBet_.Get()) lastBet_.Set(bets_.TotalBet());
}

void SlotBetController::Save() {
  if (!options_.isLocal) tierState_.lastBetTier = bets_.CurrentBetIndex();
}

}  // namespace velkor::slots
