/*
 * Holds where the slot is in its spin cycle and answers questions about the cells of the latest
 * result. State changes are announced through the slot's signals, and only when the value really
 * differs. The symbol lookups share one path: list all visible cells from the reel config, then
 * drop those whose symbol in the final playfield isn't wanted.
 */
#include "games/slots/model/basic_slots_model.h"

#include "base/containers/collections.h"
#include "base/exceptions.h"
#include "games/core/i_bet_model.h"
#include "games/slots/model/config/basic_slots_config.h"
#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/model/params/symbol_group_count_events.h"
#include "games/slots/model/slots_response_requester.h"

#include <fmt/core.h>

namespace velkor::slots {

BasicSlotsModel::BasicSlotsModel(const Source<BasicSlotsConfig>& config, const LatestSpinSource& latestSpin,
                                 BasicSlotsSignals& signals, SlotsResponseRequester& requester,
                                 SymbolGroupCountEvents& groupCounts, games::IBetModel& bets)
    : config_(config),
      latestSpin_(latestSpin),
      signals_(signals),
      requester_(requester),
      groupCounts_(groupCounts),
      bets_(bets) {}

// Since this also runs on resume, the session's spin count starts again at zero then. Symbol
// counts are updated last, after the requester has set its state, because they describe the latest
// spin.
void BasicSlotsModel::Init() {
  numSpinsThisSession = 0;
  signals_.modelInitSignal.Dispatch();
  bets_.Init();
  requester_.SetState();
  groupCounts_.UpdateSymbolCounts();
}

const sequencer::InitSettingConfig& BasicSlotsModel::GetInitSetting() const {
  const std::string& id = config_.Get().DefaultInitSettingId();
  if (const sequencer::InitSettingConfig* setting = config_.Get().initSettings.Find(id)) return *setting;
  throw ConfigException(fmt::format("Default init setting id '{}' was not found in InitSettings.", id));
}

// The new state is stored before the signal goes out, so a listener that asks for the current
// state gets the new one.
void BasicSlotsModel::SetCurrentSpinState(SpinState state) {
  const SpinState old = std::exchange(spinState_, state);
  if (old != state) signals_.spinStateChangedSignal.Dispatch(old, state);
}

// These three are the states in which the slot rests between spins; a request in any other is
// refused.
bool BasicSlotsModel::CanSpin() const {
  return spinState_ == SpinState::WaitingForInput || spinState_ == SpinState::WaitingForAutoSpin ||
         spinState_ == SpinState::WaitingForFreeSpin;
}

void BasicSlotsModel::SetIdle(bool isIdle) {
  if (std::exchange(isIdle_, isIdle) != isIdle) signals_.idleChangedSignal.Dispatch(!isIdle, isIdle);
}

bool BasicSlotsModel::ShouldShowFreeSpinAccumulator() const { return hasControls && config_.Get().freeSpinAccumulator; }

bool BasicSlotsModel::ShouldShowPopsicle() const { return hasControls && config_.Get().popsicle; }

// Reels may differ in height: with 3 rows on the first and 4 on the second this gives 7 cells,
// (0,0) to (0,2) and then (1,0) to (1,3).
std::vector<SymbolCoordinate> BasicSlotsModel::GetAllSymbolCoordinates() const {
  const std::vector<ReelConfig>& reels = config_.Get().reels;
  std::vector<SymbolCoordinate> cells;
  for (int reel = 0; reel < std::ssize(reels); ++reel) {
    for (int row = 0; row < reels[reel].rows; ++row) cells.push_back({reel, row});
  }
  return cells;
}

std::vector<SymbolCoordinate> BasicSlotsModel::FindSymbolsByGroup(std::string_view group) const {
  return FindSymbols(config_.Get().GetSymbolsForGroup(group));
}

// A symbol bound to several groups is collected once. Its cells couldn't appear twice anyway,
// because `FindSymbols` goes through cells and not names.
std::vector<SymbolCoordinate> BasicSlotsModel::GetAllGroupedSymbolCoordinates() const {
  std::vector<std::string> grouped;
  for (const auto& binding : config_.Get().symbolGroupBindings) AddRangeDistinct(grouped, binding.symbols);
  return FindSymbols(grouped);
}

std::vector<SymbolCoordinate> BasicSlotsModel::FindSymbols(const std::vector<std::string>& names) const {
  const SlotsPlayfield& playfield = latestSpin_.Get().finalPlayfield;
  // Without a valid playfield there are no symbols to read, so the answer is empty and not an
  // error.
  if (!playfield.IsValid()) return {};
  std::vector<SymbolCoordinate> cells = GetAllSymbolCoordinates();
  std::erase_if(cells, [&](SymbolCoordinate cell) { return !Contains(names, playfield.GetVisibleSymbol(cell)); });
  return cells;
}

}  // namespace velkor::slots
