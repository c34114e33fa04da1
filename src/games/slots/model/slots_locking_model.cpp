/*
 * Counts the locks and publishes only when the count leaves zero or returns to it.
 */
#include "games/slots/model/slots_locking_model.h"

namespace velkor::slots {

Subscription SlotsLockingModel::Lock() {
  if (locks_++ == 0) {
    // Stopped before the other signal is published, so that a listener added meanwhile isn't told
    // the old state.
    unlockSignal_.StopAutoDispatching();
    lockSignal_.Publish();
  }
  return Subscription([this] {
    // With two locks, ending one leaves a count of 1 and publishes nothing; ending the other
    // unlocks.
    if (--locks_ > 0) return;
    lockSignal_.StopAutoDispatching();
    unlockSignal_.Publish();
  });
}

}  // namespace velkor::slots
