#include "games/slots/machine/slot_bet_controller.h"

#include "framework/event_manager.h"
#include "games/core/basic_slots_bet_tier_state.h"
#include "games/core/i_bet_model.h"
#include "games/slots/machine/spin_button_controller.h"
#include "games/slots/model/basic_slots_signals.h"
#include "games/slots/model/bets/initial_bet_calculator.h"
#include "games/slots/model/free_spins_model.h"

namespace velkor::slots {

void SlotBetController::Init() {
  subscriptions_ += signals_.betChangedSignal.AddListener([this](int, int) { spinButton_.OnBetTierChanged(); });
  subscriptions_ +=
      tierState_.updateBetTierSignal.AddListener([this](Decimal wager) { bets_.SetClosestBetTier(wager); });
  subscriptions_ += events_.reduceBetSignal.AddListener([this] { bets_.SetBetToChipMax(); });
}

Task<> SlotBetController::CoChooseFirstBet() {
  const FreeSpinState& state = freeSpins_.CurrentState();
  if (state.NextSpinIsFree() && bets_.SetClosestBetTier(state.requiredWagers)) co_return;
  bets_.SetBetlineIndex(co_await initialBet_.CoGetInitialBetIndex());
}

void SlotBetController::Save() { tierState_.lastBetTier = bets_.CurrentBetIndex(); }

}  // namespace velkor::slots
