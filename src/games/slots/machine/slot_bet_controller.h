#pragma once

#include "base/async/subscription.h"
#include "base/async/task.h"
#include "base/reflect/inject.h"

namespace velkor {
class EventManager;
}
namespace velkor::games {
class IBetModel;
struct BasicSlotsBetTierState;
}  // namespace velkor::games

namespace velkor::slots {

class FreeSpinsModel;
class InitialBetCalculator;
class SpinButtonController;
struct SharedSlotSignals;

/// Sets a slot's bet when the player doesn't: on opening, after a bonus game, and when chips run low.
class SlotBetController {
 public:
  INJECT(SlotBetController(games::IBetModel& bets, games::BasicSlotsBetTierState& tierState,
                           InitialBetCalculator& initialBet, const FreeSpinsModel& freeSpins,
                           SpinButtonController& spinButton, SharedSlotSignals& signals, EventManager& events))
      : bets_(bets),
        tierState_(tierState),
        initialBet_(initialBet),
        freeSpins_(freeSpins),
        spinButton_(spinButton),
        signals_(signals),
        events_(events) {}

  void Init();
  Task<> CoChooseFirstBet();
  /// For the next slot.
  void Save();
  void CleanUp() { subscriptions_.Clear(); }

 private:
  games::IBetModel& bets_;
  games::BasicSlotsBetTierState& tierState_;
  InitialBetCalculator& initialBet_;
  const FreeSpinsModel& freeSpins_;
  SpinButtonController& spinButton_;
  SharedSlotSignals& signals_;
  EventManager& events_;
  Subscriptions subscriptions_;
};

}  // namespace velkor::slots
