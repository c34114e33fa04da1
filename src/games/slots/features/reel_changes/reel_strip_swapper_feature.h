#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "games/forward.h"
#include "games/slots/features/i_slots_feature.h"

#include <string_view>

namespace velkor::slots {

/// For each swap event of the reply: raises `Start`, installs its strips, raises `Reel` for each, and `End`. The reels
/// take the strips with "SwapAllSymbols".
class ReelStripSwapperFeature final : public ISlotsFeature {
 public:
  INJECT(ReelStripSwapperFeature(const LatestSpinSource& latestSpin, ReelStripSwapper& swapper,
                                 sequencer::ICommonEventParamsFactory& params, sequencer::IEventExecutor& executor,
                                 CoroutineRunner& runner))
      : latestSpin_(latestSpin), swapper_(swapper), params_(params), executor_(executor), tasks_(runner) {}

  bool ShouldExecute(std::string_view serverEventId) override;
  TaskHandle Execute(std::string_view, const FeatureEvents& events) override { return tasks_.Start(CoExecute(events)); }

 private:
  Task<> CoExecute(FeatureEvents events);

  const LatestSpinSource& latestSpin_;
  ReelStripSwapper& swapper_;
  sequencer::ICommonEventParamsFactory& params_;
  sequencer::IEventExecutor& executor_;
  TaskScope tasks_;
};

}  // namespace velkor::slots
