/*
 * Turns sticky symbols into the events that sequences play. The base class does the work in
 * AddEvents: it takes the symbols from GetSymbols, makes parameters for each with
 * CreateSymbolParams, and passes them on as one round. Derived features decide when to run and may
 * override those two methods to narrow the symbols or add to their parameters.
 */
#include "games/slots/features/sticky/sticky_symbol_features.h"

#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/model/params/slots_common_event_params_factory.h"
#include "games/slots/reels/slot_symbol_lookup.h"
#include "sequencer/params/event_params.h"

namespace velkor::slots {

void StickySymbolEventsFeature::AddEvents(EventList& list, std::string_view, const FeatureEvents& events) {
  std::vector<Params> symbols;
  for (const StickySubSymbol& sticky : GetSymbols()) symbols.push_back(CreateSymbolParams(sticky));
  AddRound(list, events, FeatureEventKey::Symbol, std::move(symbols));
}

EventListFeature::Params StickySymbolEventsFeature::CreateRoundParams() const {
  return WithCounts(ParamsFactory().CreateEventParams());
}

EventListFeature::Params StickySymbolEventsFeature::CreateSymbolParams(const StickySubSymbol& sticky) const {
  const auto& symbols = services_.Get<SlotSymbolLookup>();
  Params params = WithCounts(ParamsFactory().CreateSymbolEventParams(sticky.coordinate));
  params->target = symbols.GetCurrentSymbolFullName(sticky.coordinate);
  params->stickyTarget = symbols.GetActiveSymbolFullName(sticky.coordinate);
  params->totalSpins = sticky.totalSpins;
  params->remainingSpins = sticky.remainingSpins;
  return params;
}

// The counts cover the whole model, not just the symbols of this feature's round. With 2, 0 and 0
// spins remaining, the count is 3 and the remove count is 2.
EventListFeature::Params StickySymbolEventsFeature::WithCounts(Params params) const {
  const StickySubSymbolsModel::List all = Model().GetStickySymbols();
  params->stickySymbolCount = static_cast<int>(all.size());
  params->stickySymbolRemoveCount = static_cast<int>(std::ranges::count(all, 0, &StickySubSymbol::remainingSpins));
  return params;
}

bool StickySymbolFeature::ShouldExecute(std::string_view serverEventId) {
  return Spin().reelSpinEvents.ContainsEvent(games::SpinEventType::StickySymbol, serverEventId);
}

// The id only decides whether the feature runs. GetSymbols then takes the cells of every
// "StickySymbolUpdate" event in the reply.
bool StickySymbolUpdateFeature::ShouldExecute(std::string_view serverEventId) {
  return Spin().reelSpinEvents.ContainsEvent(games::SpinEventType::StickySymbolUpdate, serverEventId);
}

StickySubSymbolsModel::List EarlySymbolTransformFeature::GetSymbols() const {
  StickySubSymbolsModel::List all = Model().GetStickySymbols();
  std::erase_if(all, [](const StickySubSymbol& sticky) { return !sticky.nextSpinTransformTo; });
  return all;
}

EventListFeature::Params EarlySymbolTransformFeature::CreateSymbolParams(const StickySubSymbol& sticky) const {
  Params params = StickySymbolEventsFeature::CreateSymbolParams(sticky);
  // GetSymbols has dropped the entries without a next symbol, so there is a name to set here.
  params->symbol = sticky.nextSpinTransformTo;
  return params;
}

}  // namespace velkor::slots
