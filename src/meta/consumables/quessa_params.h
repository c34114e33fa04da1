#pragma once

#include "meta/forward.h"

#include <functional>
#include <memory>
#include <vector>

namespace velkor::meta {

/// Consumables by their tags, as the event parameter "Consumables" has them; see `TaggedParam`.
std::shared_ptr<const sequencer::IEventParamProperty> CreateConsumablesParam(
    std::function<std::vector<Consumable>()> getConsumables);

/// "Consumables", "Boosts", "TriggeredConsumables" and the sums by tag, for all events.
void AddQuessaParams(ui::EventParamProviders& providers);

}  // namespace velkor::meta
