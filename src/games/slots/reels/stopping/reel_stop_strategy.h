#pragma once

#include "base/async/task.h"
#include "engine/math.h"
#include "games/forward.h"

#include <memory>

namespace velkor::slots {

/// Settles a reel that has run onto its result and lies a little past its rest position.
class IReelStopStrategy {
 public:
  virtual ~IReelStopStrategy() = default;

  /// Moves the column by `targetDelta` in the end.
  virtual Task<> CoStop(Vector3 targetDelta) = 0;
};

/// The strategy that the reel's "ReelStop" names. Throws a `ConfigException` for an unknown one.
std::unique_ptr<IReelStopStrategy> GetReelStopStrategy(SlotSymbolViews& symbols, const CoroutineRunner& runner);

}  // namespace velkor::slots
