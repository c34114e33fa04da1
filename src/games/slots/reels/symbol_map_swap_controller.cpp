/*
 * Runs a strip change as a fixed sequence: a started event, the choice of new strips, an animation
 * per reel, a report of the swapped symbols and a finished event. EventsOf picks the three events
 * for the transition, and those that have no sequence are skipped. The reports go out in either
 * case, so listeners do not depend on an animation. SwapSymbols and ReelStripSwap do parts of this
 * work without any waiting.
 */
#include "games/slots/reels/symbol_map_swap_controller.h"

#include "games/slots/model/free_spins_model.h"
#include "games/slots/model/params/slots_common_event_params_factory.h"
#include "games/slots/model/playfield_model.h"
#include "games/slots/reels/reel_events_controller.h"
#include "games/slots/reels/reels_view.h"
#include "games/slots/reels/strips/reel_strips_model.h"
#include "sequencer/playback/event_executor.h"

namespace velkor::slots {

namespace {

struct TransitionEvents {
  BasicSlotsEvent started, symbol, finished;
};

TransitionEvents EventsOf(FreeSpinsTransitionType type) {
  using enum BasicSlotsEvent;
  switch (type) {
    case FreeSpinsTransitionType::ToFreeSpin:
      return {SymbolTransitionToFreeSpinStarted, SymbolTransitionToFreeSpin, SymbolTransitionToFreeSpinFinished};
    case FreeSpinsTransitionType::FromFreeSpin:
      return {SymbolTransitionFromFreeSpinStarted, SymbolTransitionFromFreeSpin, SymbolTransitionFromFreeSpinFinished};
    case FreeSpinsTransitionType::SwitchFreeSpin:
      return {SymbolTransitionSwitchFreeSpinStarted, SymbolTransitionSwitchFreeSpin,
              SymbolTransitionSwitchFreeSpinFinished};
  }
  // Reached only by a value outside the enum, such as one made by a cast.
  throw std::invalid_argument("Not a valid FreeSpinsTransitionType");
}

}  // namespace

Task<> SymbolMapSwapController::CoFreeSpinReelStripSwap(FreeSpinsTransitionType transitionType) {
  const TransitionEvents transition = EventsOf(transitionType);
  if (events_.HasEvent(transition.started)) co_await events_.DoEvent(transition.started);
  // The strips must be chosen before the loops below, which ask the reels for the symbols that
  // will be swapped.
  swapper_.UpdateReelStrips();
  // The reels animate one after another, and only when the last one is done are the swaps
  // reported.
  for (int i = 0; i < reels_.ReelCount(); ++i) co_await CoSwapReel(i, transition.symbol);
  for (int i = 0; i < reels_.ReelCount(); ++i) reelEvents_.OnSymbolsSwapped(i, reels_.GetWillSwapSymbols(i));
  if (events_.HasEvent(transition.finished)) co_await events_.DoEvent(transition.finished);
}

Task<> SymbolMapSwapController::CoSwapReel(int reelIndex, BasicSlotsEvent symbolEvent) {
  if (!events_.HasEvent(symbolEvent)) co_return;
  std::vector<sequencer::IEventExecutor::Params> symbols;
  for (const auto& [row, symbol] : reels_.GetWillSwapSymbols(reelIndex)) {
    const SymbolCoordinate cell{reelIndex, row};
    // A swapped row where the playfield has no symbol gets no animation.
    if (playfield_.HasSymbol(cell)) symbols.push_back(params_.CreateSymbolEventParams(cell, EnumName(symbolEvent)));
  }
  co_await events_.DoEvents(symbolEvent, std::move(symbols));
}

Task<> SymbolMapSwapController::CoSetRandomDefaultReelStrip() {
  // The mode ends first, so the strips are chosen with free spins already stopped.
  freeSpins_.StopFreeSpinMode();
  co_await CoFreeSpinReelStripSwap(FreeSpinsTransitionType::FromFreeSpin);
}

void SymbolMapSwapController::SwapSymbols() {
  // UpdateReelStrip both applies the change and returns the symbols that are reported.
  for (int i = 0; i < reels_.ReelCount(); ++i) reelEvents_.OnSymbolsSwapped(i, reels_.UpdateReelStrip(i));
}

void SymbolMapSwapController::ReelStripSwap() { swapper_.UpdateReelStrips(); }

}  // namespace velkor::slots
