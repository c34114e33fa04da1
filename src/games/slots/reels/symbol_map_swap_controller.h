#pragma once

#include "base/async/task.h"
#include "base/reflect/inject.h"
#include "games/forward.h"
#include "games/slots/model/basic_slots_event.h"

namespace velkor::slots {

enum class FreeSpinsTransitionType { FromFreeSpin, ToFreeSpin, SwitchFreeSpin };

/// Swaps strips and mapped symbols when free spins begin or end and when the bet changes, and raises the events that
/// animate it. During a free-spin transition it is up to those events' sequences to replace the symbols on the screen.
class SymbolMapSwapController {
 public:
  INJECT(SymbolMapSwapController(ReelStripSwapper& swapper, FreeSpinsModel& freeSpins, ReelsView& reels,
                                 ReelEventsController& reelEvents, sequencer::IEventExecutor& events,
                                 SlotsCommonEventParamsFactory& params, const PlayfieldModel& playfield))
      : swapper_(swapper),
        freeSpins_(freeSpins),
        reels_(reels),
        reelEvents_(reelEvents),
        events_(events),
        params_(params),
        playfield_(playfield) {}

  Task<> CoFreeSpinReelStripSwap(FreeSpinsTransitionType transitionType);
  /// Leaves free-spin mode and swaps back to the default strips.
  Task<> CoSetRandomDefaultReelStrip();
  /// Applies every reel's strip and the symbol map at once.
  void SwapSymbols();
  /// Chooses the strips anew, without events.
  void ReelStripSwap();

 private:
  Task<> CoSwapReel(int reelIndex, BasicSlotsEvent symbolEvent);

  ReelStripSwapper& swapper_;
  FreeSpinsModel& freeSpins_;
  ReelsView& reels_;
  ReelEventsController& reelEvents_;
  sequencer::IEventExecutor& events_;
  SlotsCommonEventParamsFactory& params_;
  const PlayfieldModel& playfield_;
};

}  // namespace velkor::slots
