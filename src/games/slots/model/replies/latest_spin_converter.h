#pragma once

#include "games/forward.h"
#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/model/playfield/slots_playfield_factory.h"
#include "games/slots/model/playfield/symbol_factory.h"
#include "games/slots/model/win_rule.h"

namespace velkor::slots {

/// Turns replies into what the slot reads. Throws for a reply that doesn't fit itself or the slot's document.
class LatestSpinConverter {
 public:
  INJECT(LatestSpinConverter(const Source<BasicSlotsConfig>& config, const WinRule& rule))
      : config_(config), rule_(rule), playfields_(config), symbols_(config) {}

  LatestSlotsSpin GetLatestSlotsSpin(BasicSlotsSpin reply) const;
  /// A spin without wins and events.
  LatestSlotsSpin ConvertToLatestSpin(const BasicSlotsState& state) const;

 private:
  const Source<BasicSlotsConfig>& config_;
  const WinRule& rule_;
  SlotsPlayfieldFactory playfields_;
  SymbolFactory symbols_;
};

}  // namespace velkor::slots
