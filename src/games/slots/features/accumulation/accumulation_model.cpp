/*
 * Finds the collected symbols on the reels and presents them in one of two ways, chosen by whether
 * the slot shows a free spin meter. With a meter, a coroutine sends the symbols flying, raises one
 * event and then lets the meter count; without one, a sequence of events carries the amount. Both
 * ways run in the model's task scope, and an empty handle means there was nothing to present.
 */
#include "games/slots/features/accumulation/accumulation_model.h"

#include "games/core/spins/spin_event_data.h"
#include "games/slots/model/basic_slots_model.h"
#include "games/slots/model/config/basic_slots_config.h"
#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/model/params/slots_common_event_params_factory.h"
#include "games/slots/reels/slot_symbol_lookup.h"
#include "games/slots/sidebar/slot_sidebar.h"
#include "games/slots/sidebar/text_icon_accumulator.h"
#include "sequencer/params/event_params.h"
#include "sequencer/playback/runnable_event_sequence.h"
#include "ui/hud/effects_manager.h"

namespace velkor::slots {

using Params = sequencer::IEventExecutor::Params;

namespace {

// The pause between the end of the Legacy event and the meter's count.
constexpr double kDooberSeconds = 2;

// Writes into the object that the pointer refers to, so each call here is given newly created
// params.
Params WithAmount(Params params, int amount) {
  params->amount = amount;
  return params;
}

}  // namespace

TaskHandle AccumulationModel::DoAccumulationEvent(const FeatureEvents& events) {
  const LatestSlotsSpin& spin = services_.Get<LatestSpinSource>().Get();
  const auto& model = services_.Get<BasicSlotsModel>();
  const auto& event = spin.reelSpinEvents.Get<games::AccumulatorSpinEventData>();
  const std::vector<SymbolCoordinate> cells = model.FindSymbolsByGroup(event.trigger);
  // The symbols alone are not enough: a spin that reports no accumulator symbols is not presented
  // either.
  if (cells.empty() || spin.freeSpinAccumulatorSymbols == 0) return {};
  if (!model.ShouldShowFreeSpinAccumulator()) return RaiseEvents(cells, event.amount, events);
  return tasks_.Start(CoFillMeter(cells, event.amount, false, events));
}

TaskHandle AccumulationModel::DoMaxAccumulationEvent(const std::string& groupId, const FeatureEvents& events) {
  const auto& model = services_.Get<BasicSlotsModel>();
  const std::vector<SymbolCoordinate> cells = model.FindSymbolsByGroup(groupId);
  // Without a meter the events are raised even if no symbol is found, so Start and End still run
  // around an empty group. The amount is 0, as there are no icons to fill.
  if (!model.ShouldShowFreeSpinAccumulator()) return RaiseEvents(cells, 0, events);
  return cells.empty() ? TaskHandle() : tasks_.Start(CoFillMeter(cells, TextIconAccumulator::kIconCount, true, events));
}

TaskHandle AccumulationModel::RaiseEvents(const std::vector<SymbolCoordinate>& cells, int amount,
                                          const FeatureEvents& events) {
  auto& params = services_.Get<SlotsCommonEventParamsFactory>();
  const std::string &start = events.GetEvent(FeatureEventKey::Start),
                    &symbol = events.GetEvent(FeatureEventKey::Symbol);
  sequencer::RunnableEventSequence list(services_.Get<sequencer::IEventExecutor>());
  list.Add(start, WithAmount(params.CreateEventParams(start), amount));
  // The list may run after this method has returned, so the cells and the event id are captured by
  // copy. Only the factory, a service, is held by reference.
  list.AddGrouped(symbol, [&params, cells, symbol, amount] {
    std::vector<Params> symbols;
    for (const SymbolCoordinate cell : cells)
      symbols.push_back(WithAmount(params.CreateSymbolEventParams(cell, symbol), amount));
    return symbols;
  });
  list.Add(events.GetEvent(FeatureEventKey::End), WithAmount(params.CreateEventParams(), amount));
  return list.Execute(tasks_);
}

// Takes its arguments by value, because the coroutine goes on after its caller's have gone.
Task<> AccumulationModel::CoFillMeter(std::vector<SymbolCoordinate> cells, int amount, bool isComplete,
                                      FeatureEvents events) {
  const Ref<TextIconAccumulator> meter = services_.Get<SlotSidebar>().FreeSpinAccumulator();
  if (!meter) co_return;  // its art is missing
  std::vector<Ref<GameObject>> symbols;
  for (const SymbolCoordinate cell : cells)
    symbols.emplace_back(services_.Get<SlotSymbolLookup>().GetActiveSymbol(cell));
  // The effect starts before the event and is not awaited, so the two overlap.
  services_.Get<ui::EffectsManager>().CreateFreeSpinDooberEffect(
      meter->Object(), std::move(symbols), {}, *services_.Get<Source<BasicSlotsConfig>>().Get().freeSpinAccumulator);

  const Params params = WithAmount(services_.Get<SlotsCommonEventParamsFactory>().CreateEventParams(), amount);
  // Tells a full collection from an ordinary step, which the amount alone would not make explicit.
  params->isComplete = isComplete;
  co_await services_.Get<sequencer::IEventExecutor>().DoEvent(events.GetEvent(FeatureEventKey::Legacy), params);
  co_await Seconds(kDooberSeconds);
  // Checked again because the meter may have gone during the event or the pause.
  if (meter) co_await meter->Accumulate(amount);
}

}  // namespace velkor::slots
