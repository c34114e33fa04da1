#pragma once

#include "base/reflect/inject.h"
#include "framework/source.h"
#include "games/forward.h"
#include "sequencer/params/param_values.h"

#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::slots {

/// The event parameters "GroupCount" and "RowGroupCount". A condition names a group, and optionally one reel or row.
class SymbolGroupCount final : public sequencer::IEventParamProperty {
 public:
  /// For each reel or row: a group's name once for every symbol of it there.
  using SymbolGroups = std::vector<std::vector<std::string>>;

  explicit SymbolGroupCount(SymbolGroups groups) : groups_(std::move(groups)) {}

  /// A negative index counts the whole playfield. Throws a `ConfigException` for one that is too large.
  int GetCount(std::string_view groupName, int index) const;
  bool Passes(const sequencer::Requirement& requirement,
              const sequencer::RequirementPassChecker& checker) const override;

 private:
  SymbolGroups groups_;
};

/// Those two parameters for the final playfield of the latest result; null before the first.
class SymbolGroupCountCache {
 public:
  INJECT(SymbolGroupCountCache(const Source<BasicSlotsConfig>& config)) : config_(config) {}

  /// An invalid playfield counts zeros.
  void UpdateCache(const SlotsPlayfield& playfield);
  const std::shared_ptr<const SymbolGroupCount>& GetReelSymbolGroupCount() const { return byReel_; }
  const std::shared_ptr<const SymbolGroupCount>& GetRowSymbolGroupCount() const { return byRow_; }

 private:
  const Source<BasicSlotsConfig>& config_;
  std::shared_ptr<const SymbolGroupCount> byReel_, byRow_;
};

}  // namespace velkor::slots
