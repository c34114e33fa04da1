#pragma once

#include "games/forward.h"
#include "games/slots/features/slots_moment.h"
#include "games/slots/model/config/features_config.h"

#include <string>
#include <string_view>
#include <vector>

/// The choreography of a slot whose document doesn't configure one.
namespace velkor::slots {

/// In running order. Throws `std::invalid_argument` for `Unknown`.
std::vector<std::string> GetDefaultFeatureDefinitionIds(SlotsMoment moment);
/// Throws a `ConfigException` for an id that isn't built in.
const SlotsFeatureDefinitionConfig& GetDefaultFeatureDefinition(std::string_view definitionId);
/// Whether there is a built-in one.
bool HasDefaultFeatureDefinition(std::string_view definitionId);
/// What the slot's steps of this feature raise, built-in and configured ones.
std::vector<std::string> EventsOfFeature(const SlotsFeaturesChoreographyConfig& choreography, SlotsFeatureType feature);
/// Those that the steps raise.
void AddDefaultFeatureEvents(sequencer::EventNames& events);

}  // namespace velkor::slots
