#pragma once

#include "base/async/subscription.h"
#include "base/async/task.h"
#include "base/decimal.h"
#include "base/reflect/inject.h"
#include "games/forward.h"

namespace velkor::slots {

class InitialBetCalculator;
class LastBet;

/// Sets a slot's bet: as the player chooses, and otherwise on opening, for a bonus game, and when chips run low. A paid
/// spin never costs more than the player's last choice, unless the slot has no lower bet or its document has raised it.
/// Slots of other costs show the closest bet and leave that choice as it is.
class SlotBetController {
 public:
  INJECT(SlotBetController(games::IBetModel& bets, games::BasicSlotsBetTierState& tierState,
                           InitialBetCalculator& initialBet, LastBet& lastBet, const FreeSpinsModel& freeSpins,
                           SpinButtonController& spinButton, const SlotOptions& options, SharedSlotSignals& signals,
                           EventManager& events))
      : bets_(bets),
        tierState_(tierState),
        initialBet_(initialBet),
        lastBet_(lastBet),
        freeSpins_(freeSpins),
        spinButton_(spinButton),
        options_(options),
        signals_(signals),
        events_(events) {}

  void Init();
  Task<> CoChooseFirstBet();
  /// The player has chosen this bet.
  void Choose(int betIndex);
  /// The slot's document has chosen it. The next slot has the player's own bet again.
  void ChooseForSlot(int betIndex);
  /// What a paid spin costs, also while free spins of another bet are played.
  Decimal BetOfPaidSpins() const;
  /// For the next slot.
  void Save();
  void CleanUp() { subscriptions_.Clear(); }

 private:
  /// False unless the next spin is free.
  bool ShowBetOfFreeSpins();
  void ReturnToLastBet();
  /// To the current one, which is all that the wallet can pay.
  void LimitLastBet();

  games::IBetModel& bets_;
  games::BasicSlotsBetTierState& tierState_;
  InitialBetCalculator& initialBet_;
  LastBet& lastBet_;
  const FreeSpinsModel& freeSpins_;
  SpinButtonController& spinButton_;
  const SlotOptions& options_;
  SharedSlotSignals& signals_;
  EventManager& events_;
  Decimal chosenForSlot_;
  Subscriptions subscriptions_;
};

}  // namespace velkor::slots
