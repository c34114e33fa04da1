#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "games/forward.h"
#include "games/slots/model/machine_interfaces.h"

namespace velkor::slots {

enum class BasicSlotsEvent;
struct FreeSpinState;

/// Presents the changes between paid spins, free spins and nested sets of free spins. The state is in `FreeSpinsModel`.
class FreeSpinsController final : public IFreeSpinsController {
 public:
  INJECT(FreeSpinsController(BasicSlotsModel& model, FreeSpinsModel& freeSpins, const games::IBetModel& bets,
                             const SlotBetController& betController, const TumbleStateModel& tumbles,
                             LatestSlotsSpinResultCache& resultCache, SpinButtonController& spinButton,
                             SymbolMapSwapController& strips, PlayfieldSwitcher& playfields,
                             IProgressiveSlotsController& jackpots, SlotHooks& hooks, SharedSlotSignals& signals,
                             sequencer::IEventExecutor& events, sequencer::ICommonEventParamsFactory& params,
                             const LatestSpinSource& latestSpin, const WinCelebrationEvents& wins));

  /// Takes over the sets of the loaded state, before the first bet is chosen.
  void HandleRecoveryState();
  /// When the slot is shown: re-enters free spins that the player left.
  Task<> CoRecover();
  /// After the last bonus game of a spin, when the sets of the loaded state have become current.
  Task<> CoResume();

  void SpinStarted();
  /// Adds its win to that of the current set, until the next reply's sets become current.
  void SpinFinished();
  TaskHandle EarlyFreeSpinCelebration() override;
  /// At the end of a spin, when its sets have become current.
  Task<> CoTransitionIfNeeded();

 private:
  Task<> CoStartFreeSpinMode();
  Task<> CoEndFreeSpinMode();
  Task<> CoSwitchBackToOldFreeSpinMode();
  Task<> CoTransitionToFreeSpins();
  Task<> CoTransitionFromFreeSpins();
  Task<> CoSwitchTransition();
  void TakeOverUnfinishedSets();

  TaskHandle Raise(BasicSlotsEvent event, int amount);
  TaskHandle RaiseRetrigger(BasicSlotsEvent event, const FreeSpinState& set);
  TaskHandle RaiseFinalCelebration();
  const FreeSpinState& Current() const;

  BasicSlotsModel& model_;
  FreeSpinsModel& freeSpins_;
  const games::IBetModel& bets_;
  const SlotBetController& betController_;
  const TumbleStateModel& tumbles_;
  LatestSlotsSpinResultCache& resultCache_;
  SpinButtonController& spinButton_;
  SymbolMapSwapController& strips_;
  PlayfieldSwitcher& playfields_;
  IProgressiveSlotsController& jackpots_;
  SlotHooks& hooks_;
  SharedSlotSignals& signals_;
  sequencer::IEventExecutor& events_;
  sequencer::ICommonEventParamsFactory& params_;
  const LatestSpinSource& latestSpin_;
  const WinCelebrationEvents& wins_;
};

}  // namespace velkor::slots
