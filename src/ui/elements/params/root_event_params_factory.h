#pragma once

#include "base/reflect/service_function.h"
#include "framework/source.h"
#include "sequencer/params/event_params_factory.h"
#include "ui/forward.h"

#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::ui {

/// The values that features add to the events of others. A table of `FeatureRegistry`:
///
///   features.Table<ui::EventParamProviders>().AddToAllEvents("IsAutoPlay", [](Uses<Clock> services, EventParams& p) {
///     p.hour = services.Get<Clock>().Hour();
///   });
struct EventParamProviders {
  using Setter = ServiceFunction<void(sequencer::EventParams& params)>;

  /// `name` is the parameter that the setter fills.
  void AddToAllEvents(std::string name, Setter set) { ofAllEvents.emplace_back(std::move(name), set); }
  void AddToElementEvents(Setter set) { ofElementEvents.push_back(set); }

  std::vector<std::pair<std::string, Setter>> ofAllEvents;
  std::vector<Setter> ofElementEvents;
};

/// Makes parameters with the values that hold for the whole application. The factories of features start from these.
class RootEventParamsFactory final : public sequencer::ICommonEventParamsFactory {
 public:
  using Dependencies = Uses<sequencer::EventSequenceLibraries*, sequencer::LuaScripts*>;

  INJECT(RootEventParamsFactory(Dependencies services, FeatureRegistry& features, const ClientConfigLoader& configs,
                                const sequencer::EventSequenceMetaModel& metas,
                                const ISource<sequencer::EventAction>& action));

  std::shared_ptr<sequencer::EventParams> CreateEventParams() override;
  /// With "RequiredParamOptimizationEnabled", only the values that the event's sequences read.
  std::shared_ptr<sequencer::EventParams> CreateEventParams(std::string_view eventName) override;
  /// What the event's sequences read, for factories with costly values; everything, unless the optimisation is on.
  const sequencer::EventSequenceMeta& GetRequiredParams(std::string_view eventName) const;

 private:
  std::shared_ptr<sequencer::EventParams> Create(const sequencer::EventSequenceMeta& required);

  Dependencies services_;
  const EventParamProviders& providers_;
  const ClientConfigLoader& configs_;
  const sequencer::EventSequenceMetaModel& metas_;
  const ISource<sequencer::EventAction>& action_;
};

}  // namespace velkor::ui
