#pragma once

#include "games/forward.h"

namespace velkor::slots {

/// "SetBetTier" and "SetBetTierAwardText", for a slot's context.
void AddBetActions(sequencer::EventSequencerActionMap& actions);
/// "LockSlots" and "UnlockSlots", for every context. A context's lock ends with it.
void AddSlotLockActions(sequencer::EventSequencerActionMap& actions);

}  // namespace velkor::slots
