#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "games/forward.h"
#include "games/slots/features/i_slots_feature.h"
#include "sequencer/playback/runnable_event_sequence.h"

#include <functional>
#include <string_view>
#include <vector>

namespace velkor::slots {

/// Base of the features whose whole presentation can be listed from the latest reply before its first event is raised.
class EventListFeature : public ISlotsFeature {
 public:
  using Dependencies =
      Uses<CoroutineRunner, sequencer::IEventExecutor, LatestSpinSource, SlotsCommonEventParamsFactory>;

  explicit EventListFeature(Dependencies services) : services_(services), tasks_(services.Get<CoroutineRunner>()) {}

  TaskHandle Execute(std::string_view serverEventId, const FeatureEvents& events) override;
  bool IsInstant(std::string_view serverEventId, const FeatureEvents& events) override;

 protected:
  using Params = sequencer::IEventExecutor::Params;
  using EventList = sequencer::RunnableEventSequence;

  virtual void AddEvents(EventList& list, std::string_view serverEventId, const FeatureEvents& events) = 0;

  /// `Start`, the group under `key`, and `End`.
  void AddRound(EventList& list, const FeatureEvents& events, FeatureEventKey key, std::vector<Params> group) const;
  /// The same with parameters that depend on what `Start` changes.
  void AddRound(EventList& list, const FeatureEvents& events, FeatureEventKey key,
                std::function<std::vector<Params>()> makeGroup) const;
  /// For a round's `Start` and `End`.
  virtual Params CreateRoundParams() const;

  const LatestSlotsSpin& Spin() const;
  SlotsCommonEventParamsFactory& ParamsFactory() const;

  Dependencies services_;

 private:
  EventList ListEvents(std::string_view serverEventId, const FeatureEvents& events);

  TaskScope tasks_;
};

}  // namespace velkor::slots
