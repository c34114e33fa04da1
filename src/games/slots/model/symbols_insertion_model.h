#pragma once

#include "base/reflect/inject.h"
#include "framework/source.h"
#include "games/forward.h"

#include <span>
#include <string>

namespace velkor::slots {

/// Adds the configured symbols where a reel's result meets the strip that spins above or below it.
class SymbolsInsertionModel {
 public:
  INJECT(SymbolsInsertionModel(const Source<BasicSlotsConfig>& config, LatestSpinSource& latestSpin))
      : config_(config), latestSpin_(latestSpin) {}

  bool HasSymbolsInsertionConfig() const;
  /// Compares with the landing playfield's reel and inserts into both playfields of the latest spin. True when it did.
  bool DoSymbolsInsertion(int reelIndex, std::span<const std::string> fakeReelStrip, bool isUpperGap);

 private:
  const Source<BasicSlotsConfig>& config_;
  LatestSpinSource& latestSpin_;
};

}  // namespace velkor::slots
