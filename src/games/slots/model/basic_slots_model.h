#pragma once

#include "framework/source.h"
#include "games/core/game_engine.h"
#include "games/forward.h"
#include "games/slots/model/basic_slots_signals.h"
#include "games/slots/model/cells.h"

#include <string>
#include <string_view>
#include <vector>

namespace velkor::slots {

/// Where the root context binds this, slots have no spin button, bet bar or accumulators. A swipe still spins.
struct NoSlotControls {};

/// The state of the spin cycle, and lookups on the latest result.
class BasicSlotsModel final : public games::IGameEngineModel {
 public:
  INJECT(BasicSlotsModel(const Source<BasicSlotsConfig>& config, const LatestSpinSource& latestSpin,
                         BasicSlotsSignals& signals, SlotsResponseRequester& requester,
                         SymbolGroupCountEvents& groupCounts, games::IBetModel& bets));

  /// Publishes the loaded state as the latest spin. Runs when the slot opens and whenever it resumes.
  void Init() override;
  /// Throws a `ConfigException` when the document lacks it.
  const sequencer::InitSettingConfig& GetInitSetting() const;

  SpinState CurrentSpinState() const { return spinState_; }
  void SetCurrentSpinState(SpinState state);
  bool CanSpin() const;
  bool IsIdle() const { return isIdle_; }
  void SetIdle(bool isIdle);

  bool ShouldShowFreeSpinAccumulator() const;
  bool ShouldShowLoyaltyAccumulator() const { return hasControls; }
  bool ShouldShowPopsicle() const;

  // Visible cells, sorted by reel and then by row. Symbols are those of the final playfield.
  std::vector<SymbolCoordinate> GetAllSymbolCoordinates() const;
  std::vector<SymbolCoordinate> FindSymbolsByGroup(std::string_view group) const;
  std::vector<SymbolCoordinate> GetAllGroupedSymbolCoordinates() const;

  int numSpinsThisSession = 0;
  bool hasControls = true;

 private:
  std::vector<SymbolCoordinate> FindSymbols(const std::vector<std::string>& names) const;

  const Source<BasicSlotsConfig>& config_;
  const LatestSpinSource& latestSpin_;
  BasicSlotsSignals& signals_;
  SlotsResponseRequester& requester_;
  SymbolGroupCountEvents& groupCounts_;
  games::IBetModel& bets_;
  SpinState spinState_ = SpinState::Init;
  bool isIdle_ = false;
};

}  // namespace velkor::slots
