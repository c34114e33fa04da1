#pragma once

#include "games/forward.h"
#include "games/slots/model/playfield/slots_playfield_factory.h"
#include "games/slots/model/tumbles/tumble.h"

#include <vector>

namespace velkor::slots {

/// Works out the moves of the latest reply's tumble step. Throws a `ConfigException` when "SymbolRefillOrigins" lacks
/// a cell that is refilled, or the padding cell next to it.
class TumbleFactory {
 public:
  INJECT(TumbleFactory(const Source<BasicSlotsConfig>& config, const LatestSpinSource& latestSpin))
      : config_(config), latestSpin_(latestSpin), playfields_(config) {}

  /// Throws `std::logic_error` when the reply has no tumble step.
  Tumble CreateTumble() const;
  /// Adjacent new symbols start as one block, just outside the cells that they fill.
  TumbleUpdate CreateTumbleUpdate(const games::TumbleEvent& tumbleEvent) const;
  /// The step from a cell towards where its new symbol comes from.
  SymbolVector GetRefillDirection(SymbolCoordinate cell) const;

 private:
  std::vector<int> GetChainSizes(const std::vector<games::SymbolRefill>& refills) const;
  std::vector<SymbolTumbleUpdate> CreateSymbolPaddingUpdates(const std::vector<games::SymbolRefill>& refills) const;

  const Source<BasicSlotsConfig>& config_;
  const LatestSpinSource& latestSpin_;
  SlotsPlayfieldFactory playfields_;
};

}  // namespace velkor::slots
