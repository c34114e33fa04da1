/*
 * The network check comes before the charge, so a failed one leaves the chips and the tutorial
 * shroud untouched. Local slots skip it, and the spender's answer is passed on.
 */
#include "games/slots/machine/spin/spin_payment.h"

#include "games/slots/model/bets/slots_chip_spender.h"
#include "games/slots/model/slot_options.h"
#include "network/i_network_error_handler.h"
#include "network/transport/network_manager.h"
#include "ui/i_slots_tutorial_manager.h"

namespace velkor::slots {

bool SpinPayment::TryToPay() {
  if (!options_.isLocal && !network_.IsReachable()) {
    errors_.ShowNetworkUnreachableDialog([] {}, {});
    return false;
  }
  tutorial_.DeactivateShroud();
  return spender_.TryToSpendChips();
}

}  // namespace velkor::slots
