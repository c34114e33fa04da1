#include "games/slots/features/slots_choreographer.h"

#include "base/exceptions.h"
#include "games/slots/features/default_feature_definitions.h"
#include "games/slots/features/i_slots_feature.h"
#include "games/slots/model/config/basic_slots_config.h"

namespace velkor::slots {

struct SlotsChoreographer::Step {
  ISlotsFeature* feature;
  std::string serverEventId;
  FeatureEvents events;
};

SlotsChoreographer::SlotsChoreographer(CoroutineRunner& runner, Services& services,
                                       const Source<BasicSlotsConfig>& config)
    : services_(services), config_(config), tasks_(runner) {}

TaskHandle SlotsChoreographer::Execute(SlotsMoment moment) {
  if (moment == SlotsMoment::Unknown) throw std::invalid_argument("Cannot find slots choreography for Unknown type.");
  return tasks_.Start(CoExecute(GetDefinitionIds(moment)));
}

bool SlotsChoreographer::IsInstant(SlotsMoment moment) const {
  return std::ranges::all_of(GetDefinitionIds(moment), [this](const std::string& id) {
    const std::optional<Step> step = FindDueStep(id);
    return !step || step->feature->IsInstant(step->serverEventId, step->events);
  });
}

std::vector<std::string> SlotsChoreographer::GetDefinitionIds(SlotsMoment moment) const {
  const auto* configured = config_.Get().featuresChoreography.featureDefinitionIds.Find(EnumName(moment));
  return configured ? *configured : GetDefaultFeatureDefinitionIds(moment);
}

std::optional<SlotsChoreographer::Step> SlotsChoreographer::FindDueStep(const std::string& definitionId) const {
  const auto* configured = config_.Get().featuresChoreography.featureDefinitions.Find(definitionId);
  const SlotsFeatureDefinitionConfig& definition = configured ? *configured : GetDefaultFeatureDefinition(definitionId);
  if (definition.feature == SlotsFeatureType::Unknown) throw ConfigException("Could not create unknown SlotsFeature!");

  auto* feature = services_.TryGet<ISlotsFeature>(definition.feature);
  if (!feature || !feature->ShouldExecute(definition.serverEventId)) return std::nullopt;
  return Step{feature, definition.serverEventId, FeatureEvents(definition.feature, definition.eventSequenceIds)};
}

Task<> SlotsChoreographer::CoExecute(std::vector<std::string> definitionIds) {
  for (const std::string& id : definitionIds) {
    if (const std::optional<Step> step = FindDueStep(id))
      co_await step->feature->Execute(step->serverEventId, step->events);
  }
}

}  // namespace velkor::slots
