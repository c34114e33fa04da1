/*
 * Raises the sequence events of line and symbol wins, with parameters that say which symbol or
 * line is meant and where the cycle stands. Parameters are built only after `HasEvent` has
 * confirmed the event. Symbols go out singly through `OnSymbolWin` or as a group through
 * `OnSymbols`, which returns a handle to wait for. The line events differ only in their name and
 * counters and share `OnPayline`.
 */
#include "games/slots/wins/paylines_events_controller.h"

#include "games/slots/model/params/slots_common_event_params_factory.h"
#include "games/slots/model/playfield/tall_symbols_model.h"
#include "games/slots/model/playfield_model.h"
#include "games/slots/wins/paylines/i_payline_view.h"
#include "sequencer/playback/event_executor.h"
#include "sequencer/views/view_lookup.h"

namespace velkor::slots {

namespace {

void SetCounters(sequencer::EventParams& params, WinningCombinationCycle cycle) {
  params.paylineCycle = cycle.cycle;
  params.paylineIteration = cycle.iteration;
  params.paylineTotalIteration = cycle.totalIteration;
}

}  // namespace

PaylinesEventsController::PaylinesEventsController(SlotsCommonEventParamsFactory& params,
                                                   sequencer::IEventExecutor& events,
                                                   const sequencer::ViewLookup& views,
                                                   const TallSymbolsModel& tallSymbols, const PlayfieldModel& playfield)
    : params_(params), events_(events), views_(views), tallSymbols_(tallSymbols), playfield_(playfield) {}

void PaylinesEventsController::OnSymbolWin(SymbolWinEvent event, const Symbol& symbol, WinningCombinationCycle cycle,
                                           WinningType type) {
  if (events_.HasEvent(event.plain)) {
    auto params = params_.CreateSymbolEventParams(symbol, EnumName(event.plain));
    SetCounters(*params, cycle);
    params->isScatterPaySymbol = type == WinningType::Scatter;
    events_.DoEvent(event.plain, std::move(params));
  }
  // The symbol needs at least one position, and the first decides whether it belongs to a tall
  // symbol.
  const SymbolCoordinate cell = symbol.positions.front();
  // Comes in addition to the plain event, not instead of it, and carries neither the counters nor
  // the scatter flag. `HasEvent` is asked first, which spares the lookup in the playfield.
  if (events_.HasEvent(event.tall) && tallSymbols_.IsInTallSymbol(playfield_.GetFinalVisibleSymbolName(cell)))
    events_.DoEvent(event.tall, params_.CreateTallSymbolEventParams(cell, EnumName(event.tall)));
}

TaskHandle PaylinesEventsController::OnSymbols(BasicSlotsEvent event, const std::vector<Symbol>& symbols) {
  // The initial celebration awaits the result in any case and gets an empty handle here.
  if (!events_.HasEvent(event)) return {};
  std::vector<sequencer::IEventExecutor::Params> params;
  for (const Symbol& symbol : symbols) params.push_back(params_.CreateSymbolEventParams(symbol, EnumName(event)));
  // Passed on in one call, so that one handle stands for the whole group.
  return events_.DoEvents(event, std::move(params));
}

void PaylinesEventsController::OnPaylineWinCelebrationSingle(const IPaylineView& payline) {
  OnPayline(BasicSlotsEvent::PaylineWinCelebration, payline);
}

void PaylinesEventsController::OnHighlightPayline(const IPaylineView& payline, WinningCombinationCycle cycle) {
  OnPayline(BasicSlotsEvent::PaylineHighlight, payline, cycle);
}

void PaylinesEventsController::OnHidePayline(const IPaylineView& payline) {
  OnPayline(BasicSlotsEvent::PaylineHide, payline);
}

void PaylinesEventsController::OnPayline(BasicSlotsEvent event, const IPaylineView& payline,
                                         WinningCombinationCycle cycle) {
  const GameObject* object = payline.GetGameObject();
  // Without its object the line has no name that could serve as the target.
  if (!object || !events_.HasEvent(event)) return;
  auto params = params_.CreateEventParams(EnumName(event));
  params->target = views_.GetFullNameOfObject(*object);
  params->stringValue = payline.Id();
  SetCounters(*params, cycle);
  events_.DoEvent(event, std::move(params));
}

// The plain symbol events go before the tall ones, and the line events come last. `PaylineHide`
// isn't among them.
void PaylinesEventsController::FastForwardPaylineEvents() {
  constexpr SymbolWinEvent kSymbolEvents[] = {kSymbolFirstCelebrate, kSymbolWonStart, kSymbolHighlight, kSymbolWonEnd};
  for (const SymbolWinEvent& event : kSymbolEvents) events_.FastForwardEvent(event.plain);
  for (const SymbolWinEvent& event : kSymbolEvents) events_.FastForwardEvent(event.tall);
  events_.FastForwardEvent(BasicSlotsEvent::PaylineHighlight);
  events_.FastForwardEvent(BasicSlotsEvent::PaylineWinCelebration);
}

}  // namespace velkor::slots
