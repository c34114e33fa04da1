#pragma once

#include "base/reflect/inject.h"
#include "games/forward.h"

namespace velkor::slots {

class ISlotsChipSpender;

/// Takes the cost of a spin, unless the server that is to decide it can't be reached.
class SpinPayment {
 public:
  INJECT(SpinPayment(const SlotOptions& options, const network::NetworkManager& network,
                     network::INetworkErrorHandler& errors, ISlotsChipSpender& spender,
                     ui::ISlotsTutorialManager& tutorial))
      : options_(options), network_(network), errors_(errors), spender_(spender), tutorial_(tutorial) {}

  /// False when the spin can't start; the player has been told why.
  bool TryToPay();

 private:
  const SlotOptions& options_;
  const network::NetworkManager& network_;
  network::INetworkErrorHandler& errors_;
  ISlotsChipSpender& spender_;
  ui::ISlotsTutorialManager& tutorial_;
};

}  // namespace velkor::slots
