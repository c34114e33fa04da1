#include "games/slots/model/latest_slots_spin_result_cache.h"

#include "base/containers/collections.h"
#include "games/core/spins/spin_event_data.h"
#include "games/slots/model/config/basic_slots_config.h"
#include "games/slots/model/latest_slots_spin.h"
#include "sequencer/params/param_values.h"

namespace velkor::slots {

void LatestSlotsSpinResultCache::UpdateCache(const LatestSlotsSpin& spin) {
  batches_.clear();
  for (const BatchedVelkorCounterEventConfig& config : config_.Get().batchedVelkorCounterEvents) {
    BatchedVelkorCounterEventData batch{config.batchedEventId, {}};
    for (const auto* event : spin.reelSpinEvents.GetAll<games::VelkorCounterEventData>()) {
      for (const auto& value : event->velkorCounterValues) {
        if (Contains(config.eventIds, value.eventId)) batch.velkorCounterValues.push_back(value);
      }
    }
    if (!batch.velkorCounterValues.empty()) batches_.push_back(std::move(batch));
  }

  counters_ = spin.velkorCounterStates;
  param_ = nullptr;
  if (!counters_) return;
  sequencer::DictionaryParam::Map texts;
  for (const auto& [id, value] : *counters_) texts[id] = value.ToText();
  param_ = std::make_shared<sequencer::DictionaryParam>(std::move(texts));
}

}  // namespace velkor::slots
