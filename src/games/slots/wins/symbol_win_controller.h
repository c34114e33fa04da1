#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "engine/scene/ref.h"
#include "framework/source.h"
#include "games/forward.h"
#include "games/slots/model/config/win_config.h"
#include "games/slots/wins/winning_combination_cycle.h"

#include <optional>
#include <vector>

namespace velkor::slots {

/// Sets winning symbols off from the reels: moves them to the win sorting layers and draws highlight boxes.
class SymbolWinController {
 public:
  INJECT(SymbolWinController(CoroutineRunner& runner, const Source<BasicSlotsConfig>& config,
                             const IWinDisplay& display, const LatestSpinSource& latestSpin,
                             const SymbolFactory& symbolFactory, const SlotSymbolLookup& symbols,
                             const SubSymbolController& subSymbols, PaylinesEventsController& events, WinViews& views));

  /// Raises the symbol's highlight event, and draws the box if there is one.
  TaskHandle ShowSymbolHighlight(const Symbol& symbol, const std::optional<HighlightBoxInfo>& box,
                                 WinningCombinationCycle cycle, WinningType type);
  /// Lifts the symbol of a line or ways win, with its box, or else its effect, or else the event alone.
  void HighlightWinningSymbol(const Symbol& symbol, WinningCombinationCycle cycle);
  /// Also cancels the boxes that are still loading.
  void ClearSymbolHighlights();

  void SetSymbolSortingLayer(SymbolCoordinate cell, bool win);
  void ResetSymbolSortingLayers();

 private:
  Task<> CoShowBox(SymbolCoordinate cell, HighlightBoxInfo box);

  const Source<BasicSlotsConfig>& config_;
  const IWinDisplay& display_;
  const LatestSpinSource& latestSpin_;
  const SymbolFactory& symbolFactory_;
  const SlotSymbolLookup& symbols_;
  const SubSymbolController& subSymbols_;
  PaylinesEventsController& events_;
  WinViews& views_;
  std::vector<Ref<GameObject>> boxes_;
  TaskScope boxLoads_;
};

}  // namespace velkor::slots
