/*
 * Turns a feature's presentation into a list of events, then either runs the list or asks whether
 * it would finish at once. `Execute` and `IsInstant` each build a fresh list through `AddEvents`,
 * so an override must only describe events and not change state, or the two could disagree.
 */
#include "games/slots/features/event_list_feature.h"

#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/model/params/slots_common_event_params_factory.h"

namespace velkor::slots {

TaskHandle EventListFeature::Execute(std::string_view serverEventId, const FeatureEvents& events) {
  return ListEvents(serverEventId, events).Execute(tasks_);
}

bool EventListFeature::IsInstant(std::string_view serverEventId, const FeatureEvents& events) {
  return ListEvents(serverEventId, events).IsInstant();
}

EventListFeature::EventList EventListFeature::ListEvents(std::string_view serverEventId, const FeatureEvents& events) {
  EventList list(services_.Get<sequencer::IEventExecutor>());
  AddEvents(list, serverEventId, events);
  return list;
}

void EventListFeature::AddRound(EventList& list, const FeatureEvents& events, FeatureEventKey key,
                                std::vector<Params> group) const {
  // The lambda returns a copy and keeps its own group, so it gives the same result however often
  // it is called.
  AddRound(list, events, key, [group = std::move(group)] { return group; });
}

void EventListFeature::AddRound(EventList& list, const FeatureEvents& events, FeatureEventKey key,
                                std::function<std::vector<Params>()> makeGroup) const {
  list.Add(events.GetEvent(FeatureEventKey::Start), CreateRoundParams());
  // `makeGroup` is passed on uncalled, which leaves room for `Start` to take effect before the
  // parameters are made.
  list.AddGrouped(events.GetEvent(key), std::move(makeGroup));
  list.Add(events.GetEvent(FeatureEventKey::End), CreateRoundParams());
}

EventListFeature::Params EventListFeature::CreateRoundParams() const { return ParamsFactory().CreateEventParams(); }

const LatestSlotsSpin& EventListFeature::Spin() const { return services_.Get<LatestSpinSource>().Get(); }

SlotsCommonEventParamsFactory& EventListFeature::ParamsFactory() const {
  return services_.Get<SlotsCommonEventParamsFactory>();
}

}  // namespace velkor::slots
