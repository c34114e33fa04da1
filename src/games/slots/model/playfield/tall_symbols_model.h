#pragma once

#include "base/reflect/inject.h"
#include "framework/source.h"
#include "games/forward.h"

#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::slots {

struct TallSymbolConfig;

struct FilledOutSymbols {
  std::vector<std::string> symbols;
  int topOffset = 0, bottomOffset = 0;  // how many were added at each end
};

struct TallSymbolInstance {
  const TallSymbolConfig* config = nullptr;
  int mainSymbolStripIndex = 0;  // outside the strip when the main part is cut off
};

/// Tall symbols cover several rows of a reel. Reels and strips hold the names of their parts, and may begin or end in
/// the middle of one.
class TallSymbolsModel {
 public:
  using Strip = std::span<const std::string>;

  INJECT(TallSymbolsModel(const Source<BasicSlotsConfig>& config)) : config_(config) {}

  bool HasTallSymbolsConfig() const;
  bool IsInTallSymbol(std::string_view symbolId) const { return Find(symbolId); }
  /// The tall symbol with this part. Throws `std::invalid_argument` when there is none.
  const TallSymbolConfig& GetTallSymbolConfig(std::string_view symbolId) const;
  /// Which part lies at that index. Where parts share a name, the neighbours decide; throws when they can't.
  static int GetIndexInTallSymbol(const TallSymbolConfig& tallSymbol, Strip strip, int stripIndex);
  std::vector<TallSymbolInstance> GetTallSymbols(Strip strip) const;

  /// Completes the tall symbols that are cut at the ends.
  FilledOutSymbols FillOutTallSymbols(std::vector<std::string> strip) const;
  /// Adds the filler symbol "Minor1" until so many have been added at each end.
  static FilledOutSymbols FillOutNonTallSymbols(FilledOutSymbols filled, int maxTop, int maxBottom);

  /// The first index from this one on, wrapping, at which so many symbols are all ordinary; else `startingIndex`.
  int AdvanceIndexUntilNoTallSymbols(Strip strip, int startingIndex, int symbolsCount) const;
  /// What a reel's first views show instead of a tall symbol whose top is cut off; empty when they stay as they are.
  std::vector<std::string> GetPartialSymbolReplacements(Strip shownSymbols) const;

 private:
  const TallSymbolConfig* Find(std::string_view symbolId) const;

  const Source<BasicSlotsConfig>& config_;
};

}  // namespace velkor::slots
