/*
 * Tabulates how often each group's symbols occur on the latest result, in entries that follow the
 * order of the configured bindings. `UpdateSymbolCounts` rebuilds the tables from the latest spin
 * and the getters only look them up, so it must run after each new result. The count getters
 * return references into those tables, which the next update replaces. Until the first update the
 * tables are empty and each reel lookup throws.
 */
#include "games/slots/model/params/symbol_group_count_events.h"

#include "base/containers/collections.h"
#include "games/slots/model/config/basic_slots_config.h"
#include "games/slots/model/latest_slots_spin.h"

#include <fmt/core.h>

#include <algorithm>
#include <stdexcept>

namespace velkor::slots {
namespace {

using Counts = SymbolGroupCountEvents::Counts;

template <class T>
const T& AtReel(const std::vector<T>& table, int reelIndex, std::string_view tableName) {
  if (reelIndex < 0 || reelIndex >= std::ssize(table)) {
    throw std::invalid_argument(fmt::format("Invalid reel index '{}' for {}.", reelIndex, tableName));
  }
  return table[reelIndex];
}

// The result is a reference, so `otherwise` must outlive the call; the callers pass objects that
// last as long as the program.
template <class T>
const T& AtRow(const std::vector<T>& table, int rowIndex, const T& otherwise) {
  return rowIndex >= 0 && rowIndex < std::ssize(table) ? table[rowIndex] : otherwise;
}

std::span<const std::string> GetRows(const SlotsPlayfield& playfield, int reelIndex) {
  // An invalid playfield has no reels, so asking it for one would throw; having no rows leads to
  // zero counts instead.
  return playfield.IsValid() ? playfield.GetVisibleReel(reelIndex) : std::span<const std::string>();
}

const Counts kNoCounts;

}  // namespace

void SymbolGroupCountEvents::UpdateSymbolCounts() {
  final_ = Count(latestSpin_.Get().finalPlayfield);
  landing_ = Count(latestSpin_.Get().landingPlayfield);
  // `UpdateIndices` reads `final_`, so it must come after that table is rebuilt.
  UpdateIndices(latestSpin_.Get().finalPlayfield);
}

SymbolGroupCountEvents::Tables SymbolGroupCountEvents::Count(const SlotsPlayfield& playfield) const {
  const BasicSlotsConfig& config = config_.Get();
  const std::vector<SymbolGroupBindingConfig>& groups = config.symbolGroupBindings;
  Counts sum;
  for (const SymbolGroupBindingConfig& binding : groups) sum.emplace_back(binding.group, 0);

  Tables tables{{}, std::vector(config.reels.size(), sum), std::vector(config.MaxRows(), sum)};
  for (int reel = 0; reel < std::ssize(config.reels); ++reel) {
    // Stored before this reel is added, so it holds only the reels to the left: 2, 1 and 0 symbols
    // on three reels give 0, 2 and 3.
    tables.previousReel.push_back(sum);
    const std::span<const std::string> rows = GetRows(playfield, reel);
    for (size_t row = 0; row < rows.size(); ++row) {
      for (size_t group = 0; group < groups.size(); ++group) {
        const int count = static_cast<int>(std::ranges::count(groups[group].symbols, rows[row]));
        sum[group].value += count;
        tables.currentReel[reel][group].value += count;
        tables.currentRow.at(row)[group].value += count;
      }
    }
  }
  return tables;
}

void SymbolGroupCountEvents::UpdateIndices(const SlotsPlayfield& playfield) {
  const BasicSlotsConfig& config = config_.Get();
  const std::vector<SymbolGroupBindingConfig>& groups = config.symbolGroupBindings;
  indices_.assign(config.reels.size(), {});
  for (int reel = 0; reel < std::ssize(config.reels); ++reel) {
    const std::span<const std::string> rows = GetRows(playfield, reel);
    std::vector<int> seen(groups.size());
    // Runs over as many rows as the row table has, so that a shorter reel also gets entries, of
    // -1, for the rows it lacks.
    for (int row = 0; row < std::ssize(final_.currentRow); ++row) {
      const bool hasRow = row < std::ssize(rows);
      OrderedMap<std::string, int> indices;
      for (size_t group = 0; group < groups.size(); ++group) {
        if (hasRow && Contains(groups[group].symbols, rows[row])) ++seen[group];
        const int before = final_.previousReel[reel][group].value;
        // With 2 symbols on earlier reels and others on rows 0 and 2 here, rows 0, 1 and 2 get 2,
        // 2 and 3. Above the first one on this reel the value is -1, even when earlier reels have
        // some.
        indices[groups[group].group] = hasRow && seen[group] > 0 ? before + seen[group] - 1 : -1;
      }
      indices_[reel].push_back(std::make_shared<sequencer::SymbolGroupIndexEvents>(std::move(indices)));
    }
  }
}

const Counts& SymbolGroupCountEvents::GetPreviousReelGroupCountEvents(int reelIndex) const {
  return AtReel(final_.previousReel, reelIndex, "PreviousReelGroupCount");
}

const Counts& SymbolGroupCountEvents::GetCurrentReelGroupCountEvents(int reelIndex) const {
  return AtReel(final_.currentReel, reelIndex, "CurrentReelGroupCount");
}

const Counts& SymbolGroupCountEvents::GetPreviousOverlaidReelGroupCountEvents(int reelIndex) const {
  return AtReel(landing_.previousReel, reelIndex, "PreviousOverlaidReelGroupCount");
}

const Counts& SymbolGroupCountEvents::GetCurrentOverlaidReelGroupCountEvents(int reelIndex) const {
  return AtReel(landing_.currentReel, reelIndex, "CurrentOverlaidReelGroupCount");
}

SymbolGroupCountEvents::Indices SymbolGroupCountEvents::GetCurrentReelGroupIndexEvents(int reelIndex,
                                                                                       int rowIndex) const {
  static const Indices kNone = std::make_shared<sequencer::SymbolGroupIndexEvents>(OrderedMap<std::string, int>());
  return AtRow(AtReel(indices_, reelIndex, "CurrentReelGroup"), rowIndex, kNone);
}

const Counts& SymbolGroupCountEvents::GetCurrentRowGroupCountEvents(int rowIndex) const {
  return AtRow(final_.currentRow, rowIndex, kNoCounts);
}

const Counts& SymbolGroupCountEvents::GetCurrentOverlaidRowCountEvents(int rowIndex) const {
  return AtRow(landing_.currentRow, rowIndex, kNoCounts);
}

}  // namespace velkor::slots
