/*
 * Resolves a moment to a list of definition ids, each id to a definition, and each definition to a
 * bound feature that says whether the latest spin calls for it. Due steps are then awaited in list
 * order. The same lookup answers whether a moment would take no time, and a separate check logs
 * spin events that no feature can present. Configured lists and definitions take precedence over
 * the defaults at every stage.
 */
#include "games/slots/features/slots_choreographer.h"

#include "base/containers/collections.h"
#include "base/exceptions.h"
#include "base/log/static_logger.h"
#include "games/core/spins/reel_spin_events.h"
#include "games/slots/features/default_feature_definitions.h"
#include "games/slots/features/i_slots_feature.h"
#include "games/slots/model/config/basic_slots_config.h"

namespace velkor::slots {

namespace {

using games::SpinEventType;

/// These aren't features of the choreography.
constexpr SpinEventType kPresentedElsewhere[] = {SpinEventType::BonusGame, SpinEventType::InstantBonusFreeSpin,
                                                 SpinEventType::ProgressiveWin, SpinEventType::Quest};

/// It has the event's name, with one exception.
std::optional<SlotsFeatureType> FindFeatureOf(SpinEventType event) {
  if (event == SpinEventType::ScatterTriggeredAllWinLinesMultiplier) return SlotsFeatureType::ScatterWinMultiplier;
  // Empty when no feature has that name, which CheckFeaturesOf reports.
  return ParseEnum<SlotsFeatureType>(EnumName(event));
}

}  // namespace

// A definition that is due, resolved for playing. The feature is borrowed from the container,
// while the id and events are the step's own.
struct SlotsChoreographer::Step {
  ISlotsFeature* feature;
  std::string serverEventId;
  FeatureEvents events;
};

SlotsChoreographer::SlotsChoreographer(CoroutineRunner& runner, Uses<> services, const Source<BasicSlotsConfig>& config)
    : services_(services), config_(config), tasks_(runner) {}

TaskHandle SlotsChoreographer::Execute(SlotsMoment moment) {
  // Thrown to the caller at once, before a task is started.
  if (moment == SlotsMoment::Unknown) throw std::invalid_argument("Cannot find slots choreography for Unknown type.");
  return tasks_.Start(CoExecute(GetDefinitionIds(moment)));
}

// Goes by the same lookup as CoExecute, so both agree on which steps count. Steps that aren't due
// don't matter, and a moment with no steps is instant.
bool SlotsChoreographer::IsInstant(SlotsMoment moment) const {
  return std::ranges::all_of(GetDefinitionIds(moment), [this](const std::string& id) {
    try {
      const std::optional<Step> step = FindDueStep(id);
      return !step || step->feature->IsInstant(step->serverEventId, step->events);
    } catch (const ConfigException&) {
      return true;  // it is left out
    }
  });
}

// A configured list replaces the default one as a whole, so an empty one turns off all features of
// the moment.
std::vector<std::string> SlotsChoreographer::GetDefinitionIds(SlotsMoment moment) const {
  const auto* configured = config_.Get().featuresChoreography.featureDefinitionIds.Find(EnumName(moment));
  return configured ? *configured : GetDefaultFeatureDefinitionIds(moment);
}

const SlotsFeatureDefinitionConfig& SlotsChoreographer::GetDefinition(const std::string& id) const {
  const auto* configured = config_.Get().featuresChoreography.featureDefinitions.Find(id);
  return configured ? *configured : GetDefaultFeatureDefinition(id);
}

/// Counters may be presented in batches alone. A step without a definition is left out.
bool SlotsChoreographer::HasStepFor(SlotsFeatureType feature) const {
  const auto& configured = config_.Get().featuresChoreography.featureDefinitions;
  const auto presents = [feature](SlotsFeatureType other) {
    return other == feature ||
           (feature == SlotsFeatureType::VelkorCounter && other == SlotsFeatureType::BatchedVelkorCounter);
  };
  // Unknown has no choreography and has to be the first value of the enum for subspan(1) to drop
  // it.
  return std::ranges::any_of(EnumValues<SlotsMoment>().subspan(1), [&](SlotsMoment moment) {
    return std::ranges::any_of(GetDefinitionIds(moment), [&](const std::string& id) {
      // The definition is fetched only once it is known to exist in the config or the defaults.
      return (configured.Contains(id) || HasDefaultFeatureDefinition(id)) && presents(GetDefinition(id).feature);
    });
  });
}

void SlotsChoreographer::CheckFeaturesOf(const games::ReelSpinEvents& events) const {
  for (const SpinEventType event : EnumValues<SpinEventType>()) {
    if (!events.ContainsEvent(event) || Contains(kPresentedElsewhere, event)) continue;
    // The checks follow the order in which a feature is built up: enum value, binding, step. Only
    // the first gap is named, as the later checks need the earlier pieces.
    const std::optional<SlotsFeatureType> feature = FindFeatureOf(event);
    std::string_view missing;
    if (!feature) {
      missing = "a value of SlotsFeatureType";
    } else if (!services_.Container().TryGet<ISlotsFeature>(*feature)) {
      missing = "a binding in features_bindings.cpp";
    } else if (!HasStepFor(*feature)) {
      missing = "a step in default_feature_definitions.cpp or the slot's FeaturesChoreography";
    }
    if (!missing.empty())
      QvLog::LogError("The spin event '{}' isn't presented: it lacks {}.", EnumName(event), missing);
  }
}

std::optional<SlotsChoreographer::Step> SlotsChoreographer::FindDueStep(const std::string& definitionId) const {
  const SlotsFeatureDefinitionConfig& definition = GetDefinition(definitionId);
  // The exception makes CoExecute log the step and IsInstant disregard it. A feature without a
  // binding is passed over quietly below, since CheckFeaturesOf logs that case when the spin has
  // its event.
  if (definition.feature == SlotsFeatureType::Unknown) throw ConfigException("Could not create unknown SlotsFeature!");

  auto* feature = services_.Container().TryGet<ISlotsFeature>(definition.feature);
  if (!feature || !feature->ShouldExecute(definition.serverEventId)) return std::nullopt;
  return Step{feature, definition.serverEventId, FeatureEvents(definition.feature, definition.eventSequenceIds)};
}

/// A step that can't be played as it is defined is left out.
Task<> SlotsChoreographer::CoExecute(std::vector<std::string> definitionIds) {
  for (const std::string& id : definitionIds) {
    // The try is inside the loop, so a bad definition costs one step and the following ones still
    // run. Other exceptions end the run. The step lives until its feature has finished, which
    // keeps the id and events passed to Execute valid.
    try {
      if (const std::optional<Step> step = FindDueStep(id))
        co_await step->feature->Execute(step->serverEventId, step->events);
    } catch (const ConfigException& error) {
      QvLog::LogError("The feature '{}' isn't presented: {}", id, error.what());
    }
  }
}

}  // namespace velkor::slots
