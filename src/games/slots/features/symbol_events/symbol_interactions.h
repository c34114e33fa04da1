#pragma once

#include "base/reflect/inject.h"
#include "framework/source.h"
#include "games/core/spins/spin_event.h"
#include "games/forward.h"
#include "games/slots/model/config/symbol_config.h"

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::slots {

/// One symbol acts on another, or acts alone.
struct SymbolInteraction {
  SymbolInteraction(std::string_view trigger, const games::SymbolEvent& origin);
  SymbolInteraction(std::string_view trigger, const games::SymbolEvent& origin, const games::SymbolEvent& destination);

  std::string originKey;
  SymbolCoordinate originPosition;
  std::string destinationKey;  // empty without a destination
  SymbolCoordinate destinationPosition;
  int value;
  std::string trigger;
};

/// Pairs the events by their keys, as the document's "SymbolInteractions" say: by origin, then by entry, then by
/// destination.
std::vector<SymbolInteraction> GetInteractions(std::span<const SymbolInteractionsConfig> configured,
                                               std::string_view trigger, std::span<const games::SymbolEvent> events);

/// Makes the parameters of interaction events: "Target" is the origin, "SecondaryTarget" the destination.
class SymbolInteractionEventParamsFactory {
 public:
  using Params = std::shared_ptr<sequencer::EventParams>;

  INJECT(SymbolInteractionEventParamsFactory(const Source<BasicSlotsConfig>& config, const SlotSymbolLookup& symbols,
                                             SlotsCommonEventParamsFactory& common, const LatestSpinSource& latestSpin))
      : config_(config), symbols_(symbols), common_(common), latestSpin_(latestSpin) {}

  Params CreateEventParams(const SymbolInteraction& interaction) const;
  /// One set of parameters for each interaction within a group, whose symbols are in the order of "OrderedSymbols" for
  /// that event.
  std::vector<Params> GetSymbolEventParams(std::string_view trigger, std::string_view eventSequenceId,
                                           const games::SymbolEventGroups& groups) const;

 private:
  std::string GetSecondaryTargetOverlaid(SymbolCoordinate cell) const;

  const Source<BasicSlotsConfig>& config_;
  const SlotSymbolLookup& symbols_;
  SlotsCommonEventParamsFactory& common_;
  const LatestSpinSource& latestSpin_;
};

}  // namespace velkor::slots
