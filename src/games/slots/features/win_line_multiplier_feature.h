/*
 * Declares the feature that shows multipliers on cells. Whether it runs depends on the multiplier
 * model alone, and its work happens in a coroutine that belongs to the feature's task scope.
 */
#pragma once

#include "base/async/task_loop.h"
#include "games/forward.h"
#include "games/slots/features/i_slots_feature.h"
#include "games/slots/model/feature_models.h"

#include <memory>
#include <string_view>
#include <vector>

namespace velkor::slots {

/// Presents the multipliers that lie on cells: `Start`, then `Symbol` for each of them, then `End`.
class WinLineMultiplierFeature final : public ISlotsFeature {
 public:
  INJECT(WinLineMultiplierFeature(const WinLineMultiplierModel& multipliers, const LatestSpinSource& latestSpin,
                                  const ISlotSymbolLookup& symbols, sequencer::ICommonEventParamsFactory& params,
                                  sequencer::IEventExecutor& executor, CoroutineRunner& runner))
      : multipliers_(multipliers),
        latestSpin_(latestSpin),
        symbols_(symbols),
        params_(params),
        executor_(executor),
        tasks_(runner) {}

  // The pointer converts to true when the model holds an event, whatever the server event's id is.
  bool ShouldExecute(std::string_view /*serverEventId*/) override { return multipliers_.GetSpinEvent(); }
  TaskHandle Execute(std::string_view serverEventId, const FeatureEvents& events) override;

 private:
  // Holds its own copy of the events, since it outlives the call to Execute.
  Task<> CoExecute(FeatureEvents events);
  std::vector<std::shared_ptr<sequencer::EventParams>> CreateSymbolParams();

  // The references are not owned, so the injected objects have to outlive the feature and its
  // running tasks.
  const WinLineMultiplierModel& multipliers_;
  const LatestSpinSource& latestSpin_;
  const ISlotSymbolLookup& symbols_;
  sequencer::ICommonEventParamsFactory& params_;
  sequencer::IEventExecutor& executor_;
  TaskScope tasks_;
};

}  // namespace velkor::slots
