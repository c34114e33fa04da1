#pragma once

#include "base/reflect/inject.h"
#include "framework/source.h"
#include "games/forward.h"

#include <string>

namespace velkor::slots {

struct ModeMap;

/// Applies the document's "SymbolMap": shows a symbol as another one, depending on the spin mode, the bet and the
/// slot's counters.
class SymbolMapper {
 public:
  INJECT(SymbolMapper(const Source<BasicSlotsConfig>& config, const FreeSpinsModel& freeSpins,
                      const games::IBetModel& bets, const LatestSlotsSpinResultCache& results))
      : config_(config), freeSpins_(freeSpins), bets_(bets), results_(results) {}

  /// The mode "Init", for the first symbols of the reels.
  void InitMode();
  /// The mode of the next spin.
  void UpdateModes();

  std::string GetMappedSymbol(const std::string& symbolId) const;
  /// Whether `SetMappedSymbol` would change the view.
  bool IsMappedSymbol(const SlotSymbolView& view, const std::string& symbolId) const;
  /// False when the view shows the mapped symbol already.
  bool SetMappedSymbol(SlotSymbolView& view, const std::string& symbolId, bool copyTransform) const;

 private:
  void SetModes(std::string mode);
  bool Applies(const ModeMap& entry) const;

  const Source<BasicSlotsConfig>& config_;
  const FreeSpinsModel& freeSpins_;
  const games::IBetModel& bets_;
  const LatestSlotsSpinResultCache& results_;
  std::string lastMode_, fallbackMode_;  // entries of either mode apply
};

}  // namespace velkor::slots
