/*
 * Turns the counters of a reply into pairs of count and delta and hands them to the countables.
 * The signal goes out after either branch, so listeners hear of replies without counters too.
 */
#include "meta/consumables/model/quessa_counters_model.h"

#include "meta/consumables/model/quessa_tagger.h"
#include "meta/consumables/quessa_signals.h"
#include "network/models/inventory.h"

namespace velkor::meta {

QuessaCountersModel::QuessaCountersModel(const QuessaTagger& tagger, QuessaSignals& signals)
    : signals_(signals), countables_([&tagger](std::string_view id) { return tagger.GetCounterTags(id); }) {}

void QuessaCountersModel::UpdateCounters(const std::optional<network::CounterModels>& block,
                                         DateTime requestedDateTime) {
  if (block && !block->inventory.IsEmpty()) {
    OrderedMap<std::string, CountAndDelta> counters;
    for (const auto& [id, counter] : block->inventory) counters[id].count = counter.count;
    for (const network::UpdatedCounterDelta& update : block->updated) {
      // Find, unlike indexing, adds no entry, so a delta whose counter isn't in the inventory is
      // dropped. A listed counter with count 12 and an update of 3 becomes 12 with delta 3.
      if (CountAndDelta* counter = counters.Find(update.counterId)) counter->delta = update.delta;
    }
    countables_.UpdateNew(counters, requestedDateTime);
  } else {
    countables_.UpdateExisting(requestedDateTime);
  }
  signals_.countersUpdated.Dispatch(QuessaSequenceEnums::CountersUpdated);
}

}  // namespace velkor::meta
