/*
 * Sets how many points each of the four meters needs and fills them from the groups that are
 * scored. The stage gives the four targets, and the count of lost games lowers them all by the
 * same amount; the meters are full once each has reached its target.
 */
#include "games/casual/glyphwell/glyphwell_mana.h"

#include "base/random.h"

#include <algorithm>
#include <vector>

namespace velkor::casual {

namespace {

struct Stage {
  std::string_view bonusId;
  std::array<int, 4> meterValues;
  std::array<int, 5> lossAdjustments;  // after one loss, two, and so on
};
constexpr std::array<Stage, 4> kStages{{
    {"GlyphwellPickerStage1", {7, 8, 8, 10}, {1, 2, 4, 5, 6}},
    {"GlyphwellPickerStage2", {10, 12, 12, 14}, {2, 3, 4, 5, 9}},
    {"GlyphwellPickerStage3", {14, 16, 16, 18}, {2, 4, 6, 8, 10}},
    {"GlyphwellPickerStage4", {20, 22, 22, 24}, {3, 5, 8, 13, 16}},
}};
constexpr int kManaOfStar = 5;

}  // namespace

std::optional<int> GlyphwellMana::FindStage(std::string_view bonusId) {
  const auto stage = std::ranges::find(kStages, bonusId, &Stage::bonusId);
  if (stage == kStages.end()) return std::nullopt;
  return static_cast<int>(stage - kStages.begin());
}

GlyphwellMana::GlyphwellMana(int stage, int consecutiveLosses, Random& random) {
  const auto& [bonusId, meterValues, lossAdjustments] = kStages.at(stage);
  // From the fifth loss on the last adjustment holds: in the first stage 6, which leaves targets
  // of 1, 2, 2 and 4.
  const int losses = std::min(consecutiveLosses, static_cast<int>(lossAdjustments.size()));
  const int adjustment = losses > 0 ? lossAdjustments[losses - 1] : 0;
  std::vector<int> left(meterValues.begin(), meterValues.end());
  for (Meter& meter : meters_) {
    const auto drawn = left.begin() + random.Between(0, static_cast<int>(left.size()) - 1);
    meter.target = *drawn - adjustment;
    left.erase(drawn);
  }
}

void GlyphwellMana::AddGroup(int symbol, int groupSize, int stars) {
  // Symbols from index 4 on have no meter.
  if (symbol >= std::ssize(meters_)) return;
  Meter& meter = meters_[symbol];
  // A group of 4 with one star adds 5 + 4 - 2 = 7; the cap lets AreAllFull compare for equality.
  meter.value = std::min(meter.target, meter.value + kManaOfStar * stars + groupSize - 2);
}

bool GlyphwellMana::AreAllFull() const {
  return std::ranges::all_of(meters_, [](const Meter& meter) { return meter.value == meter.target; });
}

}  // namespace velkor::casual
