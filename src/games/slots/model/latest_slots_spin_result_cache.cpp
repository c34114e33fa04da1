/*
 * Derives two things from each result: the counter changes grouped into the configured batches,
 * and the counters at the chosen bet. Counters are stored as the reply gave them and the bet is
 * applied on reading, so a change of bet shows without a new result. `UpdateCache` leaves
 * `lastCounters_` alone.
 */
#include "games/slots/model/latest_slots_spin_result_cache.h"

#include "base/containers/collections.h"
#include "games/core/i_bet_model.h"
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
        // A value goes into each batch that lists its event id, so it may be in several.
        if (Contains(config.eventIds, value.eventId)) batch.velkorCounterValues.push_back(value);
      }
    }
    if (!batch.velkorCounterValues.empty()) batches_.push_back(std::move(batch));
  }

  counters_ = {spin.velkorCounterStates, spin.velkorCounterStatesByBet};
}

std::shared_ptr<const sequencer::DictionaryParam> LatestSlotsSpinResultCache::VelkorCounterStatesDictionaryParam()
    const {
  const std::optional<VelkorCounterStates> counters = GetVelkorCounterStates();
  if (!counters) return nullptr;
  sequencer::DictionaryParam::Map texts;
  for (const auto& [id, value] : *counters) texts[id] = value.ToText();
  return std::make_shared<sequencer::DictionaryParam>(std::move(texts));
}

std::optional<VelkorCounterStates> LatestSlotsSpinResultCache::AtChosenBet(const Counters& counters) const {
  if (!counters.states || counters.byBet.IsEmpty()) return counters.states;
  // Keys are parsed so that they match as numbers, not as text.
  const auto ofBet = std::ranges::find_if(
      counters.byBet, [bet = bets_.BetMultiplier()](const auto& entry) { return Decimal::Parse(entry.first) == bet; });
  VelkorCounterStates states;
  // The shared counters decide which ids appear: with a and b shared and only a = 4 listed for the
  // bet, the result is a = 4, b = 0.
  for (const auto& [id, last] : *counters.states) {
    const Decimal* value = ofBet == counters.byBet.end() ? nullptr : ofBet->second.Find(id);
    states[id] = value ? *value : 0;  // a server may leave that out
  }
  return states;
}

}  // namespace velkor::slots
