/*
 * Connects spin events and a sequencer action to AccumulationModel, which does the presenting.
 * Both features first look in the latest spin for an event of their type with the given server id
 * and then pass their configured events on; the action reaches the same maximum path without a
 * spin event.
 */
#include "games/slots/features/accumulation/accumulation_features.h"

#include "games/slots/features/accumulation/accumulation_model.h"
#include "games/slots/features/default_feature_definitions.h"
#include "games/slots/model/latest_slots_spin.h"
#include "sequencer/playback/action_map.h"

namespace velkor::slots {

namespace {

struct AccumulateMaxParams {
  std::string type;  // the symbol group
};
void Describe(Fields& f, AccumulateMaxParams& p) { f("Type", p.type); }

TaskHandle AccumulateMax(AccumulationModel& model, AccumulateMaxParams p) {
  // An action brings no feature events of its own, so they are taken from the default definition
  // with this name.
  const SlotsFeatureDefinitionConfig& definition = GetDefaultFeatureDefinition("AccumulateMax");
  return model.DoMaxAccumulationEvent(p.type, {definition.feature, definition.eventSequenceIds});
}

}  // namespace

bool AccumulatorFeature::ShouldExecute(std::string_view serverEventId) {
  return latestSpin_.Events().ContainsEvent(games::SpinEventType::Accumulator, serverEventId);
}

TaskHandle AccumulatorFeature::Execute(std::string_view, const FeatureEvents& events) {
  return model_.DoAccumulationEvent(events);
}

bool AccumulateMaxFeature::ShouldExecute(std::string_view serverEventId) {
  return latestSpin_.Events().ContainsEvent(games::SpinEventType::InstantBonusFreeSpin, serverEventId);
}

TaskHandle AccumulateMaxFeature::Execute(std::string_view, const FeatureEvents& events) {
  // The group is fixed here, whereas the ordinary accumulator takes it from the event's trigger.
  return model_.DoMaxAccumulationEvent("FreeSpinBonusAccumulate", events);
}

void AddAccumulationActions(sequencer::EventSequencerActionMap& actions) {
  actions.AddCoroutine("AccumulateMax", &AccumulateMax);
}

}  // namespace velkor::slots
