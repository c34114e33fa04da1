/*
 * Builds event parameters in layers: the root factory makes them, `SlotStateParams` writes the
 * slot's state over them, and the symbol methods add what concerns one cell. The variant for tall
 * symbols starts from the ordinary symbol parameters and then corrects the name and target. Later
 * layers may overwrite earlier ones, so their order matters. An event name lets the layers skip
 * parameters that the event doesn't read.
 */
#include "games/slots/model/params/slots_common_event_params_factory.h"

#include "games/slots/model/config/symbol_config.h"
#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/model/params/slot_state_params.h"
#include "games/slots/model/params/symbol_group_count_events.h"
#include "games/slots/model/playfield/tall_symbols_model.h"
#include "games/slots/model/playfield_model.h"
#include "games/slots/model/view_interfaces.h"
#include "sequencer/playback/event_sequence_meta.h"
#include "ui/elements/params/root_event_params_factory.h"

namespace velkor::slots {

using sequencer::EventParams;
using sequencer::EventSequenceMeta;
using Params = SlotsCommonEventParamsFactory::Params;

SlotsCommonEventParamsFactory::SlotsCommonEventParamsFactory(
    ui::RootEventParamsFactory& root, const SlotStateParams& state, const LatestSpinSource& latestSpin,
    const PlayfieldModel& playfield, const TallSymbolsModel& tallSymbols, const SymbolGroupCountEvents& groupCounts,
    Lazy<ISlotSymbolLookup> symbols, Lazy<IStickySubSymbolsModel> sticky)
    : root_(root),
      state_(state),
      latestSpin_(latestSpin),
      playfield_(playfield),
      tallSymbols_(tallSymbols),
      groupCounts_(groupCounts),
      symbols_(symbols),
      sticky_(sticky) {}

// Without a name no parameter can be ruled out, so a default-constructed meta stands in. It is
// static because the method returns a reference.
const EventSequenceMeta& SlotsCommonEventParamsFactory::GetRequired(std::string_view eventName) const {
  static const EventSequenceMeta kEverything;
  return eventName.empty() ? kEverything : root_.GetRequiredParams(eventName);
}

Params SlotsCommonEventParamsFactory::CreateEventParams(std::string_view eventName) {
  Params params = eventName.empty() ? root_.CreateEventParams() : root_.CreateEventParams(eventName);
  state_.AddTo(*params, GetRequired(eventName));
  return params;
}

Params SlotsCommonEventParamsFactory::CreateEventParamsWithCustomOverlay(const sequencer::EventParamsOverlay& overlay) {
  Params params = root_.CreateEventParamsWithCustomOverlay(overlay);
  AddData(*params);
  return params;
}

void SlotsCommonEventParamsFactory::AddData(EventParams& params) { state_.AddTo(params, GetRequired({})); }

Params SlotsCommonEventParamsFactory::CreateSymbolEventParams(const Symbol& symbol, std::string_view eventName) {
  // The symbol needs at least one position; of a symbol with several cells only the first is
  // described.
  const SymbolCoordinate cell = symbol.positions.at(0);
  const EventSequenceMeta& required = GetRequired(eventName);
  Params params = CreateEventParams(eventName);
  params->symbol = symbol.symbolId;
  params->reelIndex = cell.reelIndex;
  params->reelStop = params->rowIndex = cell.symbolIndex;
  if (required.Reads("Target")) params->target = symbols_->GetActiveSymbolFullName(cell);
  // This name comes from the landing playfield, while the overload for a cell takes its symbol
  // from the final one, so the two differ where a feature has changed the cell.
  if (required.Reads("OverlaidSymbol")) params->overlaidSymbol = playfield_.GetLandingVisibleSymbolName(cell);
  AddFeatures(*params, cell);
  AddGroupCounts(*params, cell, required);
  return params;
}

Params SlotsCommonEventParamsFactory::CreateSymbolEventParams(SymbolCoordinate cell, std::string_view eventName) {
  return CreateSymbolEventParams(Symbol{playfield_.GetFinalVisibleSymbolName(cell), {cell}}, eventName);
}

Params SlotsCommonEventParamsFactory::CreateTallSymbolEventParams(SymbolCoordinate cell, std::string_view eventName) {
  Params params = CreateSymbolEventParams(cell, eventName);
  const SlotsPlayfield& playfield = playfield_.GetFinalPlayfield();
  const TallSymbolConfig& tall = tallSymbols_.GetTallSymbolConfig(playfield.GetVisibleSymbol(cell));
  // The padded reel begins with its padding, so row 1 under a padding of 3 is index 4.
  const int part = TallSymbolsModel::GetIndexInTallSymbol(
      tall, playfield.GetPaddedReel(cell.reelIndex), playfield.GetPaddingLength(cell.reelIndex) + cell.symbolIndex);
  params->symbol = tall.id;
  // Moves along the reel from this part to the main one: if the main part is 1, a cell in row 3
  // that holds part 2 leads to row 2. The target is replaced only if the event reads it and it was
  // set above.
  if (params->target) params->target = symbols_->GetActiveSymbolFullName(cell + SymbolVector{0, tall.mainIndex - part});
  return params;
}

void SlotsCommonEventParamsFactory::AddFeatures(EventParams& params, SymbolCoordinate cell) const {
  // These models hold just a reference to the latest spin, so they can be made on the spot for
  // each cell.
  params.nudgeSteps = NudgingReelsModel(latestSpin_).GetAllNudgeStepsOnReel(cell.reelIndex);
  params.isSticky = sticky_->HasStickySubSymbol(cell);
  params.isUpdatedSticky = sticky_->HasUpdatedStickySubSymbol(cell);
  params.isExistingSticky = sticky_->HasExistingStickySubSymbol(cell);
  params.winLineMultiplier = WinLineMultiplierModel(latestSpin_).GetSymbolMultiplier(cell);
  params.scatterMultiplier = ScatterWinMultiplierModel(latestSpin_).GetSymbolMultiplier(cell);
  // Either factor is 1 where its feature doesn't touch the cell, so the product stays right: 2 and
  // 3 give 6, 2 alone gives 2.
  params.multiplier = params.winLineMultiplier * params.scatterMultiplier;
  for (const ScatterPayInfo& pay : latestSpin_.Get().scatterPayWins) {
    // A null `pos` ends the loop at once. If several pays contain the cell, the last one sets the
    // index; if none does, the parameter stays as it was.
    for (int index = 0; pay.pos && index < std::ssize(*pay.pos); ++index) {
      if ((*pay.pos)[index] == cell) params.scatterSymbolIndex = index;
    }
  }
}

void SlotsCommonEventParamsFactory::AddGroupCounts(EventParams& params, SymbolCoordinate cell,
                                                   const EventSequenceMeta& required) const {
  const auto [reel, row] = cell;
  // The counts are arguments, so they are fetched before the name is tested; `required` decides
  // only whether they are stored.
  const auto add = [&](std::string_view name, EventParams::GroupCounts& param, const EventParams::GroupCounts& counts) {
    if (required.Reads(name)) param = counts;
  };
  add("PreviousReelGroupCount", params.previousReelGroupCount, groupCounts_.GetPreviousReelGroupCountEvents(reel));
  add("CurrentReelGroupCount", params.currentReelGroupCount, groupCounts_.GetCurrentReelGroupCountEvents(reel));
  add("PreviousReelOverlaidGroupCount", params.previousReelOverlaidGroupCount,
      groupCounts_.GetPreviousOverlaidReelGroupCountEvents(reel));
  add("CurrentReelOverlaidGroupCount", params.currentReelOverlaidGroupCount,
      groupCounts_.GetCurrentOverlaidReelGroupCountEvents(reel));
  add("CurrentRowGroupCount", params.currentRowGroupCount, groupCounts_.GetCurrentRowGroupCountEvents(row));
  add("CurrentRowOverlaidGroupCount", params.currentRowOverlaidGroupCount,
      groupCounts_.GetCurrentOverlaidRowCountEvents(row));
  params.symbolGroupIndex = groupCounts_.GetCurrentReelGroupIndexEvents(reel, row);
}

}  // namespace velkor::slots
