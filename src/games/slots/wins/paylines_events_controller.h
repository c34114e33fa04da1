#pragma once

#include "base/async/started_task.h"
#include "base/reflect/inject.h"
#include "games/forward.h"
#include "games/slots/model/basic_slots_event.h"
#include "games/slots/wins/winning_combination_cycle.h"

#include <string_view>
#include <vector>

namespace velkor::slots {

class IPaylineView;

/// An event about a winning symbol, and the one that a tall symbol raises as well.
struct SymbolWinEvent {
  BasicSlotsEvent plain, tall;
};
inline constexpr SymbolWinEvent kSymbolFirstCelebrate{BasicSlotsEvent::SymbolFirstCelebrate,
                                                      BasicSlotsEvent::TallSymbolFirstCelebrate};
inline constexpr SymbolWinEvent kSymbolWonStart{BasicSlotsEvent::SymbolWonStart, BasicSlotsEvent::TallSymbolWonStart};
inline constexpr SymbolWinEvent kSymbolHighlight{BasicSlotsEvent::SymbolHighlight,
                                                 BasicSlotsEvent::TallSymbolHighlight};
inline constexpr SymbolWinEvent kSymbolWonEnd{BasicSlotsEvent::SymbolWonEnd, BasicSlotsEvent::TallSymbolWonEnd};

/// Raises the events of winning symbols and paylines, those that the slot has a sequence for.
class PaylinesEventsController {
 public:
  INJECT(PaylinesEventsController(SlotsCommonEventParamsFactory& params, sequencer::IEventExecutor& events,
                                  const sequencer::ViewLookup& views, const TallSymbolsModel& tallSymbols,
                                  const PlayfieldModel& playfield));

  void OnSymbolWin(SymbolWinEvent event, const Symbol& symbol, WinningCombinationCycle cycle, WinningType type);
  /// One run for each symbol, as a group.
  TaskHandle OnSymbols(BasicSlotsEvent event, const std::vector<Symbol>& symbols);

  void OnPaylineWinCelebrationSingle(const IPaylineView& payline);
  void OnHighlightPayline(const IPaylineView& payline, WinningCombinationCycle cycle);
  void OnHidePayline(const IPaylineView& payline);

  /// All but "PaylineHide".
  void FastForwardPaylineEvents();

 private:
  void OnPayline(BasicSlotsEvent event, const IPaylineView& payline, WinningCombinationCycle cycle = {});

  SlotsCommonEventParamsFactory& params_;
  sequencer::IEventExecutor& events_;
  const sequencer::ViewLookup& views_;
  const TallSymbolsModel& tallSymbols_;
  const PlayfieldModel& playfield_;
};

}  // namespace velkor::slots
