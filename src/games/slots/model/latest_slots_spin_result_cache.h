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
  INJECT(LatestSlotsSpinResultCache(const Source<BasicSlotsConfig>& config, const games::IBetModel& bets))
      : config_(config), bets_(bets) {}

  void UpdateCache(const LatestSlotsSpin& spin);

  bool HasBatchedVelkorCounterEvents() const { return !batches_.empty(); }
  const std::vector<BatchedVelkorCounterEventData>& GetBatchedVelkorCounterEvents() const { return batches_; }

  // At the chosen bet. Empty or null when the result has no counters.
  std::optional<VelkorCounterStates> GetVelkorCounterStates() const { return AtChosenBet(counters_); }
  std::shared_ptr<const sequencer::DictionaryParam> VelkorCounterStatesDictionaryParam() const;
  /// The counters as the last finished spin left them; they stay during the next spin.
  std::optional<VelkorCounterStates> LastVelkorCounterStates() const { return AtChosenBet(lastCounters_); }
  /// A spin has finished.
  void UpdateLastVelkorCounterStates() { lastCounters_ = counters_; }

 private:
  struct Counters {
    std::optional<VelkorCounterStates> states;
    VelkorCounterStatesByBet byBet;
  };
  std::optional<VelkorCounterStates> AtChosenBet(const Counters& counters) const;

  const Source<BasicSlotsConfig>& config_;
  const games::IBetModel& bets_;
  std::vector<BatchedVelkorCounterEventData> batches_;
  Counters counters_, lastCounters_;
};

}  // namespace velkor::slots
