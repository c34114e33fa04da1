/*
 * Charges the bet model's spin cost to the credits or the local credits, and passes along whether
 * the bet could still be lowered.
 */
#include "games/slots/model/bets/slots_chip_spender.h"

#include "games/core/i_bet_model.h"
#include "player/player_progress_manager.h"

namespace velkor::slots {

bool BasicSlotsChipSpender::TryToSpendChips() {
  return player_.SpendCredits(bets_.GetSpinCost(), {.canReduceBet = bets_.CanReduceBet()});
}

bool LocalSlotsChipSpender::TryToSpendChips() {
  return player_.SpendLocalCredits(bets_.GetSpinCost(), {.canReduceBet = bets_.CanReduceBet()});
}

}  // namespace velkor::slots
