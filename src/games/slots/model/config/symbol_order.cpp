/*
 * Sorts cells or symbol events by the index that the configuration gives their cell for the named
 * event.
 */
#include "games/slots/model/config/symbol_order.h"

#include "base/containers/stable_sort.h"
#include "games/slots/model/config/basic_slots_config.h"

namespace velkor::slots {

std::vector<SymbolCoordinate> GetOrderedSymbols(const BasicSlotsConfig& config, std::string_view eventName,
                                                std::vector<SymbolCoordinate> cells) {
  // Cells with equal indices keep their incoming order. The list is a by-value parameter, so
  // sorting it in place leaves the caller's own untouched.
  StableSortBy(cells, [&](SymbolCoordinate cell) { return config.GetOrderedSymbolIndex(eventName, cell); });
  return cells;
}

std::vector<games::SymbolEvent> GetOrderedSymbolEvents(const BasicSlotsConfig& config, std::string_view eventName,
                                                       std::vector<games::SymbolEvent> events) {
  StableSortBy(events,
               [&](const games::SymbolEvent& event) { return config.GetOrderedSymbolIndex(eventName, event.pos); });
  return events;
}

}  // namespace velkor::slots
