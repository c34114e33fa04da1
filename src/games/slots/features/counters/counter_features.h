#pragma once

#include "games/core/spins/spin_event_data.h"
#include "games/forward.h"
#include "games/slots/features/event_list_feature.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::slots {

/// Base of the features that present the counters that the server keeps for a slot.
class CounterFeature : public EventListFeature {
 public:
  using Dependencies = Uses<EventListFeature::Dependencies, ISlotSymbolLookup, LatestSlotsSpinResultCache>;

  explicit CounterFeature(Dependencies services) : EventListFeature(services), services_(services) {}

 protected:
  using Change = games::VelkorCounterEventData::SingleValue;

  /// `Start`; for each change `ValueUpdate`, and `Symbol` for the cells that caused it; `End`; `StateUpdate`.
  void AddChanges(EventList& list, const FeatureEvents& events, const std::vector<Change>& changes,
                  const std::optional<std::string>& batchedEventId) const;
  /// One for each counter, with its value at the chosen bet.
  std::vector<Params> CreateStateParams() const;

 private:
  Dependencies services_;
};

/// Every change, event by event.
class VelkorCounterFeature final : public CounterFeature {
 public:
  INJECT(VelkorCounterFeature(Dependencies services)) : CounterFeature(services) {}
  bool ShouldExecute(std::string_view serverEventId) override;

 private:
  void AddEvents(EventList& list, std::string_view serverEventId, const FeatureEvents& events) override;
};

/// The changes that the document's "BatchedVelkorCounterEvents" name, batch by batch.
class BatchedVelkorCounterFeature final : public CounterFeature {
 public:
  using Dependencies = Uses<CounterFeature::Dependencies, LatestSlotsSpinResultCache>;

  INJECT(BatchedVelkorCounterFeature(Dependencies services)) : CounterFeature(services), services_(services) {}
  bool ShouldExecute(std::string_view serverEventId) override;

 private:
  void AddEvents(EventList& list, std::string_view serverEventId, const FeatureEvents& events) override;

  Dependencies services_;
};

/// The values that the slot opens with: `Start`, `Symbol` for each counter, `End`.
class VelkorCounterRecoverFeature final : public CounterFeature {
 public:
  INJECT(VelkorCounterRecoverFeature(Dependencies services)) : CounterFeature(services) {}
  bool ShouldExecute(std::string_view serverEventId) override;

 private:
  void AddEvents(EventList& list, std::string_view serverEventId, const FeatureEvents& events) override;
};

}  // namespace velkor::slots
