#pragma once

namespace velkor::slots {

class SlotsPlayfieldFactory;
struct LatestSlotsSpin;

/// Checks the cells, symbol indices, reels and multipliers that a result's events and states name, so that features
/// can use them unchecked. Throws at the first that doesn't fit.
void ValidateSpin(const LatestSlotsSpin& spin, const SlotsPlayfieldFactory& playfields);

}  // namespace velkor::slots
