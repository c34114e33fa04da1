/*
 * Fills event parameters with application-wide values, and can leave out those that an event
 * doesn't read. A request by event name first settles which values are required, then runs just
 * the setters whose names are among them; a request without a name asks for everything. Other
 * possible handlers of the event make it fall back to the full set.
 */
#include "ui/elements/params/root_event_params_factory.h"

#include "framework/feature_registry.h"
#include "sequencer/lua/lua_scripts.h"
#include "sequencer/playback/event_sequence_executor.h"
#include "sequencer/playback/event_sequence_meta.h"
#include "sequencer/routing/event_action.h"
#include "ui/client_config_loader.h"

namespace velkor::ui {
namespace {

// Must outlive its callers, since `GetRequiredParams` hands out references to it.
const sequencer::EventSequenceMeta kEverything;

/// Whether scripts, or the sequences of further documents, may handle the event. Nothing tells what those read.
bool HasOtherHandlers(Uses<sequencer::EventSequenceLibraries*, sequencer::LuaScripts*> services,
                      std::string_view eventName) {
  if (const auto* scripts = services.TryGet<sequencer::LuaScripts>(); scripts && scripts->State()) return true;
  const auto* libraries = services.TryGet<sequencer::EventSequenceLibraries>();
  size_t count = 0;
  for (const auto source : EnumValues<sequencer::EventSequenceSource>()) {
    if (libraries) count += libraries->GetEvents(eventName, source).size();
  }
  // The counts of all sources are summed, so one sequence in each of two sources gives 2 and the
  // event gets every value. A single sequence still allows the reduced set.
  return count > 1;
}

}  // namespace

using sequencer::EventParams;

RootEventParamsFactory::RootEventParamsFactory(Dependencies services, FeatureRegistry& features,
                                               const ClientConfigLoader& configs,
                                               const sequencer::EventSequenceMetaModel& metas,
                                               const ISource<sequencer::EventAction>& action)
    : services_(services),
      providers_(features.Table<EventParamProviders>()),
      configs_(configs),
      metas_(metas),
      action_(action) {
  for (const auto& [name, set] : providers_.ofAllEvents) set.AddCheck(services.Container());
}

std::shared_ptr<EventParams> RootEventParamsFactory::CreateEventParams() { return Create(kEverything); }

std::shared_ptr<EventParams> RootEventParamsFactory::CreateEventParams(std::string_view eventName) {
  return Create(GetRequiredParams(eventName));
}

const sequencer::EventSequenceMeta& RootEventParamsFactory::GetRequiredParams(std::string_view eventName) const {
  const bool isOptimized = configs_.ClientMetaConfig().requiredParamOptimizationEnabled;
  if (!isOptimized || HasOtherHandlers(services_, eventName)) return kEverything;
  return metas_.GetEventSequenceMeta(action_.Get().actionId, eventName);
}

std::shared_ptr<EventParams> RootEventParamsFactory::Create(const sequencer::EventSequenceMeta& required) {
  auto params = std::make_shared<EventParams>();
  if (required.Reads("Origin")) params->origin = action_.Get().Origin().actionId;
  // Setters run in the order they were added, so of two that write the same field the later one
  // wins. With a reduced set a setter runs only if its registered name is one that the sequences
  // read, whatever it writes.
  for (const auto& [name, set] : providers_.ofAllEvents) {
    if (required.Reads(name)) set(services_.Container(), *params);
  }
  return params;
}

}  // namespace velkor::ui
