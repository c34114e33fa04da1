#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "framework/source.h"
#include "games/forward.h"

namespace velkor::slots {

/// Raises a slot's events outside its spins: initialisation, bet changes, the bet bar, and idling.
class SlotEventsController {
 public:
  using Dependencies = Uses<BasicSlotsSignals, games::GameInitializer, ISource<BasicSlotsConfig>, SharedSlotSignals,
                            SpinButtonController, SymbolMapSwapController>;

  INJECT(SlotEventsController(Dependencies services, BasicSlotsModel& model, sequencer::IEventExecutor& events,
                              SlotsCommonEventParamsFactory& params, CoroutineRunner& runner));

  /// The init sequence, then "SymbolInit" for each cell. Neither when the init setting names no sequence.
  Task<> CoDoInitEvents();
  /// From now on the other events are raised.
  void Init();
  void CleanUp();

 private:
  void OnBetTierChanged(int oldTier);
  void OnSpinStateChanged(SpinState state);
  Task<> CoBecomeIdle(double seconds);

  Dependencies services_;
  BasicSlotsModel& model_;
  sequencer::IEventExecutor& events_;
  SlotsCommonEventParamsFactory& params_;
  Subscriptions subscriptions_;
  TaskScope tasks_;
};

}  // namespace velkor::slots
