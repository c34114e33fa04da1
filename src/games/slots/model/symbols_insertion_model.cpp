/*
 * Checks each configured insertion against the seam between a reel's result and the neighbouring
 * strip, and adds the symbols of those that fit to the final and the landing playfield alike.
 */
#include "games/slots/model/symbols_insertion_model.h"

#include "games/slots/model/config/basic_slots_config.h"
#include "games/slots/model/latest_slots_spin.h"

#include <algorithm>

namespace velkor::slots {
namespace {

using Strip = std::span<const std::string>;

// A leading "!" negates: "!A" accepts every symbol except "A", while "A" accepts only itself.
bool Matches(std::string_view symbol, std::string_view constraint) {
  return constraint.starts_with('!') ? symbol != constraint.substr(1) : symbol == constraint;
}

bool Applies(const ReelStripSymbolPairInsertionsConfig& entry, Strip upper, Strip lower) {
  // An empty pattern would fit any seam, so an incomplete entry never applies.
  if (entry.upperSymbols.empty() || entry.lowerSymbols.empty() || entry.insertSymbols.empty()) return false;
  if (upper.size() < entry.upperSymbols.size() || lower.size() < entry.lowerSymbols.size()) return false;
  // The patterns touch the seam: upper symbols {A, B} need an upper strip that ends in A, B, and
  // lower symbols {C} a lower strip that starts with C.
  return std::ranges::equal(upper.last(entry.upperSymbols.size()), entry.upperSymbols, Matches) &&
         std::ranges::equal(lower.first(entry.lowerSymbols.size()), entry.lowerSymbols, Matches);
}

}  // namespace

bool SymbolsInsertionModel::HasSymbolsInsertionConfig() const {
  return !config_.Get().reelStripSymbolPairInsertions.empty();
}

bool SymbolsInsertionModel::DoSymbolsInsertion(int reelIndex, Strip fakeReelStrip, bool isUpperGap) {
  LatestSlotsSpin& spin = latestSpin_.Edit();
  if (!spin.landingPlayfield.IsValid()) return false;
  bool hasInserted = false;
  for (const ReelStripSymbolPairInsertionsConfig& entry : config_.Get().reelStripSymbolPairInsertions) {
    // Read anew for each entry, because an insertion changes the reel. A later entry therefore
    // meets the symbols that an earlier one added.
    const Strip result = spin.landingPlayfield.GetPaddedReel(reelIndex);
    if (!(isUpperGap ? Applies(entry, fakeReelStrip, result) : Applies(entry, result, fakeReelStrip))) continue;
    // Completed tall symbols can make the two reels differ in length.
    for (SlotsPlayfield* playfield : {&spin.finalPlayfield, &spin.landingPlayfield}) {
      const int end = static_cast<int>(playfield->GetPaddedReel(reelIndex).size());
      playfield->InsertSymbols(reelIndex, entry.insertSymbols, isUpperGap ? 0 : end);
    }
    hasInserted = true;
  }
  return hasInserted;
}

}  // namespace velkor::slots
