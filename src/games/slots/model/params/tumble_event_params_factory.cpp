/*
 * Fills in event parameters on top of those the common factory makes. Cell events get the position
 * of their cell, removals also the symbol that lay there, and win events the amounts.
 */
#include "games/slots/model/params/tumble_event_params_factory.h"

#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/model/view_interfaces.h"

namespace velkor::slots {

using Params = TumbleEventParamsFactory::Params;

Params TumbleEventParamsFactory::CreateCellParams(SymbolCoordinate cell) {
  Params params = common_.CreateSymbolEventParams(cell);
  params->targetLocalPosition = symbols_->GetLocalVisibleSymbolPosition(cell);
  return params;
}

std::vector<Params> TumbleEventParamsFactory::CreateSymbolRemovalEventParams(const Tumble& tumble) {
  std::vector<Params> all;
  for (const SymbolCoordinate cell : tumble.tumbleUpdate.symbolRemovals) {
    all.push_back(CreateCellParams(cell));
    // The name comes from the reels as they were before the tumble, the position from the current
    // lookup.
    all.back()->preTumbleSymbol = tumble.preTumbleReels.GetVisibleSymbol(cell);
  }
  return all;
}

Params TumbleEventParamsFactory::CreateTumbleSummaryEventParams(const games::TumbleSummaryInfo& summary) {
  Params params = common_.CreateEventParams();
  params->totalTumbleWinnings = summary.amountWonInTumbles;
  params->totalTumbles = summary.totalTumbles;
  return params;
}

Params TumbleEventParamsFactory::CreateTumbleWinEventParams() {
  Params params = common_.CreateEventParams();
  // Read from the latest spin at the time of the call, so the spin must be up to date by then.
  params->tumbleWinnings = latestSpin_.Get().tumbleWinAmount;
  return params;
}

}  // namespace velkor::slots
