/*
 * Translates the expanding symbols event of the latest spin into an event list: one opening event,
 * one grouped entry for each substitution group in the server's order, and one closing event. The
 * opening and closing events are added even if there are no groups.
 */
#include "games/slots/features/reel_changes/expanding_symbols_feature.h"

#include "games/core/spins/spin_event_data.h"
#include "games/slots/features/symbol_events/symbol_interactions.h"
#include "games/slots/model/config/basic_slots_config.h"
#include "games/slots/model/latest_slots_spin.h"

namespace velkor::slots {

bool ExpandingSymbolsFeature::ShouldExecute(std::string_view serverEventId) {
  return Spin().reelSpinEvents.ContainsEvent(games::SpinEventType::ExpandingSymbol, serverEventId);
}

void ExpandingSymbolsFeature::AddEvents(EventList& list, std::string_view serverEventId, const FeatureEvents& events) {
  const auto& event = Spin().reelSpinEvents.Get<games::ExpandingSymbolsEventData>(serverEventId);
  list.Add(events.GetEvent(FeatureEventKey::Start), CreateRoundParams());
  for (const std::vector<games::SymbolEvent>& group : event.expandingSymbolSubstitutions) {
    // A symbol that the group before has put there may expand, too.
    list.AddGrouped(events.GetEvent(FeatureEventKey::Symbol), [this, trigger = event.trigger, group] {
      // The interactions are worked out in a callback and not up front, since they can depend on
      // what the previous group left on the reels. Trigger and group are captured by value, so the
      // callback doesn't rely on the loop variable or the event reference.
      const auto& configured = services_.Get<Source<BasicSlotsConfig>>().Get().symbolInteractions;
      std::vector<Params> symbols;
      for (const SymbolInteraction& interaction : GetInteractions(configured, trigger, group))
        symbols.push_back(services_.Get<SymbolInteractionEventParamsFactory>().CreateEventParams(interaction));
      return symbols;
    });
  }
  list.Add(events.GetEvent(FeatureEventKey::End), CreateRoundParams());
}

}  // namespace velkor::slots
