#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "framework/source.h"
#include "games/forward.h"
#include "games/slots/features/slots_moment.h"
#include "games/slots/model/config/features_config.h"

#include <optional>
#include <string>
#include <vector>

namespace velkor::slots {

/// Runs the features of a moment one after another, as the slot's document or else the defaults list them.
class SlotsChoreographer {
 public:
  INJECT(SlotsChoreographer(CoroutineRunner& runner, Uses<> services, const Source<BasicSlotsConfig>& config));

  /// A step that can't be played as the document defines it is logged and left out.
  TaskHandle Execute(SlotsMoment moment);
  bool IsInstant(SlotsMoment moment) const;
  /// Logs an error for each event that no feature will present. It names the piece that is missing.
  void CheckFeaturesOf(const games::ReelSpinEvents& events) const;

 private:
  struct Step;

  std::vector<std::string> GetDefinitionIds(SlotsMoment moment) const;
  const SlotsFeatureDefinitionConfig& GetDefinition(const std::string& id) const;
  bool HasStepFor(SlotsFeatureType feature) const;
  /// Empty when the latest reply doesn't call for it.
  std::optional<Step> FindDueStep(const std::string& definitionId) const;
  Task<> CoExecute(std::vector<std::string> definitionIds);

  Uses<> services_;
  const Source<BasicSlotsConfig>& config_;
  TaskScope tasks_;
};

}  // namespace velkor::slots
