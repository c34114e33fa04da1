#pragma once

#include "games/slots/model/params/slots_common_event_params_factory.h"
#include "games/slots/model/tumbles/tumble.h"

#include <vector>

namespace velkor::slots {

/// Makes the parameters of the events of a tumble step.
class TumbleEventParamsFactory {
 public:
  using Params = SlotsCommonEventParamsFactory::Params;

  INJECT(TumbleEventParamsFactory(SlotsCommonEventParamsFactory& common, const LatestSpinSource& latestSpin,
                                  Lazy<ISlotSymbolLookup> symbols))
      : common_(common), latestSpin_(latestSpin), symbols_(symbols) {}

  /// One set of parameters for each removed symbol. Ask before the reels change, so that the targets are those symbols.
  std::vector<Params> CreateSymbolRemovalEventParams(const Tumble& tumble);
  /// For the cell that the symbol moves to.
  Params CreateSymbolTumbleEventParams(const SymbolTumbleUpdate& update) { return CreateCellParams(update.to); }
  Params CreateTumbleSummaryEventParams(const games::TumbleSummaryInfo& summary);
  Params CreateTumbleWinEventParams();

 private:
  Params CreateCellParams(SymbolCoordinate cell);

  SlotsCommonEventParamsFactory& common_;
  const LatestSpinSource& latestSpin_;
  Lazy<ISlotSymbolLookup> symbols_;
};

}  // namespace velkor::slots
