#pragma once

#include "framework/source.h"
#include "games/forward.h"
#include "games/slots/features/event_list_feature.h"

#include <string_view>

namespace velkor::slots {

/// Raises `Start`, `Symbol` for the interactions of each group of expanding symbols, group by group, and `End`.
class ExpandingSymbolsFeature final : public EventListFeature {
 public:
  using Dependencies =
      Uses<EventListFeature::Dependencies, Source<BasicSlotsConfig>, SymbolInteractionEventParamsFactory>;

  INJECT(ExpandingSymbolsFeature(Dependencies services)) : EventListFeature(services), services_(services) {}
  bool ShouldExecute(std::string_view serverEventId) override;

 private:
  void AddEvents(EventList& list, std::string_view serverEventId, const FeatureEvents& events) override;

  Dependencies services_;
};

}  // namespace velkor::slots
