/*
 * Builds the events for single cells, groups of cells and tall symbols, mostly from one server
 * event of the latest reply. ShouldExecute checks that the matching data exists, and the methods
 * that build the events rely on that check, so it has to come first. The list-based features only
 * fill an EventList through AddEvents. TransformSymbolFeature instead runs its own coroutine and
 * plays its events directly through the executor.
 */
#include "games/slots/features/symbol_events/symbol_features.h"

#include "games/core/spins/spin_event_data.h"
#include "games/slots/features/symbol_events/symbol_interactions.h"
#include "games/slots/model/config/basic_slots_config.h"
#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/model/params/slots_common_event_params_factory.h"
#include "games/slots/model/playfield/tall_symbols_model.h"
#include "sequencer/params/event_params.h"

namespace velkor::slots {

using enum FeatureEventKey;
using games::SpinEventType;

void AllSymbolsFeature::AddEvents(EventList& list, std::string_view, const FeatureEvents& events) {
  // This runs four times a spin in every slot, so no parameters are made for an event that nothing plays.
  const auto& executor = services_.Get<sequencer::IEventExecutor>();
  const auto addSingle = [&](FeatureEventKey key) {
    if (executor.HasEvent(events.GetEvent(key))) list.Add(events.GetEvent(key), CreateRoundParams());
  };
  const std::string &symbolEvent = events.GetEvent(FeatureEventKey::Symbol), &tallEvent = events.GetEvent(TallSymbol);
  const bool hasSymbolEvent = executor.HasEvent(symbolEvent);
  // Tall symbols are read from the final playfield, so it must be valid. The cell events need only
  // the configured rows and go out without it.
  const bool hasTallEvent = executor.HasEvent(tallEvent) && Spin().finalPlayfield.IsValid();
  const std::vector<ReelConfig>& reels = services_.Get<Source<BasicSlotsConfig>>().Get().reels;

  addSingle(Start);
  for (int reel = 0; reel < std::ssize(reels); ++reel) {
    if (hasSymbolEvent) {
      std::vector<Params> cells;
      // The rows come from the configuration: a reel with 3 rows gives the cells 0, 1 and 2.
      for (int row = 0; row < reels[reel].rows; ++row)
        cells.push_back(ParamsFactory().CreateSymbolEventParams(SymbolCoordinate{reel, row}, symbolEvent));
      // Each reel forms a group of its own, followed by the group of its tall symbols.
      list.AddGrouped(symbolEvent, std::move(cells));
    }
    if (hasTallEvent) {
      std::vector<Params> talls;
      for (const TallSymbolInstance& tall :
           services_.Get<TallSymbolsModel>().GetTallSymbols(Spin().finalPlayfield.GetVisibleReel(reel)))
        talls.push_back(ParamsFactory().CreateTallSymbolEventParams({reel, tall.mainSymbolStripIndex}, tallEvent));
      list.AddGrouped(tallEvent, std::move(talls));
    }
  }
  addSingle(End);
}

bool ConnectSymbolsFeature::ShouldExecute(std::string_view serverEventId) {
  return Spin().reelSpinEvents.ContainsEvent(SpinEventType::ConnectSymbol, serverEventId);
}

// Every group of the reply becomes one grouped entry between Start and End, in the order of the
// reply.
void ConnectSymbolsFeature::AddEvents(EventList& list, std::string_view serverEventId, const FeatureEvents& events) {
  list.Add(events.GetEvent(Start), CreateRoundParams());
  for (const auto& group :
       Spin().reelSpinEvents.Get<games::ConnectSymbolsEventData>(serverEventId).connectSymbolSubstitutions) {
    std::vector<Params> cells;
    for (const games::SymbolEvent& symbol : group) {
      sequencer::EventParams& params = *cells.emplace_back(ParamsFactory().CreateSymbolEventParams(symbol.pos));
      params.trigger = symbol.key;
      // The size of the whole group, so its first cell already carries the final count.
      params.connectCount = static_cast<int>(group.size());
      // The cell has been added already, so a size of 1 means the first of its group. With the
      // keys "Trigger", another and "Trigger", the first cell is the primary trigger and the third
      // a secondary one. A "Trigger" that isn't first is always secondary.
      if (symbol.key == "Trigger") (cells.size() == 1 ? params.isPrimaryTrigger : params.isSecondaryTrigger) = true;
    }
    list.AddGrouped(events.GetEvent(FeatureEventKey::Symbol), std::move(cells));
  }
  list.Add(events.GetEvent(End), CreateRoundParams());
}

bool RandomSymbolFeature::ShouldExecute(std::string_view serverEventId) {
  return Spin().reelSpinEvents.ContainsEvent(SpinEventType::RandomSymbol, serverEventId);
}

void RandomSymbolFeature::AddEvents(EventList& list, std::string_view serverEventId, const FeatureEvents& events) {
  const auto& event = Spin().reelSpinEvents.Get<games::RandomSymbolSubstitutionSpinEventData>(serverEventId);
  // The lambda holds its own copies of the event and the name, so it doesn't depend on the
  // references of this call. The feature itself must still exist when it runs.
  AddRound(list, events, FeatureEventKey::Symbol, [this, event, name = events.GetEvent(FeatureEventKey::Symbol)] {
    return services_.Get<SymbolInteractionEventParamsFactory>().GetSymbolEventParams(event.trigger, name,
                                                                                     event.randomSymbolEvents);
  });
}

bool AllSymbolsInteractionFeature::ShouldExecute(std::string_view serverEventId) {
  return Spin().reelSpinEvents.ContainsEvent(SpinEventType::OverlayingReel, serverEventId);
}

void AllSymbolsInteractionFeature::AddEvents(EventList& list, std::string_view serverEventId,
                                             const FeatureEvents& events) {
  const auto& event = Spin().reelSpinEvents.Get<games::SymbolInteractionSpinEventData>(serverEventId);
  // The braces wrap the flat list of symbols as a single group, so the factory relates them all to
  // one another. As above, the event is captured by copy.
  AddRound(list, events, FeatureEventKey::Symbol, [this, event, name = events.GetEvent(FeatureEventKey::Symbol)] {
    return services_.Get<SymbolInteractionEventParamsFactory>().GetSymbolEventParams(event.trigger, name,
                                                                                     {event.symbolEvents});
  });
}

// The id plays no part; the model alone says whether the spin has such an event.
bool ScatterWinMultiplierFeature::ShouldExecute(std::string_view) {
  return services_.Get<ScatterWinMultiplierModel>().GetSpinEvent();
}

// Dereferences the spin event without a check, so it may be called only after ShouldExecute has
// returned true. AddEvents has the same precondition.
EventListFeature::Params ScatterWinMultiplierFeature::CreateRoundParams() const {
  Params params = ParamsFactory().CreateEventParams();
  params->multiplier =
      ScatterWinMultiplierModel::GetMultiplier(*services_.Get<ScatterWinMultiplierModel>().GetSpinEvent());
  return params;
}

void ScatterWinMultiplierFeature::AddEvents(EventList& list, std::string_view, const FeatureEvents& events) {
  const auto& event = *services_.Get<ScatterWinMultiplierModel>().GetSpinEvent();
  AddRound(list, events, FeatureEventKey::Symbol, [this, cells = event.triggerLocations] {
    std::vector<Params> scatters;
    for (const SymbolCoordinate cell : cells) {
      sequencer::EventParams& params = *scatters.emplace_back(ParamsFactory().CreateSymbolEventParams(cell));
      // Each cell reports its own scatter's multiplier, while the round's parameters take theirs
      // from the event as a whole.
      params.multiplier = params.scatterMultiplier;
    }
    return scatters;
  });
}

bool TransformSymbolFeature::ShouldExecute(std::string_view serverEventId) {
  return services_.Get<LatestSpinSource>().Events().ContainsEvent(SpinEventType::TransformSymbol, serverEventId);
}

TaskHandle TransformSymbolFeature::Execute(std::string_view serverEventId, const FeatureEvents& events) {
  // The coroutine outlives this call, so the id is copied into a string; a view could point to
  // text that is gone by the time it resumes. The task scope holds the running task.
  return tasks_.Start(CoExecute(std::string(serverEventId), events));
}

Task<> TransformSymbolFeature::CoExecute(std::string serverEventId, FeatureEvents events) {
  auto& executor = services_.Get<sequencer::IEventExecutor>();
  auto& common = services_.Get<SlotsCommonEventParamsFactory>();
  // Copied rather than referenced, because it is used after the wait for Start, when the latest
  // reply may be another one.
  const auto event = services_.Get<LatestSpinSource>().Events().Get<games::TransfromSymbolEventData>(serverEventId);
  co_await executor.DoEvent(events.GetEvent(Start), common.CreateEventParams());

  std::vector<sequencer::IEventExecutor::Params> symbols;
  // Taken by value because the key is rewritten for the event, which leaves the server's data as
  // it was.
  for (games::SymbolEvent symbol : event.transformSymbolEvents) {
    if (!symbol.orig) continue;
    // The original symbol's number serves as the key: 7 becomes "7". Entries without an original
    // are skipped, as they have no such key.
    symbol.key = std::to_string(*symbol.orig);
    symbols.push_back(services_.Get<SymbolInteractionEventParamsFactory>().CreateEventParams({event.trigger, symbol}));
  }
  // If no entry is left, the Symbol event is passed over, but End still follows Start.
  if (!symbols.empty()) executor.DoEvents(events.GetEvent(FeatureEventKey::Symbol), std::move(symbols));
  co_await executor.DoEvent(events.GetEvent(End), common.CreateEventParams());
}

}  // namespace velkor::slots
