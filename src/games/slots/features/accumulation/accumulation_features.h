/*
 * Declares the two features that start the collecting of free spin symbols, and the hook that
 * registers the matching sequencer action. The second feature derives from the first to share its
 * references and its non-instant answer, and replaces both the test and the execution.
 */
#pragma once

#include "base/reflect/inject.h"
#include "games/forward.h"
#include "games/slots/features/i_slots_feature.h"

#include <string_view>

namespace velkor::slots {

class AccumulationModel;

/// A spin has collected symbols towards free spins.
class AccumulatorFeature : public ISlotsFeature {
 public:
  INJECT(AccumulatorFeature(AccumulationModel& model, const LatestSpinSource& latestSpin))
      : model_(model), latestSpin_(latestSpin) {}

  bool ShouldExecute(std::string_view serverEventId) override;
  TaskHandle Execute(std::string_view serverEventId, const FeatureEvents& events) override;
  // Holds for the derived feature as well, which does not override it.
  bool IsInstant(std::string_view, const FeatureEvents&) override { return false; }

 protected:
  // References only: the model and the spin source must outlive the feature.
  AccumulationModel& model_;
  const LatestSpinSource& latestSpin_;
};

/// A spin has won free spins outright; the group "FreeSpinBonusAccumulate" fills the collection.
class AccumulateMaxFeature final : public AccumulatorFeature {
 public:
  INJECT(AccumulateMaxFeature(AccumulationModel& model, const LatestSpinSource& latestSpin))
      : AccumulatorFeature(model, latestSpin) {}

  bool ShouldExecute(std::string_view serverEventId) override;
  TaskHandle Execute(std::string_view serverEventId, const FeatureEvents& events) override;
};

/// "AccumulateMax".
void AddAccumulationActions(sequencer::EventSequencerActionMap& actions);

}  // namespace velkor::slots
