#pragma once

#include "base/reflect/inject.h"
#include "framework/source.h"
#include "games/forward.h"
#include "sequencer/params/param_values.h"

#include <memory>
#include <vector>

namespace velkor::slots {

/// How many symbols of each group the latest result has on each reel and row, as event parameters. "Overlaid" counts
/// are those of the landing playfield, the others those of the final one. A slot that was never played counts zeros.
class SymbolGroupCountEvents {
 public:
  using Counts = std::vector<sequencer::SymbolGroupCountEvent>;  // one for each configured group
  using Indices = std::shared_ptr<const sequencer::SymbolGroupIndexEvents>;

  INJECT(SymbolGroupCountEvents(const Source<BasicSlotsConfig>& config, const LatestSpinSource& latestSpin))
      : config_(config), latestSpin_(latestSpin) {}

  void UpdateSymbolCounts();

  // These throw `std::invalid_argument` for an unknown reel. "Previous" sums the reels to its left.
  const Counts& GetPreviousReelGroupCountEvents(int reelIndex) const;
  const Counts& GetCurrentReelGroupCountEvents(int reelIndex) const;
  const Counts& GetPreviousOverlaidReelGroupCountEvents(int reelIndex) const;
  const Counts& GetCurrentOverlaidReelGroupCountEvents(int reelIndex) const;
  /// For each group, the position among its symbols, counted reel by reel from the top left, of the last one at or
  /// above the cell on this reel; -1 when there is none.
  Indices GetCurrentReelGroupIndexEvents(int reelIndex, int rowIndex) const;

  // Empty for an unknown row.
  const Counts& GetCurrentRowGroupCountEvents(int rowIndex) const;
  const Counts& GetCurrentOverlaidRowCountEvents(int rowIndex) const;

 private:
  struct Tables {
    std::vector<Counts> previousReel, currentReel, currentRow;
  };

  Tables Count(const SlotsPlayfield& playfield) const;
  void UpdateIndices(const SlotsPlayfield& playfield);

  const Source<BasicSlotsConfig>& config_;
  const LatestSpinSource& latestSpin_;
  Tables final_, landing_;
  std::vector<std::vector<Indices>> indices_;  // by reel and row
};

}  // namespace velkor::slots
