#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "framework/source.h"
#include "games/forward.h"
#include "games/slots/features/i_slots_feature.h"
#include "games/slots/model/cells.h"

#include <string>
#include <vector>

namespace velkor::slots {

/// Presents the symbols that are collected towards free spins. In a slot with a "FreeSpinAccumulator" they fly into
/// that meter, with the event `Legacy`; any other slot gets `Start`, `Symbol` for each of them, and `End`.
class AccumulationModel {
 public:
  using Dependencies = Uses<BasicSlotsModel, ui::EffectsManager, sequencer::IEventExecutor, LatestSpinSource,
                            SlotsCommonEventParamsFactory, SlotSidebar, SlotSymbolLookup, Source<BasicSlotsConfig>>;

  INJECT(AccumulationModel(Dependencies services, CoroutineRunner& runner)) : services_(services), tasks_(runner) {}

  /// For the latest reply's first accumulator event, whose type names the group of the symbols.
  TaskHandle DoAccumulationEvent(const FeatureEvents& events);
  /// The symbols of that group fill the collection at once.
  TaskHandle DoMaxAccumulationEvent(const std::string& groupId, const FeatureEvents& events);

 private:
  TaskHandle RaiseEvents(const std::vector<SymbolCoordinate>& cells, int amount, const FeatureEvents& events);
  Task<> CoFillMeter(std::vector<SymbolCoordinate> cells, int amount, bool isComplete, FeatureEvents events);

  Dependencies services_;
  TaskScope tasks_;
};

}  // namespace velkor::slots
