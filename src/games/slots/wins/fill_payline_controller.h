#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "framework/source.h"
#include "games/forward.h"
#include "games/slots/model/cells.h"

#include <vector>

namespace velkor::slots {

/// The cells, each once, of winning paylines whose first symbols all belong to a group of "FillPaylineCelebration".
std::vector<SymbolCoordinate> FindFilledPaylineCells(const BasicSlotsConfig& config, const LatestSlotsSpin& spin);

/// Celebrates filled paylines, before the win celebration.
class FillPaylineController {
 public:
  INJECT(FillPaylineController(CoroutineRunner& runner, const Source<BasicSlotsConfig>& config,
                               const LatestSpinSource& latestSpin, const ISlotSymbolLookup& symbols,
                               sequencer::IEventExecutor& events, sequencer::ICommonEventParamsFactory& params));

  TaskHandle CheckAndExecuteFillPayline();

 private:
  Task<> CoCelebrate();

  const Source<BasicSlotsConfig>& config_;
  const LatestSpinSource& latestSpin_;
  const ISlotSymbolLookup& symbols_;
  sequencer::IEventExecutor& events_;
  sequencer::ICommonEventParamsFactory& params_;
  TaskScope tasks_;
};

}  // namespace velkor::slots
