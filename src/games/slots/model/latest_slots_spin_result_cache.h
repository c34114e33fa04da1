#pragma once

#include "base/reflect/inject.h"
#include "framework/source.h"
#include "games/core/spins/spin_event_data.h"
#include "games/forward.h"
#include "games/slots/model/reply_records.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace velkor::slots {

/// The counter changes of a reply that one entry of "BatchedVelkorCounterEvents" collects.
struct BatchedVelkorCounterEventData {
  std::string batchedEventId;
  std::vector<games::VelkorCounterEventData::SingleValue> velkorCounterValues;
};

/// What several features derive from the counters of each result.
class LatestSlotsSpinResultCache {
 public:
  INJECT(LatestSlotsSpinResultCache(const Source<BasicSlotsConfig>& config)) : config_(config) {}

  void UpdateCache(const LatestSlotsSpin& spin);

  bool HasBatchedVelkorCounterEvents() const { return !batches_.empty(); }
  const std::vector<BatchedVelkorCounterEventData>& GetBatchedVelkorCounterEvents() const { return batches_; }
  /// Null when the result has no counters.
  std::shared_ptr<const sequencer::DictionaryParam> VelkorCounterStatesDictionaryParam() const { return param_; }

  /// The counters as the last finished spin left them; they stay during the next spin.
  const std::optional<VelkorCounterStates>& LastVelkorCounterStates() const { return lastCounters_; }
  /// A spin has finished.
  void UpdateLastVelkorCounterStates() { lastCounters_ = counters_; }

 private:
  const Source<BasicSlotsConfig>& config_;
  std::vector<BatchedVelkorCounterEventData> batches_;
  std::shared_ptr<const sequencer::DictionaryParam> param_;
  std::optional<VelkorCounterStates> counters_, lastCounters_;
};

}  // namespace velkor::slots
