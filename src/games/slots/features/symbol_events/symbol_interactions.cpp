/*
 * Turns symbol events into sequencer parameters for symbols that act on one another or alone.
 * GetSymbolEventParams puts each group of events in its configured order, GetInteractions matches
 * their keys against the configured pairs, and CreateEventParams fills one set of parameters for
 * each match. An empty destinationKey means that there is no destination, and the parameters then
 * get an empty secondary target and a distance of 0.
 */
#include "games/slots/features/symbol_events/symbol_interactions.h"

#include "games/slots/model/config/basic_slots_config.h"
#include "games/slots/model/config/symbol_order.h"
#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/model/params/slots_common_event_params_factory.h"
#include "games/slots/reels/slot_symbol_lookup.h"
#include "sequencer/params/event_params.h"
#include "sequencer/params/param_values.h"

namespace velkor::slots {

using games::SymbolEvent;
using Params = SymbolInteractionEventParamsFactory::Params;

// The empty SymbolEvent leaves destinationKey empty, which CreateEventParams reads as no
// destination.
SymbolInteraction::SymbolInteraction(std::string_view trigger, const SymbolEvent& origin)
    : SymbolInteraction(trigger, origin, {}) {}

// The value comes from the origin alone; the destination gives just its key and position.
SymbolInteraction::SymbolInteraction(std::string_view trigger, const SymbolEvent& origin,
                                     const SymbolEvent& destination)
    : originKey(origin.key),
      originPosition(origin.pos),
      destinationKey(destination.key),
      destinationPosition(destination.pos),
      value(origin.value),
      trigger(trigger) {}

std::vector<SymbolInteraction> GetInteractions(std::span<const SymbolInteractionsConfig> configured,
                                               std::string_view trigger, std::span<const SymbolEvent> events) {
  std::vector<SymbolInteraction> interactions;
  for (const SymbolEvent& origin : events) {
    for (const auto& [originKey, destinationKey] : configured) {
      // An event without a key never acts as an origin, even where a configured pair has an empty
      // first key.
      if (origin.key.empty() || origin.key != originKey) continue;
      if (destinationKey.empty()) interactions.emplace_back(trigger, origin);
      for (const SymbolEvent& destination : events) {
        // With the pair (A, B) and the events A, B, B, the one A yields two interactions, one for
        // each B.
        if (destination.key == destinationKey) interactions.emplace_back(trigger, origin, destination);
      }
    }
  }
  return interactions;
}

Params SymbolInteractionEventParamsFactory::CreateEventParams(const SymbolInteraction& interaction) const {
  const bool hasDestination = !interaction.destinationKey.empty();
  const SymbolCoordinate origin = interaction.originPosition, destination = interaction.destinationPosition;
  Params params = common_.CreateSymbolEventParams(origin);
  params->secondaryTarget = hasDestination ? symbols_.GetCurrentSymbolFullName(destination) : "";
  params->secondaryTargetOverlaid = GetSecondaryTargetOverlaid(destination);
  params->symbolInteraction =
      std::make_shared<sequencer::SymbolInteractionEvent>(interaction.originKey, interaction.destinationKey);
  params->value = interaction.value;
  params->trigger = interaction.trigger;
  params->distance = hasDestination ? (destination - origin).Magnitude() : 0;
  return params;
}

std::vector<Params> SymbolInteractionEventParamsFactory::GetSymbolEventParams(
    std::string_view trigger, std::string_view eventSequenceId, const games::SymbolEventGroups& groups) const {
  const BasicSlotsConfig& config = config_.Get();
  std::vector<Params> all;
  for (const std::vector<SymbolEvent>& group : groups) {
    // Ordering has to come before pairing, since GetInteractions follows the order of its input.
    // Pairing group by group also keeps symbols of different groups from interacting.
    const std::vector<SymbolEvent> ordered = GetOrderedSymbolEvents(config, eventSequenceId, group);
    for (const SymbolInteraction& interaction : GetInteractions(config.symbolInteractions, trigger, ordered))
      all.push_back(CreateEventParams(interaction));
  }
  return all;
}

/// The path of the symbol that the cell has between the random symbols and the next event that changes it.
std::string SymbolInteractionEventParamsFactory::GetSecondaryTargetOverlaid(SymbolCoordinate cell) const {
  const LatestSlotsSpin& spin = latestSpin_.Get();
  std::string symbol = spin.finalPlayfield.GetVisibleSymbol(cell);
  // An overlay of that event overrides the final playfield's symbol if it lies on this cell and
  // carries an original; otherwise the final symbol stays.
  if (const auto* next = spin.reelSpinEvents.GetNextHasOrig(games::SpinEventType::RandomSymbol)) {
    for (const auto& [pos, orig] : next->symbolOverlays) {
      if (pos == cell && orig) symbol = spin.symbolMapping.at(*orig);
    }
  }
  return symbols_.GetSymbolFullName(cell) + "/" + symbol;
}

}  // namespace velkor::slots
