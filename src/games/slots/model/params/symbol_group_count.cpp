/*
 * Counts group names in lists prepared per reel and per row. `UpdateCache` turns a playfield into
 * those lists once, and counts and conditions are then answered from them without the playfield.
 * Each update builds two new objects, so a caller that copied the earlier shared pointer keeps the
 * earlier counts.
 */
#include "games/slots/model/params/symbol_group_count.h"

#include "base/containers/collections.h"
#include "base/exceptions.h"
#include "base/text/text.h"
#include "games/slots/model/config/basic_slots_config.h"
#include "games/slots/model/playfield/slots_playfield.h"
#include "sequencer/params/requirement.h"

#include <fmt/core.h>

#include <algorithm>

namespace velkor::slots {
namespace {

[[noreturn]] void ThrowOutOfRange(int index) {
  throw ConfigException(fmt::format("Index '{}' is out of range.", index));
}

}  // namespace

int SymbolGroupCount::GetCount(std::string_view groupName, int index) const {
  // Only the upper bound is checked, as a negative index means all lists: with 5 reels, 5 throws
  // and -1 counts everything.
  if (index >= std::ssize(groups_)) ThrowOutOfRange(index);
  int count = 0;
  for (int i = 0; i < std::ssize(groups_); ++i) {
    if (index < 0 || i == index) count += static_cast<int>(std::ranges::count(groups_[i], groupName));
  }
  return count;
}

bool SymbolGroupCount::Passes(const sequencer::Requirement& requirement,
                              const sequencer::RequirementPassChecker& checker) const {
  const std::vector<std::string>& args = requirement.args;
  if (args.empty()) throw ConfigException("Cannot find symbol group count without Args.");
  std::optional<int> index;
  if (args.size() > 1) {
    index = ParseInteger<int>(args[1]);
    if (!index) throw ConfigException(fmt::format("'{}' is not a valid index.", args[1]));
    // A negative index in a condition must fail here, or `GetCount` would take it as the whole
    // playfield.
    if (*index < 0) ThrowOutOfRange(*index);
  }
  return checker.Passes(requirement, std::to_string(GetCount(args[0], index.value_or(-1))));
}

void SymbolGroupCountCache::UpdateCache(const SlotsPlayfield& playfield) {
  const BasicSlotsConfig& config = config_.Get();
  // Sized from the config, so that an invalid playfield leaves empty lists that still accept each
  // configured index.
  SymbolGroupCount::SymbolGroups byReel(config.reels.size()), byRow(config.MaxRows());
  for (int reel = 0; reel < playfield.ReelCount(); ++reel) {
    const std::span<const std::string> rows = playfield.GetVisibleReel(reel);
    for (size_t row = 0; row < rows.size(); ++row) {
      for (const SymbolGroupBindingConfig& binding : config.symbolGroupBindings) {
        // A symbol bound to two groups is entered once for each of them.
        if (!Contains(binding.symbols, rows[row])) continue;
        byReel.at(reel).push_back(binding.group);
        byRow.at(row).push_back(binding.group);
      }
    }
  }
  byReel_ = std::make_shared<SymbolGroupCount>(std::move(byReel));
  byRow_ = std::make_shared<SymbolGroupCount>(std::move(byRow));
}

}  // namespace velkor::slots
