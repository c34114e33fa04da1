#include "ui/elements/params/root_event_params_factory.h"

#include "framework/feature_registry.h"
#include "sequencer/playback/event_sequence_meta.h"
#include "sequencer/routing/event_action.h"
#include "ui/client_config_loader.h"

namespace velkor::ui {
namespace {

const sequencer::EventSequenceMeta kEverything;

}  // namespace

using sequencer::EventParams;

RootEventParamsFactory::RootEventParamsFactory(Services& services, FeatureRegistry& features,
                                               const ClientConfigLoader& configs,
                                               const sequencer::EventSequenceMetaModel& metas,
                                               const ISource<sequencer::EventAction>& action)
    : services_(services),
      providers_(features.Table<EventParamProviders>()),
      configs_(configs),
      metas_(metas),
      action_(action) {}

std::shared_ptr<EventParams> RootEventParamsFactory::CreateEventParams() { return Create(kEverything); }

std::shared_ptr<EventParams> RootEventParamsFactory::CreateEventParams(std::string_view eventName) {
  return Create(GetRequiredParams(eventName));
}

const sequencer::EventSequenceMeta& RootEventParamsFactory::GetRequiredParams(std::string_view eventName) const {
  if (!configs_.ClientMetaConfig().requiredParamOptimizationEnabled) return kEverything;
  return metas_.GetEventSequenceMeta(action_.Get().actionId, eventName);
}

std::shared_ptr<EventParams> RootEventParamsFactory::Create(const sequencer::EventSequenceMeta& required) {
  auto params = std::make_shared<EventParams>();
  if (required.Reads("Origin")) params->origin = action_.Get().Origin().actionId;
  for (const auto& [name, set] : providers_.ofAllEvents) {
    if (required.Reads(name)) set(services_, *params);
  }
  return params;
}

}  // namespace velkor::ui
