#pragma once

#include "framework/source.h"
#include "games/forward.h"
#include "games/slots/features/event_list_feature.h"

#include <string_view>

namespace velkor::slots {

/// Raises `Start`, `Reel` for each nudged reel in the reels' "NudgeOrder", and `End`. "NudgeReel" moves them.
class NudgingReelsFeature final : public EventListFeature {
 public:
  using Dependencies = Uses<EventListFeature::Dependencies, Source<BasicSlotsConfig>>;

  INJECT(NudgingReelsFeature(Dependencies services)) : EventListFeature(services), services_(services) {}
  bool ShouldExecute(std::string_view serverEventId) override;

 private:
  void AddEvents(EventList& list, std::string_view serverEventId, const FeatureEvents& events) override;

  Dependencies services_;
};

}  // namespace velkor::slots
