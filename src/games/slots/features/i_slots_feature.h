#pragma once

#include "base/async/started_task.h"
#include "games/slots/model/config/features_config.h"

#include <string>
#include <string_view>
#include <utility>

namespace velkor::slots {

/// The events that one step of the choreography raises, by their role. A copy, so a feature's task can keep it.
class FeatureEvents {
 public:
  using Events = OrderedMap<FeatureEventKey, std::string>;
  FeatureEvents(SlotsFeatureType feature, Events events) : feature_(feature), events_(std::move(events)) {}

  /// Throws a `ConfigException` when the definition lacks it.
  const std::string& GetEvent(FeatureEventKey key) const;

 private:
  SlotsFeatureType feature_;
  Events events_;
};

/// Presents one kind of feature of the latest reply by raising events. A binding module registers it under its type:
///
///   Bind<ISlotsFeature>().To<NudgingReelsFeature>().ToName(SlotsFeatureType::NudgingReel);
///
/// One object serves all definitions of that type, so it keeps no state between calls. `serverEventId` selects one of
/// the reply's events; when it is empty, any of the feature's kind will do.
class ISlotsFeature {
 public:
  virtual ~ISlotsFeature() = default;

  virtual bool ShouldExecute(std::string_view serverEventId) = 0;
  /// An empty handle when there is nothing to wait for.
  virtual TaskHandle Execute(std::string_view serverEventId, const FeatureEvents& events) = 0;
  /// Whether `Execute` would be done at once.
  virtual bool IsInstant(std::string_view /*serverEventId*/, const FeatureEvents&) { return true; }
};

}  // namespace velkor::slots
