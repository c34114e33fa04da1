/*
 * Turns the counter changes of a spin into lists of sequencer events. Plain and batched changes
 * share AddChanges and differ in their source and in the batch id; the recover feature presents
 * the stored counter states without any change. The list goes from Start through each change and
 * its symbols to End, and closes with the states that result.
 */
#include "games/slots/features/counters/counter_features.h"

#include "games/core/spins/spin_event_data.h"
#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/model/latest_slots_spin_result_cache.h"
#include "games/slots/model/params/slots_common_event_params_factory.h"
#include "games/slots/model/view_interfaces.h"
#include "sequencer/params/event_params.h"

namespace velkor::slots {

using enum FeatureEventKey;

void CounterFeature::AddChanges(EventList& list, const FeatureEvents& events, const std::vector<Change>& changes,
                                const std::optional<std::string>& batchedEventId) const {
  // Start and End belong to no single change, so they pass null and leave the change's fields
  // unset.
  const auto createParams = [&](const Change* change) {
    Params params = ParamsFactory().CreateEventParams();
    params->counterEventType = EnumName(games::SpinEventType::VelkorCounter);
    params->batchedEventId = batchedEventId;
    if (!change) return params;
    params->counterEventId = change->eventId;
    params->counterDeltaId = change->id;
    params->counterDeltaValue = change->counterDeltaValue;
    return params;
  };

  list.Add(events.GetEvent(Start), createParams(nullptr));
  for (const Change& change : changes) {
    list.Add(events.GetEvent(ValueUpdate), createParams(&change));
    // A change without positions has no symbols to show and consists of its value update alone.
    if (!change.trigger || !change.trigger->positions) continue;
    const std::vector<std::string>& ids = change.trigger->velkorCounterIds;
    std::vector<Params> symbols;
    for (const std::vector<int>& cell : *change.trigger->positions) {
      // Positions and counter ids are matched by index. An entry is added before the cell is
      // checked, so a bad cell does not shift the rest: for cells [0,1], [5], [2,0] and ids a, b,
      // c, the third still gets c.
      const size_t index = symbols.size();
      sequencer::EventParams& params = *symbols.emplace_back(createParams(&change));
      // An incomplete cell keeps its event, with the change's data but no target, reel or row.
      if (cell.size() < 2) continue;
      params.target = services_.Get<ISlotSymbolLookup>().GetActiveSymbolFullName({cell[0], cell[1]});
      params.reelIndex = cell[0];
      params.rowIndex = cell[1];
      // There may be fewer ids than positions; the remaining symbols then go without one.
      if (index < ids.size()) params.velkorCounterId = ids[index];
    }
    list.AddGrouped(events.GetEvent(FeatureEventKey::Symbol), std::move(symbols));
  }
  list.Add(events.GetEvent(End), createParams(nullptr));
  list.AddGrouped(events.GetEvent(StateUpdate), CreateStateParams());
}

// One set of params for each counter. When the cache has no states the result is empty, and so is
// the group made from it.
std::vector<EventListFeature::Params> CounterFeature::CreateStateParams() const {
  const auto states = services_.Get<LatestSlotsSpinResultCache>().GetVelkorCounterStates();
  std::vector<Params> all;
  for (const auto& [id, value] : states.value_or(VelkorCounterStates())) {
    sequencer::EventParams& params = *all.emplace_back(ParamsFactory().CreateEventParams());
    params.counterId = id;
    params.counterValue = value;
  }
  return all;
}

bool VelkorCounterFeature::ShouldExecute(std::string_view) {
  return Spin().reelSpinEvents.ContainsEvent(games::SpinEventType::VelkorCounter);
}

void VelkorCounterFeature::AddEvents(EventList& list, std::string_view, const FeatureEvents& events) {
  // Each event gets a full list of its own, so two of them run from Start to StateUpdate twice,
  // one after the other.
  for (const auto* event : Spin().reelSpinEvents.GetAll<games::VelkorCounterEventData>()) {
    AddChanges(list, events, event->velkorCounterValues, std::nullopt);
  }
}

bool BatchedVelkorCounterFeature::ShouldExecute(std::string_view) {
  return services_.Get<LatestSlotsSpinResultCache>().HasBatchedVelkorCounterEvents();
}

void BatchedVelkorCounterFeature::AddEvents(EventList& list, std::string_view, const FeatureEvents& events) {
  for (const auto& batch : services_.Get<LatestSlotsSpinResultCache>().GetBatchedVelkorCounterEvents()) {
    // The batch id goes into the params of the changes, Start and End, but not into those of the
    // states.
    AddChanges(list, events, batch.velkorCounterValues, batch.batchedEventId);
  }
}

// Decided by the reply carrying counter states at all, whether or not the spin changed a counter.
bool VelkorCounterRecoverFeature::ShouldExecute(std::string_view) { return Spin().velkorCounterStates.has_value(); }

void VelkorCounterRecoverFeature::AddEvents(EventList& list, std::string_view, const FeatureEvents& events) {
  // Here the Symbol events stand for counters, with an id and a value each, and not for cells on
  // the reels.
  AddRound(list, events, FeatureEventKey::Symbol, CreateStateParams());
}

}  // namespace velkor::slots
