#pragma once

#include "games/forward.h"
#include "games/slots/model/feature_models.h"
#include "games/slots/model/playfield/symbol.h"
#include "sequencer/params/event_params_factory.h"

#include <memory>
#include <string_view>

namespace velkor::slots {

class SlotStateParams;

/// Makes the parameters of a slot's events. Given the event's name, it may leave out costly ones that no sequence of
/// that event reads.
class SlotsCommonEventParamsFactory final : public sequencer::ICommonEventParamsFactory {
 public:
  using Params = std::shared_ptr<sequencer::EventParams>;

  INJECT(SlotsCommonEventParamsFactory(ui::RootEventParamsFactory& root, const SlotStateParams& state,
                                       const LatestSpinSource& latestSpin, const PlayfieldModel& playfield,
                                       const TallSymbolsModel& tallSymbols, const SymbolGroupCountEvents& groupCounts,
                                       Lazy<ISlotSymbolLookup> symbols, Lazy<IStickySubSymbolsModel> sticky));

  Params CreateEventParams() override { return CreateEventParams({}); }
  Params CreateEventParams(std::string_view eventName) override;
  /// The slot's state replaces what the overlay says about it.
  Params CreateEventParamsWithCustomOverlay(const sequencer::EventParamsOverlay& overlay) override;
  /// Writes the slot's state into parameters from elsewhere.
  void AddData(sequencer::EventParams& params) override;

  /// Also describes the symbol at its first cell.
  Params CreateSymbolEventParams(const Symbol& symbol, std::string_view eventName = {});
  /// For the final symbol of a cell.
  Params CreateSymbolEventParams(SymbolCoordinate cell, std::string_view eventName = {});
  /// For a cell that holds a part of a tall symbol: "Symbol" is the tall symbol and "Target" its main part.
  Params CreateTallSymbolEventParams(SymbolCoordinate cell, std::string_view eventName = {});

 private:
  const sequencer::EventSequenceMeta& GetRequired(std::string_view eventName) const;
  void AddFeatures(sequencer::EventParams& params, SymbolCoordinate cell) const;
  void AddGroupCounts(sequencer::EventParams& params, SymbolCoordinate cell,
                      const sequencer::EventSequenceMeta& required) const;

  ui::RootEventParamsFactory& root_;
  const SlotStateParams& state_;
  const LatestSpinSource& latestSpin_;
  const PlayfieldModel& playfield_;
  const TallSymbolsModel& tallSymbols_;
  const SymbolGroupCountEvents& groupCounts_;
  Lazy<ISlotSymbolLookup> symbols_;
  Lazy<IStickySubSymbolsModel> sticky_;
};

}  // namespace velkor::slots
