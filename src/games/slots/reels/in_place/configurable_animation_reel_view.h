#pragma once

#include "base/async/task_loop.h"
#include "games/forward.h"
#include "games/slots/model/basic_slots_event.h"
#include "games/slots/reels/in_place/in_place_reel_view.h"

#include <memory>
#include <vector>

namespace velkor::slots {

/// Moves nothing itself. The start raises "ReelDisappear" and, row by row, "SymbolDisappear"; the stop replaces one row
/// after another, each with "SymbolAppear", and raises "ReelAppear". The reel's "OrderedSymbols" give the rows' order.
///
/// Positions are reused, so "SymbolAppear" must undo what "SymbolDisappear" did to a symbol.
class ConfigurableAnimationReelView final : public InPlaceReelView {
 public:
  INJECT(ConfigurableAnimationReelView(std::unique_ptr<SlotSymbolViews> symbols, const LatestSpinSource& latestSpin,
                                       sequencer::IEventExecutor& events, SlotsCommonEventParamsFactory& params,
                                       const sequencer::ViewLookup& views, CoroutineRunner& runner));

  Task<> CoStartSpin(bool skipWindUp) override;
  bool IsSpinning() const override { return true; }
  bool ReadyToStop() const override { return !isSpinStarting_; }
  Task<> CoStopSpin() override;

 private:
  std::vector<int> GetSymbolOrder(BasicSlotsEvent event) const;
  Task<> CoDisappearSymbols();
  TaskHandle RaiseForReel(BasicSlotsEvent event);
  TaskHandle RaiseForRow(BasicSlotsEvent event, int row);

  sequencer::IEventExecutor& events_;
  SlotsCommonEventParamsFactory& params_;
  const sequencer::ViewLookup& views_;
  bool isSpinStarting_ = false;
  TaskHandle disappearing_;
  TaskScope tasks_;
};

}  // namespace velkor::slots
