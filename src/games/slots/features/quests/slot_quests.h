/*
 * Declares the call that registers quest support for basic slots.
 */
#pragma once

#include "games/forward.h"

namespace velkor::slots {

void AddSlotQuests(FeatureRegistry& features);

}  // namespace velkor::slots
