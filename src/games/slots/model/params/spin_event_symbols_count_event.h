#pragma once

#include "games/core/spins/spin_event.h"
#include "games/forward.h"
#include "sequencer/params/param_values.h"

namespace velkor::slots {

/// The event parameter "SpinEventSymbolsCount": how many landed symbols the latest spin's features replace. A condition
/// names the `SpinEventType`s to add up.
class SpinEventSymbolsCountEvent final : public sequencer::IEventParamProperty {
 public:
  explicit SpinEventSymbolsCountEvent(const LatestSpinSource& latestSpin) : latestSpin_(latestSpin) {}

  int GetFeatureSymbolCount(games::SpinEventType type) const;
  bool Passes(const sequencer::Requirement& requirement,
              const sequencer::RequirementPassChecker& checker) const override;

 private:
  const LatestSpinSource& latestSpin_;
};

}  // namespace velkor::slots
