#pragma once

#include "meta/forward.h"

namespace velkor::meta {

/// Passes changes of counters, consumables and boosts on to the events of elements, to campaign rules, to timers and to
/// analytics, and pauses boosters for dialogs, free spins and bonus games.
void AddQuessaListeners(FeatureRegistry& features);

}  // namespace velkor::meta
