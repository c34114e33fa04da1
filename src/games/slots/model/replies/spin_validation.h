#pragma once

#include "games/forward.h"

namespace velkor::slots {

class SlotsPlayfieldFactory;

/// Checks the cells, symbol indices, reels and multipliers that a result's events and states name, so that features
/// can use them unchecked. Throws at the first that doesn't fit.
void ValidateSpin(const LatestSlotsSpin& spin, const SlotsPlayfieldFactory& playfields);

/// Logs and leaves out the invalid ones among the events that only show how the reels, counters and wins came about.
/// Needs the spin's playfields and symbol mapping.
games::ReelSpinEvents WithoutMalformedEvents(const games::ReelSpinEvents& events, const LatestSlotsSpin& spin,
                                             const SlotsPlayfieldFactory& playfields);

}  // namespace velkor::slots
