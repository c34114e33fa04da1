#pragma once

#include "games/forward.h"

#include <map>
#include <string>

namespace velkor::slots {

/// From the arrival of a reply that transforms symbols to the end of its spin, the strips show them transformed.
class PreTransformSymbolModel {
 public:
  /// Adds the reply's substitutions to those of the spin's earlier replies.
  void UpdateReelStripTransform(const LatestSlotsSpin& spin);
  /// The spin has finished.
  void ClearReelStripTransformCaches() { reelStripTransforms_.clear(); }

  bool ShouldPreTransformSymbol() const { return !reelStripTransforms_.empty(); }
  /// The symbol itself when it has no substitute.
  std::string GetPreTransformSymbol(const std::string& currentSymbol) const;

 private:
  std::map<std::string, std::string> reelStripTransforms_;
};

}  // namespace velkor::slots
