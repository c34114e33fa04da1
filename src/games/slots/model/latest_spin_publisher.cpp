/*
 * Publishes a result in a fixed order: the spin is stored, the free spins and caches are updated
 * from it, and listeners are told last, so they find the model up to date.
 */
#include "games/slots/model/latest_spin_publisher.h"

#include "games/slots/model/basic_slots_signals.h"
#include "games/slots/model/free_spins_model.h"
#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/model/latest_slots_spin_result_cache.h"
#include "games/slots/model/params/symbol_group_count.h"

namespace velkor::slots {

void LatestSpinPublisher::Publish(LatestSlotsSpin spin) {
  latestSpin_.Set(std::move(spin));
  // Keeps this spin alive even if a listener publishes another during the dispatch.
  const std::shared_ptr<const LatestSlotsSpin> latest = latestSpin_.Share();
  freeSpins_.SetNewFreeSpinStates(*latest);
  groupCounts_.UpdateCache(latest->finalPlayfield);
  results_.UpdateCache(*latest);
  signals_.slotsResponseReceivedSignal.Dispatch(*latest);
}

}  // namespace velkor::slots
