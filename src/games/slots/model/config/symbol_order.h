#pragma once

#include "games/core/spins/spin_event.h"
#include "games/forward.h"
#include "games/slots/model/cells.h"

#include <string_view>
#include <vector>

namespace velkor::slots {

// Stable sorts into the order that the document's "OrderedSymbols" give an event. Unlisted cells come last.

std::vector<SymbolCoordinate> GetOrderedSymbols(const BasicSlotsConfig& config, std::string_view eventName,
                                                std::vector<SymbolCoordinate> cells);
std::vector<games::SymbolEvent> GetOrderedSymbolEvents(const BasicSlotsConfig& config, std::string_view eventName,
                                                       std::vector<games::SymbolEvent> events);

}  // namespace velkor::slots
