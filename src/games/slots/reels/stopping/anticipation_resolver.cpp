/*
 * Decides whether a reel is to be anticipated by counting symbols of a configured group on the
 * reels before it. The counting reaches its data only through the model interface, so it works the
 * same for any source of groups and symbols. The model implemented here takes the groups from the
 * slot's config and the symbols from the final playfield of the latest spin, reading both afresh
 * on each call.
 */
#include "games/slots/reels/stopping/anticipation_resolver.h"

#include "base/containers/collections.h"
#include "games/slots/model/config/basic_slots_config.h"
#include "games/slots/model/latest_slots_spin.h"

namespace velkor::slots {

namespace {

bool Matches(const AnticipationConfig::RuleConfig& rule, const ISlotsAnticipationModel& model) {
  const std::vector<std::string> group = model.GetConfigSymbolsForGroup(rule.anticipatedGroup);
  if (group.empty()) return false;
  auto isInGroup = [&](const std::string& symbol) { return Contains(group, symbol); };

  ptrdiff_t count = 0;
  for (int reel = 0; reel < rule.reelIndex; ++reel) {
    const std::vector<std::string> symbols = model.GetSpinSymbolsForReel(reel);
    auto isHit = [&](int row) { return row >= 0 && row < std::ssize(symbols) && isInGroup(symbols[row]); };
    // Without rows a reel adds 0 or 1, however many of its symbols match. With rows {0, 1, 2} and
    // matches in rows 0 and 2 it adds 2; a row outside the reel is a miss.
    const ptrdiff_t hits =
        rule.rows.empty() ? std::ranges::any_of(symbols, isInGroup) : std::ranges::count_if(rule.rows, isHit);
    // The listed reels act as a weight: one that isn't listed multiplies its hits by 0, and an
    // empty list lets each reel count once.
    count += hits * (rule.reels.empty() ? 1 : std::ranges::count(rule.reels, reel));
  }
  // The count has to be listed itself: {2} isn't met by 3.
  return Contains(rule.symbolCounts, count);
}

}  // namespace

bool IsAnticipating(const AnticipationConfig& config, const ISlotsAnticipationModel& model, int reelIndex) {
  return std::ranges::any_of(config.rules,
                             [&](const auto& rule) { return rule.reelIndex == reelIndex && Matches(rule, model); });
}

std::vector<std::string> SlotsAnticipationModel::GetConfigSymbolsForGroup(std::string_view groupId) const {
  return config_.Get().GetSymbolsForGroup(groupId);
}

std::vector<std::string> SlotsAnticipationModel::GetSpinSymbolsForReel(int reelIndex) const {
  const SlotsPlayfield& playfield = latestSpin_.Get().finalPlayfield;
  if (!playfield.IsValid()) return {};
  const std::span<const std::string> symbols = playfield.GetVisibleReel(reelIndex);
  return {symbols.begin(), symbols.end()};
}

}  // namespace velkor::slots
