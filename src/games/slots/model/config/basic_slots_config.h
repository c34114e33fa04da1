#pragma once

#include "games/core/game_config.h"
#include "games/slots/model/config/controls_config.h"
#include "games/slots/model/config/features_config.h"
#include "games/slots/model/config/reel_config.h"
#include "games/slots/model/config/symbol_config.h"
#include "games/slots/model/config/win_config.h"
#include "ui/effects/accumulator_config.h"

#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::slots {

struct SlotsStateInitConfig {
  std::string defaultInitSettingId;
};
void Describe(Fields& f, SlotsStateInitConfig& c);

/// The document of one slot machine. Services read it through `Source<BasicSlotsConfig>`.
struct BasicSlotsConfig : games::GameConfig {
  std::optional<SlotsStateInitConfig> init;

  std::vector<ReelConfig> reels;  // from the left
  OrderedMap<std::string, ReelStrip> reelStrips;
  std::vector<ReelStripSymbolPairInsertionsConfig> reelStripSymbolPairInsertions;
  float minimumSpinTime = 0;  // milliseconds
  std::optional<AnticipationConfig> anticipation;

  OrderedMap<std::string, SymbolConfig> slotsSymbols;  // "Symbols"
  std::vector<TallSymbolConfig> tallSymbols;
  std::vector<CombinedSymbolConfig> combinedSymbols;
  std::vector<SymbolMapping> symbolMap;
  std::vector<SymbolGroupBindingConfig> symbolGroupBindings;

  std::optional<PaylinesConfig> payline;
  std::optional<WinConfig> win;
  std::optional<ScatterWinConfig> scatterWin;
  std::vector<FillPaylineCelebrationInfo> fillPaylineCelebration;

  std::optional<SpinButtonConfig> spinButton;
  std::optional<PopsicleConfig> popsicle;
  std::optional<ui::AccumulatorConfig> freeSpinAccumulator;
  std::optional<PaytableConfig> paytable;
  std::string paytableId;  // of an element dialog; wins over `paytable`

  SlotsFeaturesChoreographyConfig featuresChoreography;
  std::vector<BatchedVelkorCounterEventConfig> batchedVelkorCounterEvents;
  OrderedMap<std::string, std::vector<SymbolCoordinate>> orderedSymbols;  // by event name
  std::optional<std::vector<SymbolRefillOriginConfig>> symbolRefillOrigins;
  std::vector<SymbolInteractionsConfig> symbolInteractions;
  /// Amounts by award name and betting tier number.
  std::optional<OrderedMap<std::string, OrderedMap<std::string, std::string>>> betTierAward;

  // These throw a `ConfigException` when the document lacks what they need.
  std::set<std::string> GetRequiredBundles() const override;
  const std::string& DefaultInitSettingId() const;
  /// Checks the reels, without which there is no slot.
  void Validate() const;
  /// Also entries that the slot plays without, and strips that it can't show.
  std::vector<JsonError> FindMistakes() const;

  /// Empty for a symbol that the document lacks, which is logged.
  const SymbolConfig& GetSymbolConfig(std::string_view symbolName) const;
  /// Of the tallest reel.
  int MaxRows() const;
  /// Empty for an unknown group.
  const std::vector<std::string>& GetSymbolsForGroup(std::string_view group) const;
  /// The cell's position in `orderedSymbols` for that event; `INT_MAX` when it has none.
  int GetOrderedSymbolIndex(std::string_view eventName, SymbolCoordinate cell) const;
};
void Describe(Fields& f, BasicSlotsConfig& c);

}  // namespace velkor::slots
