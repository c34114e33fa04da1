#pragma once

#include "base/async/signal.h"
#include "base/reflect/enum_names.h"
#include "base/reflect/inject.h"

#include <cstdint>
#include <string>

namespace velkor::meta {

// The names of both are those of the events that elements play.
enum class QuessaSequenceEnums : int32_t { CountersUpdated, SpinCountersUpdated, ConsumablesUpdated };
ENUM_NAMES(QuessaSequenceEnums, CountersUpdated, SpinCountersUpdated, ConsumablesUpdated)

enum class QuessaBoostType : int32_t { SpinBoostActivated, CommonBlockBoostActivated };
ENUM_NAMES(QuessaBoostType, SpinBoostActivated, CommonBlockBoostActivated)

/// The signals of counters, consumables and boosts, for the whole application.
struct QuessaSignals {
  INJECT(QuessaSignals(CoroutineRunner& runner)) : boostActivated(runner) {}

  // After every reply with a common block, whatever it changed.
  Signal<QuessaSequenceEnums> countersUpdated;
  Signal<> consumablesUpdated;

  Signal<> triggeredConsumableUpdated;  // by the reply to a pause or a resume
  Signal<std::string /*consumableId*/> consumablePaused, consumableUnpaused;
  /// A request: changed counts have been presented, so the inventory may show them.
  Signal<> consumablesUpdateCounter;

  CoroutineSignal<QuessaBoostType> boostActivated;
  Signal<> boostConsumed;

  Signal<bool /*arePaid*/> paidSpinsChanged;  // from the slot that is open
};

}  // namespace velkor::meta
